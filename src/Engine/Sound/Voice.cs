namespace Engine;

/// <summary>A sound in the mixer. Settings are changed by the main thread, and take effect with the next
/// block.</summary>
internal abstract class Voice
{
    private volatile float _volume = 1;
    private volatile float _speed = 1;
    private volatile bool _isStopping;
    private volatile bool _isOver;

    /// <summary>The volume at the end of the last block, or -1 before the first.</summary>
    private float _gain = -1;

    public float Volume
    {
        get => _volume;
        set => _volume = value;
    }

    public MixerGroup? Group { get; set; }

    /// <summary>The speed, which also changes the pitch.</summary>
    public float Speed
    {
        get => _speed;
        set => _speed = value;
    }

    /// <summary>Whether the voice has ended.</summary>
    public bool IsOver => _isOver;

    protected bool IsStopping => _isStopping;

    /// <summary>The output frame at which the voice starts. If that has passed, it starts with the next
    /// block.</summary>
    public long StartFrame { get; set; }

    /// <summary>The unscaled time at which the voice should start. It is used instead of the start frame if the device
    /// was stopped until then.</summary>
    public double StartTime { get; set; }

    /// <summary>How many output frames after the first possible block the voice starts. If above 0, it replaces the
    /// start frame.</summary>
    public int DelayFrames { get; set; }

    /// <summary>Fades out within a block, so that no click is heard.</summary>
    public void Stop() => _isStopping = true;

    /// <summary>Adds its sound to the block of stereo frames that begins at an output frame. A voice that throws ends,
    /// without affecting the others.</summary>
    public void Mix(Span<float> output, Span<float> scratch, long outputFrame)
    {
        try
        {
            MixBlock(output, scratch, outputFrame);
        }
        catch (Exception error)
        {
            _isOver = true;
            LogOutput.WriteException(error, "Sound");
        }
    }

    /// <summary>Writes stereo frames: fewer than requested at its end.</summary>
    protected abstract int Fill(Span<float> output, long outputFrame);

    private void MixBlock(Span<float> output, Span<float> scratch, long outputFrame)
    {
        var frames = output.Length / 2;
        var delay = (int)Math.Clamp(StartFrame - outputFrame, 0, frames);
        if (delay == frames && !_isStopping)
            return;
        var target = _isStopping ? 0 : _volume * (Group?.Volume ?? 1);
        if (_gain < 0)
            _gain = target;
        var buffer = scratch[..(2 * (frames - delay))];
        var filled = Fill(buffer, outputFrame + delay);
        Add(output[(2 * delay)..], buffer[..(2 * filled)], target);
        _gain = target;
        _isOver = _isStopping || filled < frames - delay;
    }

    private void Add(Span<float> output, ReadOnlySpan<float> sound, float target)
    {
        if (sound.Length == 0)
            return;
        var gain = _gain;
        var step = (target - gain) / (sound.Length / 2);
        for (var i = 0; i < sound.Length; i += 2)
        {
            gain += step;
            output[i] += sound[i] * gain;
            output[i + 1] += sound[i + 1] * gain;
        }
    }
}
