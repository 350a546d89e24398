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

/// <summary>Makes the content that is not written by hand: sounds, songs out of their scores, videos out of their
/// scripts, the lessons of the path, and the chords of each tuning.</summary>
internal static class Production
{
    /// <returns>Whether nothing is wrong with it.</returns>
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

        // What is only written as text, or plays no part in a sound, may change without any sound being made again.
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
        // Whoever builds wants to continue working.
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

        // The assembly can't stand for its source: it differs with the folder that it was built in. What the shop
        // sells makes no sound.
        string HashOfSource(params string[] others)
        {
            string[] silent = ["obj", "bin", "Shop", .. others];
            using var hash = IncrementalHash.CreateHash(HashAlgorithmName.SHA256);
            hash.AppendData(typeof(VorbisInfo).Module.ModuleVersionId.ToByteArray());
            foreach (var file in Directory.EnumerateDirectories(source)
                .Where(folder => !silent.Contains(Path.GetFileName(folder)))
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
