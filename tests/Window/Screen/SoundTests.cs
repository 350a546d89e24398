/*
 * Checks the sound and song pages by the samples that they write to a file. The constructor sets
 * SDL's disk driver, with one file as the microphone and another as the loudspeaker. A test clicks
 * through a page, ends the program, and only then reads the output, so that the file is complete.
 * Colours at fixed points of the window tell when the page is ready.
 */
using System.Diagnostics;
using System.Runtime.InteropServices;
using SkiaSharp;

namespace Window.Tests;

/// <summary>The gallery's pages for sounds and songs, with files instead of a loudspeaker and a microphone.</summary>
public sealed class SoundTests : IDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory("sound").FullName;
    private readonly VirtualScreen _screen = new();
    private readonly string _outputFile;

    public SoundTests()
    {
        _outputFile = Path.Combine(_folder, "heard");
        var inputFile = Path.Combine(_folder, "said");
        // A constant loud signal, stored as raw 32-bit floats without a header, so the meter has
        // to rise clearly.
        var inputSamples = Enumerable.Repeat(0.9f, 30 * Microphone.Rate).ToArray();
        File.WriteAllBytes(inputFile, MemoryMarshal.AsBytes(inputSamples.AsSpan()));
        foreach (var (name, value) in new[]
                 {
                     ("SDL_AUDIO_DRIVER", "disk"), ("SDL_AUDIO_DISK_INPUT_FILE", inputFile),
                     ("SDL_AUDIO_DISK_OUTPUT_FILE", _outputFile), ("XDG_DATA_HOME", _folder),
                     ("XDG_CACHE_HOME", _folder),
                 })
        {
            _screen.Settings[name] = value;
        }
    }

    /// <summary>
    /// The samples of both channels alternate, so those at even positions are the left one.
    /// </summary>
    private float[] OutputLeftChannel =>
        [.. MemoryMarshal.Cast<byte, float>(File.ReadAllBytes(_outputFile)).ToArray().Where((_, i) => i % 2 == 0)];

    public void Dispose()
    {
        _screen.Dispose();
        Directory.Delete(_folder, recursive: true);
    }

    [Fact]
    public void PlaysAPluckAtItsPitchAndShowsTheMicrophoneLevel()
    {
        using (var window = _screen.Open("Gallery", "sound"))
        {
            SKColor before = default;
            // Keeps the colour of the empty meter while it waits, to notice below when the meter
            // fills.
            window.WaitFor(p => (before = p.GetPixel(200, 306)) != p.GetPixel(200, 330), "the empty meter");
            window.Click(200, 120);
            window.Click(200, 248);
            window.WaitFor(p => p.GetPixel(200, 306) != before, "the full meter");
            Assert.Equal(0, window.End());
        }

        // Drops the silence up to the first sample of 0.01, then 2,000 more to pass the attack,
        // and keeps a quarter of a second.
        var pluck = OutputLeftChannel.SkipWhile(s => Math.Abs(s) < 0.01f).Skip(2000).Take(Mixer.Rate / 4).ToArray();
        // Pitch knows only whole periods, so it needs a tolerance. At a rate of 48,000, periods of
        // 109 and 110 samples give 440.4 and 436.4 Hz.
        Assert.Equal(440, Pitch(pluck), 12.0);
    }

    [Fact]
    public void ASongContinuesWhileTheSoundSystemHangs()
    {
        // Without a reader, the device blocks forever.
        Process.Start("mkfifo", _outputFile).WaitForExit();
        using var window = _screen.Open("Gallery", "song");
        var track = OpenSong(window);
        window.Click(200, 196);
        // The bar must fill although the device accepts no samples, so the song's progress can't
        // depend on them.
        window.WaitFor(p => p.GetPixel(30, 136) != track, "the first bars");
        Assert.Equal(0, window.End());
    }

    /// <summary>The sound device was idle, and needs some time to start. A busy computer may interrupt the sound once,
    /// but not each time.</summary>
    [Fact]
    public void TheCountInIsEven()
    {
        // Starts empty so that the first attempt runs. The loop ends at the first even recording,
        // or after three attempts.
        double[] pauses = [];
        for (var attempt = 0; attempt < 3 && !pauses.SequenceEqual([0.682, 0.682, 0.682]); attempt++)
            pauses = RecordCountIn();
        Assert.Equal([0.682, 0.682, 0.682], pauses);
    }

    /// <summary>Returns the seconds between the clicks before a song, to the millisecond.</summary>
    private double[] RecordCountIn()
    {
        using (var window = _screen.Open("Gallery", "song"))
        {
            var track = OpenSong(window);
            window.Click(200, 196);
            window.WaitFor(p => p.GetPixel(30, 136) != track, "the first bars");
            Assert.Equal(0, window.End());
        }

        List<int> clicks = [];
        var left = OutputLeftChannel;
        // Four clicks are enough for the three pauses.
        for (var i = 0; i < left.Length && clicks.Count < 4; i++)
        {
            if (Math.Abs(left[i]) > 0.05f)
            {
                clicks.Add(i);
                // Skips a quarter of a second, so that the rest of the same click isn't counted
                // again. The next one is expected only after 0.682 seconds.
                i += Mixer.Rate / 4;
            }
        }

        // Pairs each click with its successor. At a rate of 48,000, clicks at samples 1,000 and
        // 33,736 give 0.682.
        return [.. clicks.Zip(clicks.Skip(1), static (a, b) => Math.Round((b - a) / (double)Mixer.Rate, 3))];
    }

    /// <returns>The colour of the bar that will fill.</returns>
    private static SKColor OpenSong(ProgramWindow window)
    {
        window.WaitFor(static p => Enumerable.Range(20, 100).Any(x => p.GetPixel(x, 90).Red < 150), "the song's name");
        var track = SKColor.Empty;
        // The bar is there once it differs from the point below it. Its unfilled colour is kept
        // for the caller to compare.
        window.WaitFor(p => (track = p.GetPixel(30, 136)) != p.GetPixel(30, 155), "the song's length");
        return track;
    }

    /// <summary>Returns the frequency, by the period at which the tone is most similar to itself.</summary>
    private static double Pitch(float[] samples)
    {
        // Tries shifts of 60 to 139 samples and takes the one with the largest sum of products. At
        // a rate of 48,000 that covers about 345 to 800 Hz, and leaves out twice the period of 440
        // Hz, which would match nearly as well.
        var period = Enumerable.Range(60, 80).MaxBy(lag => samples.Zip(samples.Skip(lag)).Sum(p => p.First * p.Second));
        return (double)Mixer.Rate / period;
    }
}
