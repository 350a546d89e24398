using System.Security.Cryptography;
using ContentBuilder;
using ContentBuilder.Chords;
using ContentBuilder.Files;
using ContentBuilder.Songs;
using ContentBuilder.Sounds;
using OggVorbisEncoder;

// Makes the content that is not written by hand: sounds, songs out of their scores, and the chords of each tuning.
if (args is not [var source, var content, var target])
{
    Console.Error.WriteLine("usage: ContentBuilder FOLDER-OF-ITS-SOURCE CONTENT-FOLDER TARGET-FOLDER");
    return 1;
}

if (Directory.Exists(target))
    Directory.Delete(target, recursive: true);
SongBook songs = new(content);
foreach (var tuning in Tuning.All)
    File.WriteAllText(PathOf($"music/chords-{tuning.Name}.xml"), ChordDocument.Write(tuning));
foreach (var (path, text) in songs.Documents)
    File.WriteAllText(PathOf(path), text);

Cache cache = new(HashOfSource());
var sounds = Catalogue.Pieces.Select(static piece =>
    new Product($"sounds/{piece.Path}.ogg", () => Vorbis.File(piece.Render())));
// A recording in the making takes some 200 MB, and whoever builds wants to go on working.
ParallelOptions half = new() { MaxDegreeOfParallelism = Math.Max(1, Environment.ProcessorCount / 2) };
Parallel.ForEach(songs.Recordings.Concat(sounds), half,
    product => File.Copy(cache.Get(product), PathOf(product.Path), overwrite: true));
cache.Clean();
return 0;

string PathOf(string path)
{
    var whole = Path.Combine(target, path);
    Directory.CreateDirectory(Path.GetDirectoryName(whole) ?? target);
    return whole;
}

// The assembly can't stand for its source: it differs with the folder that it was built in.
string HashOfSource()
{
    using var hash = IncrementalHash.CreateHash(HashAlgorithmName.SHA256);
    hash.AppendData(typeof(VorbisInfo).Module.ModuleVersionId.ToByteArray());
    foreach (var file in Directory.EnumerateFiles(source, "*.cs", SearchOption.AllDirectories)
        .Order(StringComparer.Ordinal))
        if (!Path.GetRelativePath(source, file).StartsWith("obj", StringComparison.Ordinal))
            hash.AppendData(File.ReadAllBytes(file));
    return Convert.ToHexStringLower(hash.GetHashAndReset());
}
