/*
 * Plays synthesized string sounds to the real program through SDL's disk audio driver, and checks
 * by pixel colours that the pegs of G and C turn from blue to green. The preferences, the sound
 * file and the SDL settings have to be ready before the window opens, because the program gets the
 * settings as environment variables when it starts.
 */
using System.Runtime.InteropServices;
using Support.Sounds;

namespace Window.Tests;

/// <summary>The tuner in a real window, with a file instead of a microphone.</summary>
public sealed class TunerTests : IDisposable
{
    private readonly VirtualScreen _screen = new();
    private readonly DirectoryInfo _data = Directory.CreateTempSubdirectory("tuner-");

    public void Dispose()
    {
        _screen.Dispose();
        _data.Delete(recursive: true);
    }

    [Fact]
    public void TunedStringsGetCheckMarks()
    {
        Preferences device = new(Folders.CreateBelow(_data.FullName).Data);
        device.Set("Orvo.Usage.UsageManager.InstalledVersion", "1.0.0");
        device.Set("microphone-consent", 1);
        // Written out before the program starts, because it is given the same data folder.
        device.Flush();
        var microphone = Path.Combine(_data.FullName, "microphone");
        // Repeated, because the tutorial may take long on a busy machine.
        var pause = Sound.Silence(2.5);
        float[] round = [.. pause, .. PlayWhileTuningUp(67), .. pause, .. PlayWhileTuningUp(60)];
        // Some laptops record two channels in opposite phase.
        float[] played = [.. Enumerable.Repeat(round, 6).SelectMany(static samples => samples)
            .SelectMany(static sample => new[] { sample, -sample })];
        // Raw 32-bit floats without a header. A sample of 0.05 is stored as 0.05 and -0.05, so
        // averaging the two channels would give silence.
        File.WriteAllBytes(microphone, MemoryMarshal.AsBytes(played.AsSpan()));
        _screen.Settings["SDL_AUDIO_DRIVER"] = "disk";
        _screen.Settings["SDL_AUDIO_DISK_INPUT_FILE"] = microphone;
        _screen.Settings["SDL_AUDIO_DISK_OUTPUT_FILE"] = Path.Combine(_data.FullName, "loudspeaker");

        using var window = _screen.Open("Tirro", "--data", _data.FullName, "tune/");
        foreach (var button in new[] { 296, 693, 473 })
        {
            window.WaitFor(p => p.GetPixel(70, button) is { Red: > 150, Blue: < 80 }, $"a button at {button}");
            window.Click(206, button);
        }

        foreach (var (name, y) in new[] { ("G", 663), ("C", 575) })
        {
            // Waiting for blue first proves that the peg wasn't green from the beginning.
            window.WaitFor(p => p.GetPixel(60, y) is { Red: < 80, Blue: > 150 }, $"the blue peg of {name}");
            window.WaitFor(
                p => p.GetPixel(60, y) is { Red: > 200, Green: > 235, Blue: < 240 }, $"the green peg of {name}");
        }

        Assert.Equal(0, window.End());
    }

    /// <summary>
    /// Approaches the note from below. For 67, the plucks are at 66.4, 66.85 and 67.01: clearly
    /// flat, slightly flat, and in tune.
    /// </summary>
    private static float[] PlayWhileTuningUp(double note) =>
        Pluck(note - 0.6, 1).FollowedBy(Pluck(note - 0.15, 1)).FollowedBy(Pluck(note + 0.01, 1.6));

    private static float[] Pluck(double note, double seconds) =>
        AdditiveString.Play(new Pluck { Note = note, Seconds = seconds }).WithStruckLevel(0.05);
}
