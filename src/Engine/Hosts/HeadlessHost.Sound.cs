namespace Engine;

// Loudspeaker and microphone, which run with the frames.
public sealed partial class HeadlessHost
{
    /// <summary>The samples of a channel in 1/60 s.</summary>
    private const int FrameSamples = Mixer.Rate / 60;

    /// <summary>The level of a silent room. A real microphone never gives only zeros.</summary>
    private const float RoomNoise = 1e-6f;

    private float[] _outputBlock = [];
    private double _samplesDue;
    private float[] _microphoneSamples = [];
    private int _microphoneOffset;
    private bool _isMicrophoneSilent;

    public string SoundOutputName { get; private set; } = "Speakers";

    public bool HasSoundOutput { get; set; } = true;

    public bool HasMicrophone { get; set; } = true;

    /// <summary>Whether another program uses the microphone and doesn't share it.</summary>
    public bool IsMicrophoneTaken { get; set; }

    /// <summary>Whether the microphone gives only silence.</summary>
    public bool IsMicrophoneMuted { get; set; }

    /// <summary>How many times the microphone opens without giving samples, before it works.</summary>
    public int SilentAttempts { get; set; }

    public bool IsMicrophoneOpen { get; private set; }

    /// <summary>The stereo samples that the loudspeaker has played. Collected only if a test sets a list
    /// here.</summary>
    public List<float>? PlayedSamples { get; set; }

    /// <summary>The speed of the output's own clock, relative to the computer's. Real ones differ a little.</summary>
    public double OutputSpeed { get; set; } = 1;

    /// <summary>Whether the output takes samples from the mixer.</summary>
    public bool IsOutputRunning { get; private set; }

    /// <summary>Switches to another output, as when headphones are plugged in or pulled out.</summary>
    public void ChangeOutput(string name, bool isLoss = false)
    {
        var previous = SoundOutputName;
        SoundOutputName = name;
        PostAndStep(stage =>
        {
            if (isLoss)
                stage.NotifySoundOutputLost(previous);
            stage.NotifySoundDevicesChanged();
        });
    }

    public void UnplugMicrophone()
    {
        HasMicrophone = false;
        PostAndStep(static stage => stage.NotifyMicrophoneLost());
    }

    /// <summary>Plays these mono samples into the microphone, and then silence. They pass also while nobody
    /// records.</summary>
    public void PlayIntoMicrophone(float[] samples)
    {
        _microphoneSamples = samples;
        _microphoneOffset = 0;
    }

    public void SetOutputRunning(bool on) => IsOutputRunning = on;

    public IReadOnlyList<string> MicrophoneNames => HasMicrophone ? ["Microphone"] : [];

    public bool OpenMicrophone(int attempt)
    {
        _isMicrophoneSilent = attempt < SilentAttempts;
        IsMicrophoneOpen = HasMicrophone && !IsMicrophoneTaken;
        return IsMicrophoneOpen;
    }

    public void CloseMicrophone() => IsMicrophoneOpen = false;

    private void AdvanceSound()
    {
        if (IsOutputRunning)
        {
            _samplesDue += FrameSamples * OutputSpeed;
            if (_outputBlock.Length != 2 * (int)_samplesDue)
                _outputBlock = new float[2 * (int)_samplesDue];
            _samplesDue -= (int)_samplesDue;
            Stage.Mixer.Render(_outputBlock);
            PlayedSamples?.AddRange(_outputBlock);
        }

        var heard = _microphoneSamples.AsSpan(_microphoneOffset);
        heard = heard[..Math.Min(FrameSamples, heard.Length)];
        _microphoneOffset += heard.Length;
        if (!IsMicrophoneOpen || IsMicrophoneTaken || _isMicrophoneSilent)
            return;
        Span<float> samples = stackalloc float[FrameSamples];
        samples.Clear();
        if (!IsMicrophoneMuted)
        {
            samples[^1] = RoomNoise;
            heard.CopyTo(samples);
        }

        Stage.Microphone.OnSamples(samples);
    }
}
