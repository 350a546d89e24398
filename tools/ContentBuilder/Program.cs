using System.Security.Cryptography;
using ContentBuilder;
using ContentBuilder.Chords;
using ContentBuilder.Files;
using ContentBuilder.Sounds;
using OggVorbisEncoder;

// Makes the content that is rendered and not written by hand: sounds, and the chords of each tuning.
if (args is not [var source, var target])
{
    Console.Error.WriteLine("usage: ContentBuilder FOLDER-OF-ITS-SOURCE TARGET-FOLDER");
    return 1;
}

var cacheFolder = Path.Combine(
    Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.Create), "tirro-content");
Cache cache = new(cacheFolder, HashOfSource());
if (Directory.Exists(target))
    Directory.Delete(target, recursive: true);
Parallel.ForEach(Catalogue.Pieces, piece =>
{
    var made = cache.Get(piece.Path, () => Vorbis.File(piece.Render()));
    var path = Path.Combine(target, "sounds", piece.Path + ".ogg");
    Directory.CreateDirectory(Path.GetDirectoryName(path) ?? target);
    File.Copy(made, path, overwrite: true);
});
var music = Directory.CreateDirectory(Path.Combine(target, "music")).FullName;
foreach (var tuning in Tuning.All)
    File.WriteAllText(Path.Combine(music, $"chords-{tuning.Name}.xml"), ChordDocument.Write(tuning));
cache.Clean();
return 0;

// The assembly can't stand for its source: it differs with the folder that it was built in.
string HashOfSource()
{
    using var hash = IncrementalHash.CreateHash(HashAlgorithmName.SHA256);
    hash.AppendData(typeof(VorbisInfo).Module.ModuleVersionId.ToByteArray());
    foreach (var file in Directory.EnumerateFiles(source, "*.cs", SearchOption.AllDirectories).Order(StringComparer.Ordinal))
        if (!Path.GetRelativePath(source, file).StartsWith("obj", StringComparison.Ordinal))
            hash.AppendData(File.ReadAllBytes(file));
    return Convert.ToHexStringLower(hash.GetHashAndReset());
}
