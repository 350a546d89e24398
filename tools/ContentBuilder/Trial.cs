/*
 * Records songs and films videos, writes the results into a folder and prints a line about each.
 * Run hands song after song to Measure, which encodes every recording, saves it and unpacks those
 * same bytes, so that the figures include what the compression does to the sound. Unpack and Mono
 * supply the plain samples for this. Film is a separate path that takes scripts through a studio.
 * Both entry points create the folder first, treat an empty list of ids as everything, and return
 * 0 unless an exception ends them.
 */
using System.Runtime.CompilerServices;
using ContentBuilder.Documents;
using ContentBuilder.Playing;
using ContentBuilder.Songs;
using ContentBuilder.Videos;

namespace ContentBuilder;

/// <summary>Records songs and films videos for their authors, and prints how loud and even the songs are.</summary>
internal static class Trial
{
    public static int Run(SongBook songs, string folder, string[] ids)
    {
        Directory.CreateDirectory(folder);
        Console.WriteLine("""
            All in decibels, of the files as they are unpacked: loudness (LUFS) and peak (true) of full, band and
            practice; what is lost in mono; from 300 to 4000 Hz, the tune above the band and the ukulele above the
            others, on average and in the weakest bar; the octaves. Last, the most that a strum is off its beat, in ms,
            at each speed.
            """);
        Console.WriteLine("song   s | loudness          | peak           | mono | tune      | ukulele   | "
            + string.Join(' ', Figures.Octaves.Select(static octave => $"{octave,4}")) + " | strums");
        // Ids are compared as text, just as the song's Id prints. The rows come one by one, each
        // as soon as its song is measured.
        foreach (var score in songs.Scores.Where(score => ids.Length == 0 || ids.Contains($"{score.Id}")))
            Console.WriteLine(Measure(songs, score, folder));
        return 0;
    }

    private static string Measure(SongBook songs, Score score, string folder)
    {
        var band = songs.BandFor(score, 1);
        // Renderings that differ only in speed share a type, so each type is played and saved
        // once. The order in Rendering.All decides the order of the columns, and sounds[0] is the
        // recording that the mono mix is made from and compared with.
        float[][][] sounds =
        [
            .. Rendering.All.Select(static rendering => rendering.Type).Distinct().Select(type =>
            {
                var file = Vorbis.File(band.Play(type));
                File.WriteAllBytes(Path.Combine(folder, $"{score.Id}-{type}.ogg"), file);
                return Unpack(file);
            }),
        ];
        var mono = Mono(sounds[0]);
        // The band at speed 1 is already there; other speeds need their own. A strum may be early
        // or late, so the greatest distance counts: −0.012 s is printed as 12.
        var strums = Rendering.All.Select(static rendering => rendering.Speed).Distinct()
            .Select(speed => Figures.StrumsOff(speed == 1 ? band : songs.BandFor(score, speed)).Max(Math.Abs) * 1000);
        return string.Join(" | ", $"{score.Id} {score.End,4:0}",
            string.Join(' ', sounds.Select(static sound => $"{Loudness.Of(sound):0.0}")),
            string.Join(' ', sounds.Select(static sound => $"{Figures.Peak(sound):0.0}")),
            $"{Loudness.Of(mono, mono) - Loudness.Of(sounds[0]),4:0.0}",
            Weakest(band.VoiceAboveOthers), Weakest(band.UkuleleAboveOthers),
            string.Join(' ', Figures.Spectrum(mono).Select(static level => $"{level,4:0}")),
            string.Join(' ', strums.Select(static off => $"{off:0}")));

        // Prints the mean, then the lowest bar. Both throw on an empty sequence, so there has to
        // be at least one bar.
        static string Weakest(IEnumerable<double> bars) => $"{bars.Average(),4:0.0} {bars.Min(),4:0.0}";
    }

    /// <summary>Decodes a recording. Returns its channels, up to a number of seconds.</summary>
    public static float[][] Unpack(byte[] file, double end = double.PositiveInfinity)
    {
        using var sound = SoundFile.Open(new MemoryStream(file));
        // The smaller number is chosen before the cast, so an endless limit leaves the file's own
        // count of frames.
        var frames = (int)Math.Min(sound.Frames, end * sound.Rate);
        // These arrays are not cleared, so the loop below has to fill every frame or throw before
        // they are returned.
        var channels = Enumerable.Range(0, sound.Channels).Select(_ => GC.AllocateUninitializedArray<float>(frames))
            .ToArray();
        var part = new float[4096 * channels.Length];
        for (var at = 0; at < frames;)
        {
            // Read counts the samples of all channels together, hence the division. The cap keeps
            // the last part inside the arrays when the limit cuts the sound short.
            var count = Math.Min(sound.Read(part) / channels.Length, frames - at);
            // Without this, a file that holds less than it announces would keep the loop running
            // for ever.
            if (count == 0)
                throw new InvalidDataException($"The sound ends after {at} of {frames} frames.");
            for (var channel = 0; channel < channels.Length; channel++)
                TakeEach(part.AsSpan(channel), channels.Length, channels[channel].AsSpan(at, count));
            at += count;
        }

        return channels;
    }

    /// <summary>
    /// Picks one channel out of interleaved samples: of two channels, the second starts at index 1
    /// and takes 1, 3, 5 and so on. The attribute has this loop fully optimised from its first
    /// call.
    /// </summary>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    private static void TakeEach(ReadOnlySpan<float> sound, int step, Span<float> samples)
    {
        for (int i = 0, at = 0; i < samples.Length; i++, at += step)
            samples[i] = sound[at];
    }

    /// <summary>Mixes the channels into one.</summary>
    public static float[] Mono(float[][] channels)
    {
        // The first channel sets the length. Each channel is added at half its level, so two equal
        // ones give the same sound again.
        var heard = new float[channels[0].Length];
        foreach (var channel in channels)
            heard.Add(channel, 0, 0.5);
        return heard;
    }

    /// <summary>Writes an overview of each video, with pictures of each line. Videos that are named are also written as
    /// files.</summary>
    public static int Film(string content, string folder, string[] ids)
    {
        Directory.CreateDirectory(folder);
        var studio = new ScriptCheck(content).Open();
        // Lessons are numbered with a dot where they are written.
        var wanted = ids.Select(static id => id.Replace('.', '-')).ToArray();
        // All names are checked before the first video is filmed, so a misspelt one costs no time.
        // "3.2" is looked up as "3-2".
        if (wanted.Except(studio.Scripts.Select(static script => script.Id)).FirstOrDefault() is { } unknown)
            throw new FormatException($"There is no video {unknown}.");
        foreach (var script in studio.Scripts.Where(script => ids.Length == 0 || wanted.Contains(script.Id)))
        {
            var take = studio.Film(script);
            Console.WriteLine($"{script.Id} {take.Pictures.Count / (double)Videos.Film.Pace:0} s, "
                + $"{take.Pictures.Distinct().Count()} pictures");
            if (take.Captions.Count > 0)
                File.WriteAllBytes(Path.Combine(folder, $"{script.Id}.jpg"), studio.Cinema.Overview(take));
            // Without ids only the overviews are written; the videos and their subtitles are made
            // for named scripts.
            if (ids.Length == 0)
                continue;
            File.WriteAllBytes(Path.Combine(folder, $"{script.Id}.avi"), studio.Cinema.Video(take));
            File.WriteAllBytes(Path.Combine(folder, $"{script.Id}.srt"), Cinema.Subtitles(take));
        }

        return 0;
    }
}
