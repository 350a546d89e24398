namespace Engine;

/// <summary>Loudspeaker and microphone in the hands of a test; both move with the frames.</summary>
public sealed partial class HeadlessHost
{
    private const int FrameSamples = Mixer.Rate / 60;

    /// <summary>No room is without any sound.</summary>
    private const float RoomNoise = 1e-6f;

    private float[] _outputBlock = [];
    private double _samplesDue;
    private float[] _microphoneSamples = [];
    private int _microphoneOffset;
    private bool _isMicrophoneSilent;

    public string SoundOutputName { get; private set; } = "Speakers";

    public bool HasSoundOutput { get; set; } = true;

    public bool HasMicrophone { get; set; } = true;

    /// <summary>Another program uses it, and nobody else hears anything.</summary>
    public bool IsMicrophoneTaken { get; set; }

    /// <summary>It gives nothing but silence.</summary>
    public bool IsMicrophoneMuted { get; set; }

    /// <summary>So many times it opens and gives no sound.</summary>
    public int SilentAttempts { get; set; }

    public bool IsMicrophoneOpen { get; private set; }

    /// <summary>What comes out of the loudspeaker, in stereo frames, for a test that wants to look at it.</summary>
    public List<float>? PlayedSamples { get; set; }

    /// <summary>A device has a clock of its own, which runs a trace faster or slower than the computer's.</summary>
    public double OutputSpeed { get; set; } = 1;

    /// <summary>The output device is taking blocks.</summary>
    public bool IsSounding { get; private set; }

    /// <summary>Headphones are plugged in, or pulled out, and another output takes over.</summary>
    public void ChangeOutput(string name, bool isLoss = false)
    {
        var former = SoundOutputName;
        SoundOutputName = name;
        PostAndStep(stage =>
        {
            if (isLoss)
                stage.NotifySoundOutputLost(former);
            stage.NotifySoundDevicesChanged();
        });
    }

    /// <summary>The microphone is pulled out.</summary>
    public void UnplugMicrophone()
    {
        HasMicrophone = false;
        PostAndStep(static stage => stage.NotifyMicrophoneLost());
    }

    /// <summary>Whoever listens hears these mono samples from now on, then silence.</summary>
    public void Speak(float[] samples)
    {
        _microphoneSamples = samples;
        _microphoneOffset = 0;
    }

    public void PlaySound(bool on) => IsSounding = on;

    public IReadOnlyList<string> MicrophoneNames => HasMicrophone ? ["Microphone"] : [];

    public bool OpenMicrophone(int attempt)
    {
        _isMicrophoneSilent = attempt < SilentAttempts;
        return IsMicrophoneOpen = HasMicrophone && !IsMicrophoneTaken;
    }

    public void CloseMicrophone() => IsMicrophoneOpen = false;

    private void AdvanceSound()
    {
        if (IsSounding)
        {
            _samplesDue += FrameSamples * OutputSpeed;
            if (_outputBlock.Length != 2 * (int)_samplesDue)
                _outputBlock = new float[2 * (int)_samplesDue];
            _samplesDue -= (int)_samplesDue;
            Stage.Mixer.Render(_outputBlock);
            PlayedSamples?.AddRange(_outputBlock);
        }

        if (!IsMicrophoneOpen || IsMicrophoneTaken || _isMicrophoneSilent)
            return;
        Span<float> samples = stackalloc float[FrameSamples];
        samples.Clear();
        if (!IsMicrophoneMuted)
            samples[^1] = RoomNoise;
        var count = IsMicrophoneMuted ? 0 : Math.Min(FrameSamples, _microphoneSamples.Length - _microphoneOffset);
        _microphoneSamples.AsSpan(_microphoneOffset, count).CopyTo(samples);
        _microphoneOffset += count;
        Stage.Microphone.Hear(samples);
    }
}
