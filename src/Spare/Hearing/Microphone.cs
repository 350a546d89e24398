/*
 * Moves through its states in UpdateStep, which first looks for a device, then waits for the first
 * samples, and from then on hands each frame's new samples to OnAudioInput. Active drives this:
 * starting runs a routine that waits for the device and retries until a clip is open, and stopping
 * ends that routine and disposes the clip. The clip is written in a loop, so _readPosition keeps
 * track of how far it has been read.
 */
namespace Modules.Audio;

/// <summary>Captures the microphone, and provides new samples once per frame.</summary>
public sealed class Microphone : AudioInputBehaviour
{
    private const float RetrySeconds = 0.5f;

    private MicrophoneClip? _clip;
    private bool _isSetUp;
    private int _readPosition;

    /// <summary>The name of the microphone, or null if there is none.</summary>
    public string? Device { get; private set; }

    /// <summary>Whether the microphone is being opened.</summary>
    public bool IsMicrophoneStarting { get; private set; }

    /// <summary>Whether the microphone isn't requested, so that it stays closed.</summary>
    public bool IsMicrophonePaused { get; private set; } = true;

    /// <summary>Whether a microphone was found.</summary>
    public bool IsMicrophoneEnabled => _isSetUp;

    /// <summary>Whether the microphone is open.</summary>
    public bool IsMicrophoneStarted => _clip is not null;

    /// <summary>Whether the first samples have arrived.</summary>
    public bool IsMicrophoneReady => _clip is { Position: > 0 };

    /// <summary>Whether samples are passed on in each frame.</summary>
    public bool IsMicrophonePlaying { get; private set; }

    public override Action<float[], int, int>? OnAudioInput { get; set; }

    public override Action<int>? OnSampleRateChanged { get; set; }

    public Action? OnMicrophoneInputBegan { get; set; }

    public Action? OnMicrophoneInputEnded { get; set; }

    public override bool Active
    {
        get => !IsMicrophonePaused;
        set
        {
            Log.Message($"Microphone.Active = {value}");
            IsMicrophonePaused = !value;
            if (value)
                StartMicrophone();
            else
                StopMicrophone();
        }
    }

    public void StartMicrophone()
    {
        Log.Message("StartMicrophone");
        if (!IsMicrophoneStarting)
            StartRoutine(OpenWhenFound());
    }

    public void StopMicrophone()
    {
        Log.Message("StopMicrophone");
        // Ends a waiting OpenWhenFound at its next check, so that it doesn't open the microphone
        // after the stop.
        IsMicrophoneStarting = false;
        if (Device is null)
            return;
        IsMicrophonePlaying = false;
        _clip?.Dispose();
        _clip = null;
        Log.Message("Microphone: Input ended");
        OnMicrophoneInputEnded?.Invoke();
    }

    public void MicrophoneProcessInput(float[] samples, int channels, int frames) =>
        OnAudioInput?.Invoke(samples, channels, frames);

    protected override void UpdateStep()
    {
        if (IsMicrophonePlaying)
            ReadNewSamples();
        else if (IsMicrophoneReady)
            BeginReading();
        else if (!IsMicrophoneEnabled)
            SetUp();
    }

    protected override void DestroyStep()
    {
        _clip?.Dispose();
        _clip = null;
    }

    protected override void OnEnterBackground()
    {
        // StopMicrophone leaves IsMicrophonePaused alone, so OnEnterForeground can tell that the
        // microphone is still requested.
        if (!IsMicrophonePaused)
            StopMicrophone();
    }

    protected override void OnEnterForeground()
    {
        if (!IsMicrophonePaused)
            StartMicrophone();
    }

    private void SetUp()
    {
        // Runs in each frame until there is a microphone, so nothing is logged before that.
        if (Stage.Running.Host.MicrophoneNames is not [var device, ..])
            return;
        Log.Message("SetupMicrophone");
        Device = device;
        Log.Message($"Microphone: Samplerate {Engine.Microphone.Rate}Hz");
        Log.Message($"Microphone: Sample rate changed: {Engine.Microphone.Rate}");
        // Listeners get the rate before _isSetUp lets OpenWhenFound open the clip. It is reported
        // once, since _isSetUp is never reset.
        OnSampleRateChanged?.Invoke(Engine.Microphone.Rate);
        _isSetUp = true;
        Log.Message("Microphone: Enabled");
    }

    /// <summary>Opens the microphone, unless it is no longer requested.</summary>
    private IEnumerator<Wait> OpenWhenFound()
    {
        IsMicrophoneStarting = true;
        while (!IsMicrophoneEnabled && IsMicrophoneStarting)
            yield return Wait.NextFrame;
        // Null means that opening failed, so it is tried again after a pause. A clip that is
        // already open is kept, so a repeated start doesn't open a second one.
        while (IsMicrophoneStarting && (_clip ??= MicrophoneClip.Start()) is null)
            yield return Wait.Seconds(RetrySeconds);
        IsMicrophoneStarting = false;
    }

    private void BeginReading()
    {
        Log.Message($"Microphone: Using {Device} at {Engine.Microphone.Rate}Hz");
        IsMicrophonePlaying = true;
        // Samples that arrived before this frame are in the clip from index 0, so the first read
        // includes them.
        _readPosition = 0;
        Log.Message("Microphone: Input began");
        OnMicrophoneInputBegan?.Invoke();
    }

    private void ReadNewSamples()
    {
        if (_clip is not { } clip)
            return;
        // Read once, because the position can advance meanwhile. Later samples are left for the
        // next frame.
        var head = clip.Position;
        var frames = head - _readPosition;
        // The writer has wrapped around. In a clip of 48000 frames, with the read position at
        // 47000 and the head at 500, the difference is -46500, so 1500 frames are new.
        if (frames < 0)
            frames += clip.Clip.Frames;
        if (frames < 1)
            return;
        var samples = new float[frames * clip.Clip.Channels];
        clip.Clip.Read(samples, _readPosition);
        _readPosition = head;
        OnAudioInput?.Invoke(samples, clip.Clip.Channels, frames);
    }
}
