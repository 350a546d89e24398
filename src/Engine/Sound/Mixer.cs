namespace Engine;

/// <summary>Adds up everything that sounds. The main thread starts and steers voices; the host's device takes the
/// blocks on a thread of its own.</summary>
public sealed class Mixer
{
    /// <summary>Stereo frames a second.</summary>
    public const int Rate = 44100;

    private const double RestAfter = 20;

    /// <summary>In seconds.</summary>
    private const double SomeFrames = 0.04;

    /// <summary>A device may ask for its next block so many frames late. One that is later has stopped, and time with
    /// it.</summary>
    private const int LatestBlock = Rate / 20;

    private readonly Lock _lock = new();
    private readonly List<Voice> _starting = [];
    private readonly List<Voice> _voices = [];
    private readonly Clock _clock;
    private readonly IHost _host;
    private OutputClock _output;
    private float[] _scratch = new float[4096];
    private long _position;
    private bool _isOn;
    private double _silentSince;

    internal Mixer(Clock clock, IHost host)
    {
        _clock = clock;
        _host = host;
    }

    /// <summary>The device's own delay in seconds, told by the host.</summary>
    public double Latency { get; set; }

    /// <summary>In seconds: what is to be heard on time is asked for no later than this.</summary>
    public double Lookahead => Latency + SomeFrames;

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
    internal bool HasSounded(double seconds) => _isOn && _clock.UnscaledTime - _silentSince < seconds;

    /// <summary>The output waits for decoders that are behind, where time stands still meanwhile.</summary>
    internal bool WaitsForSounds { get; set; }

    /// <summary>The next output frame that a device gets.</summary>
    public long Position => Interlocked.Read(ref _position);

    /// <summary>The output frame that the device was at as this frame began.</summary>
    internal double Now { get; private set; }

    /// <summary>The output frame that was heard as this frame began.</summary>
    internal double Heard { get; private set; }

    /// <summary>Sounds together with everything else that is started in this frame, `lead` seconds after the frame's
    /// moment if that is still possible.</summary>
    internal void Start(Voice voice, double lead = 0)
    {
        voice.StartAt = lead > 0 ? (long)(Now + (lead - Latency) * Rate) : 0;
        voice.Moment = _clock.UnscaledTime + lead - Latency;
        _starting.Add(voice);
    }

    /// <summary>Sounds so many seconds after whatever else is started in this frame, however late the device asks for
    /// that.</summary>
    internal void StartAfterOthers(Voice voice, double seconds)
    {
        voice.Delay = (int)(seconds * Rate);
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
                NoteBlock();
            foreach (var voice in _voices)
            {
                if (voice.Delay > 0)
                    (voice.StartAt, voice.Delay) = (_position + voice.Delay, 0);
                voice.Mix(output, _scratch, _position);
            }

            _voices.RemoveAll(static v => v.IsOver);
            Interlocked.Add(ref _position, output.Length / 2);
        }

        foreach (ref var sample in output)
            sample = Math.Clamp(sample, -1, 1);
        Rendered?.Invoke(output);
    }

    internal void BeginFrame()
    {
        lock (_lock)
            Now = Math.Max(Now, Math.Min(_output.At(_clock.UnscaledTime), _position + LatestBlock));
        Heard = Math.Max(Heard, Now - Latency * Rate);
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
            _silentSince = _clock.UnscaledTime;
        var isOn = !isPaused && (count > 0 || _isOn && _clock.UnscaledTime - _silentSince < RestAfter);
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
    private void NoteBlock()
    {
        var hasBegun = !_output.Runs;
        _output.Note(_position, _clock.RealTime);
        if (!hasBegun)
            return;
        foreach (var voice in _voices)
            if (voice.StartAt > _position)
                voice.StartAt = (long)_output.At(voice.Moment);
    }
}
