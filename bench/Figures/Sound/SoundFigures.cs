/*
 * Encodes a synthetic song in memory, then times opening it, 200 seeks, and the processor use of
 * playback. The three costs build on each other: the song alone, then with twenty looping sources,
 * then with the song slowed down, so their order matters.
 */
using System.Diagnostics;
using ContentBuilder;

namespace Figures;

/// <summary>Measures opening and seeking a song of three minutes, and the mixer's processor time. Goals: seeking within
/// 50 ms, and a small share of a core for twenty sources beside a song.</summary>
internal static class SoundFigures
{
    public static void Print(string[] args)
    {
        const int seconds = 180;
        // A sine that starts anew every 22050 samples and has decayed to about 9 % by then, like a
        // repeated pluck.
        float[] Voice(double pitch) =>
        [
            .. Enumerable.Range(0, seconds * Mixer.Rate)
                .Select(i => (float)(0.2 * Math.Sin(i * pitch) * Math.Exp(-(i % 22050) / 9e3))),
        ];
        var song = Vorbis.File([Voice(0.05), Voice(0.08)]);

        using HeadlessHost host = new();
        // Each address opens a new stream over the same bytes, so no network delay gets into the
        // figures.
        host.Stage.OpenWebMedia = _ => Task.FromResult<Stream>(new MemoryStream(song));
        MediaPlayer player = new();
        SceneObject page = new("Page") { player };
        SoundClip clip = new([.. Voice(0.03).AsSpan(0, 3 * Mixer.Rate)], 1, Mixer.Rate);
        SoundSource[] sources =
            [.. Enumerable.Range(0, 20).Select(i => new SoundSource { Clip = clip, IsLooping = true, Pitch = 1 + i / 40f })];
        foreach (var source in sources)
            page.Add(new SceneObject("Source") { source });
        host.Stage.Scenes.Load("Sound", page);

        var watch = Stopwatch.StartNew();
        player.Open("https://music.example/song");
        host.WaitUntil(() => player.CanPlay);
        Print("open a song", watch.Elapsed.TotalMilliseconds, "ms");

        List<double> seeks = [];
        for (var i = 0; i < 200; i++)
        {
            watch.Restart();
            // 7919 is one less than 44 * 180, so the targets run 0, 179, 178 and so on, each a
            // second before the last.
            player.Seek(i * 7919 % seconds);
            host.WaitUntil(() => !player.IsSeeking);
            seeks.Add(watch.Elapsed.TotalMilliseconds);
        }

        seeks.Sort();
        Print("seek, median", seeks[100], "ms");
        Print("seek, worst", seeks[^1], "ms");

        player.Seek(0);
        player.Play();
        Print("song", Cost(), "% of a core");
        foreach (var source in sources)
            source.Play();
        Print("song and 20 sources", Cost(), "% of a core");
        player.Rate = 0.7f;
        Print("the same, song slowed down", Cost(), "% of a core");

        // Returns the processor time of all threads as a share of the 30 seconds that 1800 frames
        // stand for: 0.6 s gives 2 %. The ten frames before let a change settle.
        double Cost()
        {
            const int frames = 60 * 30;
            host.Step(10);
            using var process = Process.GetCurrentProcess();
            var before = process.TotalProcessorTime;
            host.Step(frames);
            // Process keeps values it has read, so the second reading needs a refresh.
            process.Refresh();
            return (process.TotalProcessorTime - before).TotalSeconds / (frames / 60.0) * 100;
        }

        static void Print(string what, double value, string unit) =>
            Console.WriteLine($"{what,-28} {value,8:F2} {unit}");
    }
}
