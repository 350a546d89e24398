using System.Collections.Concurrent;
using System.Diagnostics;
using System.Security.Cryptography;
using ContentBuilder.Chords;
using ContentBuilder.Course;
using ContentBuilder.Documents;
using ContentBuilder.Ears;
using ContentBuilder.Files;
using ContentBuilder.Shop;
using ContentBuilder.Sounds;
using ContentBuilder.Videos;
using OggVorbisEncoder;
using SkiaSharp;

namespace ContentBuilder;

/// <summary>Renders everything in the content folder that isn't written by hand: songs from their scores, videos from
/// their scripts, the pages of the path from its lessons, chord diagrams and sounds.</summary>
internal sealed class Production
{
    /// <summary>The folder with the source of this program.</summary>
    private readonly string _source;

    /// <summary>The folder with the content that is written by hand.</summary>
    private readonly string _content;

    private readonly string _target;

    private Production(string source, string content, string target) =>
        (_source, _content, _target) = (source, content, target);

    /// <returns>Whether the content has no faults.</returns>
    public static bool Run(string source, string content, string target)
    {
        if (Directory.Exists(target))
            Directory.Delete(target, recursive: true);
        Production production = new(source, content, target);
        SongBook songs = new(content);
        ScriptCheck scripts = new(content);
        var studio = scripts.Open();
        LoopBook loops = new(content);
        var lessons = LearningPath.Read(content, songs.Scores);
        scripts.Check(studio, lessons);
        production.WriteDocuments([.. songs.Documents, .. loops.Documents, .. lessons.Documents]);
        production.Record(songs, loops, studio);
        var faults = ContentCheck.FindFaults(content, target).ToArray();
        foreach (var fault in faults)
            Console.Error.WriteLine($"content : error : {fault}");
        return faults.Length == 0;
    }

    /// <summary>Writes everything that takes little time: documents and pictures.</summary>
    private void WriteDocuments(IEnumerable<(string Path, string Text)> documents)
    {
        foreach (var tuning in Tuning.All)
            File.WriteAllText(PathOf($"music/chords-{tuning.Name}.xml"), ChordDocument.Write(tuning));
        foreach (var (path, text) in documents.Concat(CourseWriter.Documents))
            File.WriteAllText(PathOf(path), text);
        var tokens = File.ReadAllText(Path.Combine(_content, "style/tokens.json"));
        ProductPictures.Write(tokens, PathOf);
        ProgramIcon.Write(tokens, PathOf);
    }

    /// <summary>Renders all recordings and videos that aren't in the cache.</summary>
    private void Record(SongBook songs, LoopBook loops, Studio studio)
    {
        // They are rendered again if the code that they depend on has changed. That in the named folders doesn't affect
        // them.
        Cache recordings = new(HashSourceWithout("Documents", "Course", "Ears", "Videos", "Uncompressed"));
        Cache ears = new(HashSourceWithout("Documents", "Course", "Songs", "Videos"));
        Cache effects = new(HashSourceWithout("Documents", "Course", "Ears", "Playing", "Songs", "Videos"));
        Cache videos = new(
            HashSourceWithout("Documents", "Course", "Ears", "Playing", "Songs", "Sounds", "Uncompressed")
            + typeof(SKCanvas).Module.ModuleVersionId);
        IEnumerable<(Cache Cache, Product[] Products)> jobs = songs.Recordings
            .Concat(loops.Recordings.Select(static loop => new[] { loop }))
            .Select(products => (recordings, products))
            .Concat(studio.Videos.Select(products => (videos, products)))
            .Concat(Recordings.All.Select(recording => (ears, new[] { recording.File })))
            .Concat(Catalogue.Pieces.Select(piece =>
                (effects, new[] { new Product($"sounds/{piece.Path}.wav", () => Wave.File(piece.Render())) })));
        // Leaves the processor to the programs with which the developer is working.
        using (var self = Process.GetCurrentProcess())
            self.PriorityClass = ProcessPriorityClass.BelowNormal;
        // One at a time, so that the longest come first. A band takes some 300 MB.
        Parallel.ForEach(
            Partitioner.Create(jobs, EnumerablePartitionerOptions.NoBuffering),
            new ParallelOptions { MaxDegreeOfParallelism = Math.Min(Environment.ProcessorCount, 8) },
            job => Write(job.Products, job.Cache));
        recordings.Clean();
    }

    private void Write(Product[] products, Cache cache)
    {
        foreach (var product in products)
        {
            try
            {
                File.Copy(cache.Get(product), PathOf(product.Path), overwrite: true);
            }
            catch (Exception error) when (error is KeyNotFoundException or IndexOutOfRangeException)
            {
                throw new FormatException($"{product.Path}: {error.Message}", error);
            }
        }
    }

    /// <summary>Returns the full path of a file to write, and creates its folder.</summary>
    private string PathOf(string path)
    {
        var fullPath = Path.Combine(_target, path);
        Directory.CreateDirectory(Path.GetDirectoryName(fullPath) ?? _target);
        return fullPath;
    }

    /// <summary>Hashes the source of this program. The assembly would also differ with the folder in which it was
    /// built.</summary>
    private string HashSourceWithout(params string[] folders)
    {
        string[] excluded = ["obj", "bin", "Shop", .. folders];
        using var hash = IncrementalHash.CreateHash(HashAlgorithmName.SHA256);
        hash.AppendData(typeof(VorbisInfo).Module.ModuleVersionId.ToByteArray());
        foreach (var file in Directory.EnumerateDirectories(_source)
            .Where(folder => !excluded.Contains(Path.GetFileName(folder)))
            .SelectMany(static folder => Directory.EnumerateFiles(folder, "*.cs", SearchOption.AllDirectories))
            .Concat([Path.Combine(_source, "Room.cs"), Path.Combine(_source, "Track.cs")])
            .Order(StringComparer.Ordinal))
        {
            hash.AppendData(File.ReadAllBytes(file));
        }

        return Convert.ToHexStringLower(hash.GetHashAndReset());
    }
}
