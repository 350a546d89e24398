using System.Runtime.InteropServices;
using SkiaSharp;

namespace Window.Tests;

/// The gallery's page for sound, with files in place of loudspeaker and microphone.
public sealed class SoundTests : IDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory("sound").FullName;
    private readonly VirtualScreen _screen = new();

    public void Dispose()
    {
        _screen.Dispose();
        Directory.Delete(_folder, recursive: true);
    }

    [Fact]
    public void APluckIsHeardAtItsPitchAndTheMeterShowsWhatIsSaid()
    {
        var (said, heard) = (Path.Combine(_folder, "said"), Path.Combine(_folder, "heard"));
        var loud = Enumerable.Repeat(0.9f, 30 * Microphone.Rate).ToArray();
        File.WriteAllBytes(said, MemoryMarshal.AsBytes(loud.AsSpan()));
        foreach (var (name, value) in new[]
                 {
                     ("SDL_AUDIODRIVER", "disk"), ("SDL_AUDIO_DISK_INPUT_FILE", said),
                     ("SDL_AUDIO_DISK_OUTPUT_FILE", heard), ("XDG_DATA_HOME", _folder), ("XDG_CACHE_HOME", _folder),
                 })
            _screen.Settings[name] = value;

        using (var window = _screen.Open("Gallery", "sound"))
        {
            SKColor before = default;
            window.WaitFor(p => (before = p.GetPixel(200, 306)) != p.GetPixel(200, 330), "the empty meter");
            window.Click(200, 120);
            window.Click(200, 248);
            window.WaitFor(p => p.GetPixel(200, 306) != before, "the full meter");
            Assert.Equal(0, window.End());
        }

        var left = MemoryMarshal.Cast<byte, float>(File.ReadAllBytes(heard)).ToArray().Where((_, i) => i % 2 == 0);
        var pluck = left.SkipWhile(s => Math.Abs(s) < 0.01f).Skip(2000).Take(Mixer.Rate / 4).ToArray();
        Assert.Equal(440, Pitch(pluck), 12.0);
    }

    /// By the period after which a tone is most like itself.
    private static double Pitch(float[] samples)
    {
        var period = Enumerable.Range(60, 80).MaxBy(lag => samples.Zip(samples.Skip(lag)).Sum(p => p.First * p.Second));
        return (double)Mixer.Rate / period;
    }
}
