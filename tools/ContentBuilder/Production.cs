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
using OggVorbisEncoder;
using SkiaSharp;

namespace ContentBuilder;

/// <summary>Renders everything in the content folder that isn't written by hand: songs from their scores, videos from
/// their scripts, the pages of the path from its lessons, chord diagrams and sounds.</summary>
internal static class Production
{
    /// <returns>Whether the content has no faults.</returns>
    public static bool Run(string source, string content, string target)
    {
        if (Directory.Exists(target))
            Directory.Delete(target, recursive: true);
        SongBook songs = new(content);
        ScriptCheck scripts = new(content);
        var studio = scripts.Open();
        LoopBook loops = new(content);
        foreach (var tuning in Tuning.All)
            File.WriteAllText(PathOf($"music/chords-{tuning.Name}.xml"), ChordDocument.Write(tuning));
        var lessons = LearningPath.Read(content, songs.Scores);
        scripts.Check(studio, lessons);
        foreach (var (path, text) in songs.Documents.Concat(loops.Documents).Concat(lessons.Documents)
            .Concat(CourseWriter.Documents))
        {
            File.WriteAllText(PathOf(path), text);
        }

        var tokens = File.ReadAllText(Path.Combine(content, "style/tokens.json"));
        ProductPictures.Write(tokens, PathOf);
        ProgramIcon.Write(tokens, PathOf);

        // A recording or video is rendered again if the code that it depends on has changed. The code in the named
        // folders doesn't affect it.
        Cache recordings = new(HashOfSource("Documents", "Course", "Ears", "Videos", "Uncompressed")),
            ears = new(HashOfSource("Documents", "Course", "Songs", "Videos")),
            effects = new(HashOfSource("Documents", "Course", "Ears", "Playing", "Songs", "Videos")),
            videos = new(HashOfSource("Documents", "Course", "Ears", "Playing", "Songs", "Sounds", "Uncompressed")
                + typeof(SKCanvas).Module.ModuleVersionId);
        var jobs = songs.Recordings.Concat(loops.Recordings.Select(static loop => new[] { loop }))
            .Select(products => (recordings, products))
            .Concat(studio.Videos.Select(products => (videos, products)))
            .Concat(Recordings.All.Select(recording => (ears, new[] { recording.File })))
            .Concat(Catalogue.Pieces.Select(piece =>
                (effects, new[] { new Product($"sounds/{piece.Path}.wav", () => Wave.File(piece.Render())) })));
        // Leaves the processor to the programs with which the developer is working.
        using (var self = Process.GetCurrentProcess())
            self.PriorityClass = ProcessPriorityClass.BelowNormal;
        // One at a time, so that the longest come first. A band takes some 300 MB.
        Parallel.ForEach(Partitioner.Create(jobs, EnumerablePartitionerOptions.NoBuffering),
            new ParallelOptions { MaxDegreeOfParallelism = Math.Min(Environment.ProcessorCount, 8) },
            job =>
            {
                var (cache, products) = job;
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
            });
        recordings.Clean();
        var faults = ContentCheck.FindFaults(content, target).ToArray();
        foreach (var fault in faults)
            Console.Error.WriteLine($"content : error : {fault}");
        return faults.Length == 0;

        string PathOf(string path)
        {
            var whole = Path.Combine(target, path);
            Directory.CreateDirectory(Path.GetDirectoryName(whole) ?? target);
            return whole;
        }

        // Hashes the source, since the assembly also differs with the folder in which it was built.
        string HashOfSource(params string[] unrelatedFolders)
        {
            string[] excluded = ["obj", "bin", "Shop", .. unrelatedFolders];
            using var hash = IncrementalHash.CreateHash(HashAlgorithmName.SHA256);
            hash.AppendData(typeof(VorbisInfo).Module.ModuleVersionId.ToByteArray());
            foreach (var file in Directory.EnumerateDirectories(source)
                .Where(folder => !excluded.Contains(Path.GetFileName(folder)))
                .SelectMany(static folder => Directory.EnumerateFiles(folder, "*.cs", SearchOption.AllDirectories))
                .Concat([Path.Combine(source, "Room.cs"), Path.Combine(source, "Track.cs")])
                .Order(StringComparer.Ordinal))
            {
                hash.AppendData(File.ReadAllBytes(file));
            }

            return Convert.ToHexStringLower(hash.GetHashAndReset());
        }
    }
}
