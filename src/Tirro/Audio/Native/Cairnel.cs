using global::Cairnel;

namespace Modules.Audio;

/// <summary>Joins the audio library to the application: what it has to say goes to the log, and while any of its
/// instances listens it gets what the microphone hears, and what is played meanwhile.</summary>
public static class Cairnel
{
    public const string Library = "cairnel";

    private static readonly Input Listener = new();

    public delegate void OnLogError(string message);

    /// <summary>Once per process is enough; more often does no harm.</summary>
    public static void Begin()
    {
        OnLogError report = static message => Log.Error(message);
        EntryPoints.Cairnel_SetLogCallback(report.Invoke);
        SampleInput.WantedChanged -= Listen;
        SampleInput.WantedChanged += Listen;
    }

    private static void Listen(bool wanted)
    {
        if (Stage.Current is not { } stage)
            return;
        stage.SoundDevicesChanged -= UpdateDeviceNames;
        if (wanted)
        {
            UpdateDeviceNames();
            stage.SoundDevicesChanged += UpdateDeviceNames;
        }

        stage.Mixer.Rendered = wanted ? EchoReference.Application.Write : null;
        if (wanted)
            stage.Microphone.Add(Listener);
        else
            stage.Microphone.Remove(Listener);
    }

    private static void UpdateDeviceNames()
    {
        var host = Stage.Running.Host;
        EchoReference.Application.DeviceNames = $"{host.SoundOutputName}, {host.MicrophoneNames.FirstOrDefault()}";
    }

    private sealed class Input : IMicrophoneListener
    {
        public void Hear(ReadOnlySpan<float> samples) => SampleInput.Write(samples);
    }
}
