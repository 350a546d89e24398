namespace Engine;

/// <summary>Mixes all sounds. The main thread starts and controls voices; the host's device requests the mixed blocks
/// on its own thread. An output frame is a pair of stereo samples; they are counted from the start of the
/// program.</summary>
public sealed class Mixer
{
    /// <summary>The sample rate: stereo frames per second.</summary>
    public const int Rate = 44100;

    /// <summary>The seconds of silence after which the device is stopped.</summary>
    private const double IdleSeconds = 20;

    /// <summary>The time in seconds that callers have for starting a sound, since they only look once a frame what is
    /// due.</summary>
    private const double SchedulingSeconds = 0.04;

    /// <summary>The maximum delay of a device's next request, in output frames. After a longer one the device has
    /// stopped, and the position of the output has to wait for it.</summary>
    private const int MaxBlockDelay = Rate / 20;

    private readonly Lock _lock = new();

    /// <summary>The voices that were started in this frame. They are passed on together, so that they start
    /// together.</summary>
    private readonly List<Voice> _starting = [];

    private readonly List<Voice> _voices = [];
    private readonly Clock _clock;
    private readonly IHost _host;
    private OutputClock _outputClock;
    private float[] _scratch = new float[4096];
    private long _nextFrame;
    private bool _isOn;
    private double _lastSoundTime;

    internal Mixer(Clock clock, IHost host)
    {
        _clock = clock;
        _host = host;
    }

    /// <summary>How many seconds after its request a block is heard. Set by the host.</summary>
    public double LatencySeconds { get; set; }

    /// <summary>How many seconds ahead a sound has to be started to be heard in time.</summary>
    public double LookaheadSeconds => LatencySeconds + SchedulingSeconds;

    /// <summary>Called with the stereo samples of each block, on the device's thread. Has to return quickly.</summary>
    public Action<ReadOnlySpan<float>>? Rendered { get; set; }

    /// <summary>Whether no sound is playing.</summary>
    public bool IsSilent
    {
        get
        {
            lock (_lock)
                return _voices.Count == 0;
        }
    }

    /// <summary>Whether anything was played within the last <paramref name="seconds"/>.</summary>
    internal bool HasSounded(double seconds) => _isOn && _clock.UnscaledTime - _lastSoundTime < seconds;

    /// <summary>Whether the output waits for slow decoders. For tests, whose clock doesn't advance meanwhile.</summary>
    internal bool WaitsForDecoders { get; set; }

    /// <summary>The next output frame that the device will request.</summary>
    public long NextFrame => Interlocked.Read(ref _nextFrame);

    /// <summary>The output frame that the device was at as this frame began.</summary>
    internal double NowFrame { get; private set; }

    /// <summary>The output frame that was heard as this frame began.</summary>
    internal double HeardFrame { get; private set; }

    /// <summary>Starts a voice together with all others that are started in this frame.</summary>
    /// <param name="lead">How many seconds after the frame's time the voice should be heard. If the output is too slow
    /// for that, or this is 0, the voice starts with the next block.</param>
    internal void Start(Voice voice, double lead = 0)
    {
        voice.StartFrame = lead > 0 ? (long)(NowFrame + (lead - LatencySeconds) * Rate) : 0;
        voice.StartTime = _clock.UnscaledTime + lead - LatencySeconds;
        _starting.Add(voice);
    }

    /// <summary>Starts a voice some seconds after the others that are started in this frame. The distance is kept even
    /// if the device starts late.</summary>
    internal void StartAfterOthers(Voice voice, double seconds)
    {
        voice.DelayFrames = (int)(seconds * Rate);
        _starting.Add(voice);
    }

    /// <summary>Renders the next block of stereo samples.</summary>
    public void Render(Span<float> output)
    {
        output.Clear();
        lock (_lock)
        {
            if (_scratch.Length < output.Length)
                _scratch = new float[output.Length];
            if (_isOn)
                UpdateClock();
            foreach (var voice in _voices)
            {
                if (voice.DelayFrames > 0)
                {
                    voice.StartFrame = _nextFrame + voice.DelayFrames;
                    voice.DelayFrames = 0;
                }
                voice.Mix(output, _scratch, _nextFrame);
            }

            _voices.RemoveAll(static v => v.IsOver);
            Interlocked.Add(ref _nextFrame, output.Length / 2);
        }

        foreach (ref var sample in output)
            sample = Math.Clamp(sample, -1, 1);
        Rendered?.Invoke(output);
    }

    internal void BeginFrame()
    {
        lock (_lock)
        {
            NowFrame = Math.Max(
                NowFrame, Math.Min(_outputClock.FrameAt(_clock.UnscaledTime), _nextFrame + MaxBlockDelay));
        }

        HeardFrame = Math.Max(HeardFrame, NowFrame - LatencySeconds * Rate);
    }

    /// <summary>Passes the new voices to the device, which is stopped after some time of silence.</summary>
    internal void EndFrame(bool isPaused)
    {
        int count;
        lock (_lock)
        {
            _voices.AddRange(_starting);
            count = _voices.Count;
        }

        _starting.Clear();
        if (count > 0)
            _lastSoundTime = _clock.UnscaledTime;
        var isOn = !isPaused && (count > 0 || (_isOn && _clock.UnscaledTime - _lastSoundTime < IdleSeconds));
        if (isOn == _isOn)
            return;
        lock (_lock)
        {
            _isOn = isOn;
            _outputClock = default;
        }

        _host.SetOutputRunning(isOn);
    }

    /// <summary>Updates the clock of the output. When a stopped device has started, the start frames of waiting voices
    /// are calculated again, since starting takes time.</summary>
    private void UpdateClock()
    {
        var wasStopped = !_outputClock.IsRunning;
        _outputClock.Update(_nextFrame, _clock.RealTime);
        if (!wasStopped)
            return;
        foreach (var voice in _voices)
        {
            if (voice.StartFrame > _nextFrame)
                voice.StartFrame = (long)_outputClock.FrameAt(voice.StartTime);
        }
    }
}
