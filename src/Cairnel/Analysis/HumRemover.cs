namespace Cairnel.Analysis;

/// <summary>Takes the hum of the mains away. It repeats 50 or 60 times a second, so one period of it can be learned
/// while nothing is played, and taken from all that follow. A string repeats at its own times, and stays.</summary>
internal sealed class HumRemover(double frequency, double rate, int hop)
{
    /// <summary>The periods in which a change of the hum is learned.</summary>
    private const double LearningPeriods = 25;

    /// <summary>The periods after which the wave is known well enough to be taken away, and to show how exactly the
    /// mains keep time. If it was taken away while it is learned, hum would fade as a string does.</summary>
    private const double PeriodsToLearn = 12;

    /// <summary>The part of a delay that is made up for at once, and the part by which the next ones are expected to be
    /// longer.</summary>
    private const double PhaseCorrection = 0.15;
    private const double StepCorrection = 0.005;

    /// <summary>In samples. What seems to come later than that is no delay.</summary>
    private const double MaxDelaySamples = 12;

    private const double Silence = PeakList.SilentPower;

    /// <summary>Seconds until a sound that goes on belongs to the room, and is no string.</summary>
    private const double SteadySeconds = 1;

    /// <summary>One period, and its first sample once more.</summary>
    private readonly float[] _wave = new float[(int)Math.Round(rate / frequency) + 1];

    /// <summary>What of the samples that came last is hum, how it goes on from each to the next, and what else is
    /// heard.</summary>
    private readonly float[] _hum = new float[hop];
    private readonly float[] _slopes = new float[hop];
    private readonly float[] _residual = new float[hop];

    /// <summary>Where in the wave the next sample lies, and how far it is from there to the one after it.</summary>
    private double _phase;
    private double _phaseStep = 1;

    private double _learnedPeriods;
    private double _savedPower;
    private double _noisePower = double.MaxValue;

    /// <summary>The power of the hum in as many samples as came last.</summary>
    public double HumPower { get; private set; }

    private int Period => _wave.Length - 1;

    /// <summary>Learns from a hop, and takes the hum out of it if that is wanted.</summary>
    public void Process(Span<float> samples, bool takes)
    {
        PredictHum();
        samples.CopyTo(_residual);
        VectorMath.AddScaled(_residual, _hum, -1);
        HumPower = VectorMath.Dot(_hum, _hum);
        double left = VectorMath.Dot(_residual, _residual);
        double saved = VectorMath.Dot(samples, _hum) + VectorMath.Dot(_residual, _hum);
        var isKnown = _learnedPeriods > PeriodsToLearn;
        if (takes && isKnown)
            _residual.CopyTo(samples);
        // The less is played, the more is learned. Beside a loud hum a faint string does no harm.
        _noisePower = Math.Min(left, _noisePower * (1 + hop / rate / SteadySeconds)) + Silence;
        var quiet = Math.Min(1, Math.Pow((2 * _noisePower + HumPower / 5) / left, 2));
        _savedPower += quiet * (saved - _savedPower) / 10;
        // Where more is left than was heard, there is no hum, or none any more.
        if (isKnown && _savedPower < 0)
        {
            Array.Clear(_wave);
            _learnedPeriods = 0;
            _savedPower = 0;
            return;
        }

        Learn(quiet);
        if (isKnown)
        {
            TrackPhase(quiet * HumPower / (HumPower + left + Silence) * VectorMath.Dot(_residual, _slopes)
                / (VectorMath.Dot(_slopes, _slopes) + Silence));
        }
    }

    private void PredictHum()
    {
        var place = _phase;
        for (var at = 0; at < hop;)
        {
            var (start, count) = NextRun(ref place, hop - at);
            _wave.AsSpan(start, count).CopyTo(_hum.AsSpan(at));
            _wave.AsSpan(start + 1, count).CopyTo(_slopes.AsSpan(at));
            at += count;
        }

        VectorMath.AddScaled(_slopes, _hum, -1);
    }

    /// <param name="quiet">How little is played, from 0 to 1.</param>
    private void Learn(double quiet)
    {
        _learnedPeriods += quiet * hop / Period;
        var part = (float)(quiet / Math.Min(1 + _learnedPeriods, LearningPeriods));
        for (var at = 0; at < hop;)
        {
            var (start, count) = NextRun(ref _phase, hop - at);
            VectorMath.AddScaled(_wave.AsSpan(start, count), _residual.AsSpan(at), part);
            at += count;
        }

        _wave[^1] = _wave[0];
    }

    /// <summary>The next samples, as far as they lie one after the other in the wave: a step is hardly more or less
    /// than one, so it takes long until one is left out or comes twice.</summary>
    private (int Start, int Count) NextRun(ref double place, int most)
    {
        var start = (int)place;
        var share = place - start;
        var even = _phaseStep < 1 ? share / (1 - _phaseStep) : (1 - share) / (_phaseStep - 1);
        var count = (int)Math.Min(Math.Min(most, Period - start), 1 + even);
        place += count * _phaseStep;
        if (place >= Period)
            place -= Period;
        return (start, count);
    }

    /// <param name="delay">The samples by which the wave came late.</param>
    private void TrackPhase(double delay)
    {
        delay = Math.Clamp(delay, -MaxDelaySamples, MaxDelaySamples);
        _phase = (_phase + PhaseCorrection * delay + Period) % Period;
        _phaseStep = Math.Clamp(_phaseStep + StepCorrection * delay / hop, 0.998, 1.002);
    }
}
