namespace Engine;

/// <summary>Loudspeaker and microphone in the hands of a test; both move with the frames.</summary>
public sealed partial class HeadlessHost
{
    private const int FrameSamples = Mixer.Rate / 60;

    /// <summary>No room is without any sound.</summary>
    private const float Room = 1e-6f;

    private float[] _block = [];
    private double _owed;
    private float[] _spoken = [];
    private int _said;
    private bool _isDeaf;

    public string SoundOutputName { get; private set; } = "Speakers";

    public bool HasSoundOutput { get; set; } = true;

    public bool HasMicrophone { get; set; } = true;

    /// <summary>Another program uses it, and nobody else hears anything.</summary>
    public bool IsMicrophoneTaken { get; set; }

    /// <summary>It gives nothing but silence.</summary>
    public bool IsMicrophoneMuted { get; set; }

    /// <summary>So many times it opens and gives no sound.</summary>
    public int DeafAttempts { get; set; }

    public bool IsMicrophoneOpen { get; private set; }

    /// <summary>What comes out of the loudspeaker, in stereo frames, for a test that wants to look at it.</summary>
    public List<float>? Heard { get; set; }

    /// <summary>A device has a clock of its own, which runs a trace faster or slower than the computer's.</summary>
    public double OutputSpeed { get; set; } = 1;

    /// <summary>The output device is taking blocks.</summary>
    public bool IsSounding { get; private set; }

    /// <summary>Headphones are plugged in, or pulled out, and another output takes over.</summary>
    public void ChangeOutput(string name, bool isLoss = false)
    {
        var former = SoundOutputName;
        SoundOutputName = name;
        Tell(stage =>
        {
            if (isLoss)
                stage.TellSoundOutputLost(former);
            stage.TellSoundDevices();
        });
    }

    /// <summary>The microphone is pulled out.</summary>
    public void UnplugMicrophone()
    {
        HasMicrophone = false;
        Tell(static stage => stage.TellMicrophoneLost());
    }

    /// <summary>Whoever listens hears these mono samples from now on, then silence.</summary>
    public void Speak(float[] samples)
    {
        _spoken = samples;
        _said = 0;
    }

    public void PlaySound(bool on) => IsSounding = on;

    public IReadOnlyList<string> MicrophoneNames => HasMicrophone ? ["Microphone"] : [];

    public bool OpenMicrophone(int attempt)
    {
        _isDeaf = attempt < DeafAttempts;
        return IsMicrophoneOpen = HasMicrophone && !IsMicrophoneTaken;
    }

    public void CloseMicrophone() => IsMicrophoneOpen = false;

    private void MoveSound()
    {
        if (IsSounding)
        {
            _owed += FrameSamples * OutputSpeed;
            if (_block.Length != 2 * (int)_owed)
                _block = new float[2 * (int)_owed];
            _owed -= (int)_owed;
            Stage.Mixer.Render(_block);
            Heard?.AddRange(_block);
        }

        if (!IsMicrophoneOpen || IsMicrophoneTaken || _isDeaf)
            return;
        Span<float> samples = stackalloc float[FrameSamples];
        samples.Clear();
        if (!IsMicrophoneMuted)
            samples[^1] = Room;
        var count = IsMicrophoneMuted ? 0 : Math.Min(FrameSamples, _spoken.Length - _said);
        _spoken.AsSpan(_said, count).CopyTo(samples);
        _said += count;
        Stage.Microphone.Hear(samples);
    }
}
