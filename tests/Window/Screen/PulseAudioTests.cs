using System.Diagnostics;

namespace Window.Tests;

/// <summary>The gallery's page for sounds on a sound server of its own, with one loudspeaker that is none.</summary>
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
            _screen.Settings[name] = value;
        _server = Start(
            "pulseaudio", "-n", "--daemonize=no", "--use-pid-file=no", "--exit-idle-time=-1", "-L",
            $"module-native-protocol-unix auth-anonymous=1 socket={address["unix:".Length..]}", "-L",
            "module-null-sink");
    }

    public void Dispose()
    {
        _screen.Dispose();
        _server.Kill();
        _server.WaitForExit();
        _server.Dispose();
        _folder.Delete(recursive: true);
    }

    [Fact]
    public void TheLastLoudspeakerMayGoWhileSomethingPlays()
    {
        Assert.True(SpinWait.SpinUntil(() => Ask("list", "short", "sinks") != "", TimeSpan.FromSeconds(20)));
        using var window = _screen.Open("Gallery", "sound");
        window.WaitFor(_ =>
        {
            window.Click(200, 120);
            return Ask("list", "short", "sink-inputs") != "";
        }, "the sound");
        Ask("unload-module", "module-null-sink");
        window.WaitFor(_ => Ask("list", "short", "sink-inputs") != "", "the sound elsewhere");
        Assert.Equal(0, window.End());
    }

    private string Ask(params string[] words)
    {
        using var question = Start("pactl", words);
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
