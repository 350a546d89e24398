/*
 * Checks that the gallery's sound page survives the loss of audio devices. The constructor starts
 * a private PulseAudio server, and the tests remove its devices with pactl while the page plays or
 * records. Server, pactl and gallery find each other through the environment in the screen's
 * settings, so these have to be filled before anything starts. Results are read from the server's
 * list of streams.
 */
using System.Diagnostics;

namespace Window.Tests;

/// <summary>The gallery's sound page with its own sound server, whose only loudspeaker is a dummy.</summary>
public sealed class PulseAudioTests : IDisposable
{
    private readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("pulse-");
    private readonly VirtualScreen _screen = new();
    private readonly Process _server;

    public PulseAudioTests()
    {
        var address = "unix:" + Path.Combine(_folder.FullName, "server");
        foreach (var (name, value) in new[]
                 {
                     ("PULSE_SERVER", address), ("SDL_AUDIO_DRIVER", "pulseaudio"), ("HOME", _folder.FullName),
                     ("XDG_RUNTIME_DIR", _folder.FullName),
                 })
        {
            _screen.Settings[name] = value;
        }

        // "-n" skips the default configuration, so only the modules named here are loaded. Without
        // a daemon, the process stays the server itself, which Dispose can kill, and the idle time
        // of -1 keeps it running without clients.
        _server = Start(
            "pulseaudio", "-n", "--daemonize=no", "--use-pid-file=no", "--exit-idle-time=-1", "-L",
            $"module-native-protocol-unix auth-anonymous=1 socket={address["unix:".Length..]}", "-L",
            "module-null-sink", "-L", "module-null-source");
    }

    public void Dispose()
    {
        _screen.Dispose();
        // The server has its socket in the folder, so it ends before the folder is deleted.
        _server.Kill();
        _server.WaitForExit();
        _server.Dispose();
        _folder.Delete(recursive: true);
    }

    [Fact]
    public void KeepsPlayingWhenTheLastOutputDisappears()
    {
        // Until the server is up, pactl prints nothing to its standard output, so this also waits
        // for the start.
        Assert.True(SpinWait.SpinUntil(() => RunPactl("list", "short", "sinks") != "", TimeSpan.FromSeconds(60)));
        using var window = _screen.Open("Gallery", "sound");
        window.WaitFor(_ =>
        {
            // Repeated at each poll, because an early click may come before the page can react.
            window.Click(200, 120);
            return RunPactl("list", "short", "sink-inputs") != "";
        }, "the sound");
        RunPactl("unload-module", "module-null-sink");
        window.WaitFor(_ => RunPactl("list", "short", "sink-inputs") != "", "the sound elsewhere");
        Assert.Equal(0, window.End());
    }

    /// <summary>A wireless headset changes its profile while a program records.</summary>
    [Fact]
    public void KeepsTheMicrophoneOpenWhenAnotherDeviceDisappears()
    {
        Assert.True(SpinWait.SpinUntil(() => RunPactl("list", "short", "sources") != "", TimeSpan.FromSeconds(60)));
        // Loading prints the module's number, by which this sink alone is unloaded later.
        var other = RunPactl("load-module", "module-null-sink").Trim();
        using var window = _screen.Open("Gallery", "sound");
        // The two points differ in colour once the meter is drawn, so the clicks don't come too
        // early.
        window.WaitFor(p => p.GetPixel(200, 306) != p.GetPixel(200, 330), "the empty meter");
        window.Click(200, 184);
        window.Click(200, 248);
        window.WaitFor(_ => Output() != "" && Input() != "", "loudspeaker and microphone");
        var (output, input) = (Output(), Input());
        RunPactl("unload-module", other);
        // A new stream gets a new number, so a changed one proves that the output was reopened.
        // The input must keep its number, which shows that recording went on in the same stream.
        window.WaitFor(_ => Output() is not "" and var now && now != output, "the loudspeaker anew");
        Assert.Equal(input, Input());
        Assert.Equal(0, window.End());

        // Each line begins with the number of the stream. The stream that measures the latency is ignored.
        string Output() => Number("sink-inputs");
        string Input() => Number("source-outputs");
        string Number(string streams) => Array.Find(
            RunPactl("list", "short", streams).Split('\n'), static line => line.Contains("2ch"))?.Split('\t')[0] ?? "";
    }

    private string RunPactl(params string[] words)
    {
        using var question = Start("pactl", words);
        // Reads to the end before waiting, because a process whose output pipe is full would not
        // exit.
        var answer = question.StandardOutput.ReadToEnd();
        question.WaitForExit();
        return answer;
    }

    private Process Start(string program, params string[] words)
    {
        ProcessStartInfo start = new(program, words) { RedirectStandardOutput = true, RedirectStandardError = true };
        foreach (var (name, value) in _screen.Settings)
            start.Environment[name] = value;
        return Process.Start(start)!;
    }
}
