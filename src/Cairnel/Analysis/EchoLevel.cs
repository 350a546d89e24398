namespace Cairnel.Analysis;

/// <summary>Estimates how loud the application's music may be in the microphone's signal. A few clicks are enough for
/// that, while the echo filter needs a second of music.</summary>
internal sealed class EchoLevel(float rate, int hop)
{
    /// <summary>The maximum delay until played music is heard, in seconds.</summary>
    private const double MaxDelaySeconds = 0.35;

    /// <summary>How much earlier music may be heard than it is passed to <see cref="Process"/>, in seconds, since the
    /// delay isn't known at first.</summary>
    private const double MaxEarlySeconds = 0.06;

    /// <summary>The lower limit of small loudspeakers, in hertz.</summary>
    private const double MinHertz = 300;
    /// <summary>The upper limit of the microphone's filtered signal, in hertz.</summary>
    private const double MaxHertz = 1500;

    /// <summary>Music that is played more softly is ignored.</summary>
    private const double MinPlayedPower = 1e-5;

    /// <summary>How much louder tones may arrive than the clicks before them, compared to what was played, in
    /// power.</summary>
    private const double ToneRatio = 4;

    /// <summary>The seconds for which the gain of the first click is measured. Its first hop alone is mostly silent,
    /// and would give a gain that is far too high.</summary>
    private const double FirstGainSeconds = 0.1;

    /// <summary>The seconds in which nothing but clicks is played.</summary>
    private const double MaxClickSeconds = 0.25;

    private readonly double[] _played = new double[(int)Math.Ceiling(MaxDelaySeconds * rate / hop)];
    private readonly double[] _heard =
        new double[(int)Math.Ceiling((MaxEarlySeconds + MaxDelaySeconds) * rate / hop)];

    private BiquadFilter _playedHighPass = BiquadFilter.HighPass(MinHertz, rate);
    private BiquadFilter _playedLowPass = BiquadFilter.LowPass(MaxHertz, rate);
    private BiquadFilter _heardHighPass = BiquadFilter.HighPass(MinHertz, rate);
    private int _oldestPlayed;
    private int _oldestHeard;

    /// <summary>The maximum ratio of heard to played power. Other sounds only increase it, so the minimum is
    /// kept.</summary>
    private double _maxGain = double.PositiveInfinity;

    /// <summary>The same ratio, measured by clicks while the output drops out. Some of them are cut off, so the maximum
    /// is kept.</summary>
    private double _disturbedGain = double.PositiveInfinity;

    /// <summary>The power of the loudest hop that was played.</summary>
    private double _loudestPower;

    /// <summary>The seconds for which the gain of the first click was measured.</summary>
    private double _clickSeconds;

    /// <summary>The seconds in which music was played.</summary>
    public double PlayedSeconds { get; private set; }

    /// <summary>How loud the first click was heard, relative to its played power. It is null until that is
    /// known.</summary>
    public double? FirstGain { get; private set; }

    /// <summary>Whether all that is heard may be the application's own music.</summary>
    public bool MayBeOnlyMusic { get; private set; }

    /// <summary>Processes the next hop.</summary>
    /// <param name="played">What was played.</param>
    /// <param name="heard">The microphone's samples.</param>
    /// <param name="isStalled">Whether the output stalls. What was played last is only heard afterwards, and would seem
    /// to be inaudible if the time until then counted.</param>
    /// <param name="isDisturbed">Whether the music may have dropped out a moment ago.</param>
    public void Process(ReadOnlySpan<float> played, ReadOnlySpan<float> heard, bool isStalled, bool isDisturbed)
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

        if (isStalled)
        {
            var newestHop = (_oldestHeard + _heard.Length - 1) % _heard.Length;
            _heard[newestHop] = Math.Max(_heard[newestHop], heardPower);
            MayBeOnlyMusic = IsPossibleEcho(heardPower);
            return;
        }

        // The oldest hop has certainly been heard by now.
        var oldestPower = _played[_oldestPlayed];
        _played[_oldestPlayed] = playedPower;
        _heard[_oldestHeard] = heardPower;
        _oldestPlayed = (_oldestPlayed + 1) % _played.Length;
        _oldestHeard = (_oldestHeard + 1) % _heard.Length;
        if (oldestPower > MinPlayedPower)
            UpdateGain(oldestPower, isDisturbed);
        if (FirstGain is null && double.IsFinite(_maxGain))
        {
            _clickSeconds += hop / rate;
            if (_clickSeconds > FirstGainSeconds)
                FirstGain = _maxGain;
        }

        if (playedPower > MinPlayedPower)
            PlayedSeconds += hop / rate;
        MayBeOnlyMusic = IsPossibleEcho(heardPower);
    }

    private void UpdateGain(double playedPower, bool isDisturbed)
    {
        var gain = _heard.Max() / playedPower;
        _loudestPower = Math.Max(_loudestPower, playedPower);
        if (!isDisturbed)
            _maxGain = Math.Min(_maxGain, gain);
        else if (playedPower > _loudestPower / 2 && PlayedSeconds < MaxClickSeconds)
            _disturbedGain = double.IsFinite(_disturbedGain) ? Math.Max(_disturbedGain, gain) : gain;
    }

    private bool IsPossibleEcho(double heardPower)
    {
        var gain = Math.Min(_maxGain, _disturbedGain);
        return double.IsFinite(gain) && heardPower < ToneRatio * gain * _played.Max();
    }
}
