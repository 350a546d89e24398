namespace Engine;

/// <summary>Adds up everything that sounds. The main thread starts and steers voices; the host's device takes the
/// blocks on a thread of its own.</summary>
public sealed class Mixer
{
    /// <summary>Stereo frames a second.</summary>
    public const int Rate = 44100;

    private const double IdleSeconds = 20;

    /// <summary>In seconds.</summary>
    private const double SchedulingSeconds = 0.04;

    /// <summary>A device may ask for its next block so many frames late. One that is later has stopped, and time with
    /// it.</summary>
    private const int MaxBlockDelay = Rate / 20;

    private readonly Lock _lock = new();
    private readonly List<Voice> _starting = [];
    private readonly List<Voice> _voices = [];
    private readonly Clock _clock;
    private readonly IHost _host;
    private OutputClock _output;
    private float[] _scratch = new float[4096];
    private long _nextFrame;
    private bool _isOn;
    private double _lastSoundTime;

    internal Mixer(Clock clock, IHost host)
    {
        _clock = clock;
        _host = host;
    }

    /// <summary>The device's own delay in seconds, told by the host.</summary>
    public double LatencySeconds { get; set; }

    /// <summary>In seconds: what is to be heard on time is asked for no later than this.</summary>
    public double LookaheadSeconds => LatencySeconds + SchedulingSeconds;

    /// <summary>Hears the stereo samples of each block, on the device's thread: take them and return.</summary>
    public Action<ReadOnlySpan<float>>? Rendered { get; set; }

    public bool IsSilent
    {
        get
        {
            lock (_lock)
                return _voices.Count == 0;
        }
    }

    /// <summary>Within so many seconds before this frame.</summary>
    internal bool HasSounded(double seconds) => _isOn && _clock.UnscaledTime - _lastSoundTime < seconds;

    /// <summary>The output waits for decoders that are behind, where time stands still meanwhile.</summary>
    internal bool WaitsForSounds { get; set; }

    /// <summary>The next output frame that a device gets.</summary>
    public long NextFrame => Interlocked.Read(ref _nextFrame);

    /// <summary>The output frame that the device was at as this frame began.</summary>
    internal double NowFrame { get; private set; }

    /// <summary>The output frame that was heard as this frame began.</summary>
    internal double HeardFrame { get; private set; }

    /// <summary>Sounds together with everything else that is started in this frame, `lead` seconds after the frame's
    /// moment if that is still possible.</summary>
    internal void Start(Voice voice, double lead = 0)
    {
        voice.StartFrame = lead > 0 ? (long)(NowFrame + (lead - LatencySeconds) * Rate) : 0;
        voice.StartTime = _clock.UnscaledTime + lead - LatencySeconds;
        _starting.Add(voice);
    }

    /// <summary>Sounds so many seconds after whatever else is started in this frame, however late the device asks for
    /// that.</summary>
    internal void StartAfterOthers(Voice voice, double seconds)
    {
        voice.DelayFrames = (int)(seconds * Rate);
        _starting.Add(voice);
    }

    /// <summary>Next block of stereo samples.</summary>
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
            NowFrame = Math.Max(NowFrame, Math.Min(_output.FrameAt(_clock.UnscaledTime), _nextFrame + MaxBlockDelay));
        HeardFrame = Math.Max(HeardFrame, NowFrame - LatencySeconds * Rate);
    }

    /// <summary>What was started in this frame goes to the device, which rests when there was nothing for a
    /// while.</summary>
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
        var isOn = !isPaused && (count > 0 || _isOn && _clock.UnscaledTime - _lastSoundTime < IdleSeconds);
        if (isOn == _isOn)
            return;
        lock (_lock)
        {
            _isOn = isOn;
            _output = default;
        }

        _host.PlaySound(isOn);
    }

    /// <summary>A device that was at rest took time to begin, and what waits for its moment waits that much
    /// less.</summary>
    private void UpdateClock()
    {
        var hasBegun = !_output.IsRunning;
        _output.Update(_nextFrame, _clock.RealTime);
        if (!hasBegun)
            return;
        foreach (var voice in _voices)
        {
            if (voice.StartFrame > _nextFrame)
                voice.StartFrame = (long)_output.FrameAt(voice.StartTime);
        }
    }
}
