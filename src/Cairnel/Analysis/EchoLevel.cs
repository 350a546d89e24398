namespace Cairnel.Analysis;

/// <summary>Estimates how loud the application's own music may be in what the microphone hears. A few clicks are enough
/// for that; the filter that takes the music away needs a second of it.</summary>
internal sealed class EchoLevel(float rate, int hop)
{
    /// <summary>Seconds after which what was played is heard at the latest.</summary>
    private const double MaxDelaySeconds = 0.35;

    /// <summary>Small loudspeakers play nothing below, and the microphone's signal has nothing above.</summary>
    private const double MinHertz = 300;
    private const double MaxHertz = 1500;

    /// <summary>What is played more softly tells nothing.</summary>
    private const double MinPlayedPower = 1e-5;

    /// <summary>By how much, in power, tones may come out louder than the clicks did.</summary>
    private const double ToneRatio = 4;

    private readonly double[] _played = new double[(int)Math.Ceiling(MaxDelaySeconds * rate / hop)];
    private readonly double[] _heard = new double[(int)Math.Ceiling(MaxDelaySeconds * rate / hop)];
    private BiquadFilter _playedHighPass = BiquadFilter.HighPass(MinHertz, rate);
    private BiquadFilter _playedLowPass = BiquadFilter.LowPass(MaxHertz, rate);
    private BiquadFilter _heardHighPass = BiquadFilter.HighPass(MinHertz, rate);
    private int _next;

    /// <summary>The power that is heard of what is played, at most: sounds in the room only add to it.</summary>
    private double _maxGain = double.PositiveInfinity;

    /// <summary>Seconds in which anything was played.</summary>
    public double PlayedSeconds { get; private set; }

    /// <summary>Whether all that is heard may be music of our own.</summary>
    public bool MayBeAll { get; private set; }

    public void Process(ReadOnlySpan<float> played, ReadOnlySpan<float> heard)
    {
        double playedPower = 0;
        double heardPower = 0;
        for (var i = 0; i < heard.Length; i++)
        {
            var sample = _playedLowPass.Process(_playedHighPass.Process(played[i]));
            playedPower += sample * sample / heard.Length;
            sample = _heardHighPass.Process(heard[i]);
            heardPower += sample * sample / heard.Length;
        }

        // The oldest has surely been heard by now.
        var oldest = _played[_next];
        _played[_next] = playedPower;
        _heard[_next] = heardPower;
        _next = (_next + 1) % _played.Length;
        if (oldest > MinPlayedPower)
            _maxGain = Math.Min(_maxGain, _heard.Max() / oldest);
        if (playedPower > MinPlayedPower)
            PlayedSeconds += hop / rate;
        MayBeAll = double.IsFinite(_maxGain) && heardPower < ToneRatio * _maxGain * _played.Max();
    }
}
