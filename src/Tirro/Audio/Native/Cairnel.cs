using global::Cairnel;

namespace Modules.Audio;

/// <summary>Connects the audio library to the application: logs its errors, and passes the microphone's samples and the
/// application's own sound to it while it listens.</summary>
public static class Cairnel
{
    /// <summary>The library's name.</summary>
    public const string Library = "cairnel";

    private static readonly SampleForwarder Forwarder = new();

    public delegate void OnLogError(string message);

    /// <summary>Connects the library. Repeated calls are harmless.</summary>
    public static void Begin()
    {
        OnLogError report = static message => Log.Error(message);
        EntryPoints.Cairnel_SetLogCallback(report.Invoke);
        SampleInput.WantedChanged -= SetListening;
        SampleInput.WantedChanged += SetListening;
    }

    private static void SetListening(bool isListening)
    {
        if (Stage.Current is not { } stage)
            return;
        stage.SoundDevicesChanged -= UpdateDeviceNames;
        if (isListening)
        {
            UpdateDeviceNames();
            stage.SoundDevicesChanged += UpdateDeviceNames;
        }

        stage.Mixer.Rendered = isListening ? EchoReference.Application.Write : null;
        if (isListening)
            stage.Microphone.Add(Forwarder);
        else
            stage.Microphone.Remove(Forwarder);
    }

    private static void UpdateDeviceNames()
    {
        var host = Stage.Running.Host;
        EchoReference.Application.DeviceNames = $"{host.SoundOutputName}, {host.MicrophoneNames.FirstOrDefault()}";
    }

    /// <summary>Passes the microphone's samples to the library.</summary>
    private sealed class SampleForwarder : IMicrophoneListener
    {
        public void OnSamples(ReadOnlySpan<float> samples) => SampleInput.Write(samples);
    }
}
