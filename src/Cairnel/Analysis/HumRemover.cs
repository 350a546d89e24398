namespace Cairnel.Analysis;

/// <summary>Removes mains hum. It learns one period of 50 or 60 Hz while nothing is played, and subtracts it from then
/// on. Strings have other periods, and stay.</summary>
internal sealed class HumRemover(double frequency, double rate, int hop)
{
    /// <summary>The number of periods in which a change of the hum is learned.</summary>
    private const double LearningPeriods = 25;

    /// <summary>The number of periods after which the hum is removed. Removing it while it is learned would make it
    /// fade like a string.</summary>
    private const double PeriodsToLearn = 12;

    /// <summary>The part of a phase error that is corrected at once.</summary>
    private const double PhaseCorrection = 0.15;
    /// <summary>The part of a phase error that changes the step, and so all later phases.</summary>
    private const double StepCorrection = 0.005;

    /// <summary>The maximum phase error that is corrected, in samples.</summary>
    private const double MaxDelaySamples = 12;

    private const double Silence = PeakList.SilentPower;

    /// <summary>The seconds after which a continuous sound counts as background and not as a string.</summary>
    private const double SteadySeconds = 1;

    /// <summary>One period of the hum, followed by its first sample.</summary>
    private readonly float[] _wave = new float[(int)Math.Round(rate / frequency) + 1];

    /// <summary>The hum in the latest samples.</summary>
    private readonly float[] _hum = new float[hop];
    /// <summary>The change of the hum from each sample to the next.</summary>
    private readonly float[] _slopes = new float[hop];
    /// <summary>The latest samples without the hum.</summary>
    private readonly float[] _residual = new float[hop];

    /// <summary>The position of the next sample in the wave.</summary>
    private double _phase;
    /// <summary>The distance in the wave from one sample to the next.</summary>
    private double _phaseStep = 1;

    private double _learnedPeriods;
    private double _powerReduction;
    private double _noisePower = double.MaxValue;

    /// <summary>The power of the hum in the latest hop.</summary>
    public double HumPower { get; private set; }

    private int Period => _wave.Length - 1;

    /// <summary>Learns from a hop, and removes the hum from it if `removesHum` is true.</summary>
    public void Process(Span<float> samples, bool removesHum)
    {
        PredictHum();
        samples.CopyTo(_residual);
        VectorMath.AddScaled(_residual, _hum, -1);
        HumPower = VectorMath.Dot(_hum, _hum);
        double residualPower = VectorMath.Dot(_residual, _residual);
        double powerReduction = VectorMath.Dot(samples, _hum) + VectorMath.Dot(_residual, _hum);
        var isLearned = _learnedPeriods > PeriodsToLearn;
        if (removesHum && isLearned)
            _residual.CopyTo(samples);
        // Learns more the less is played. Beside loud hum, a faint string does no harm.
        _noisePower = Math.Min(residualPower, _noisePower * (1 + hop / rate / SteadySeconds)) + Silence;
        var quietness = Math.Min(1, Math.Pow((2 * _noisePower + HumPower / 5) / residualPower, 2));
        _powerReduction += quietness * (powerReduction - _powerReduction) / 10;
        // If removing the wave adds power, there is no hum any more.
        if (isLearned && _powerReduction < 0)
        {
            Array.Clear(_wave);
            _learnedPeriods = 0;
            _powerReduction = 0;
            return;
        }

        Learn(quietness);
        if (isLearned)
        {
            TrackPhase(quietness * HumPower / (HumPower + residualPower + Silence) * VectorMath.Dot(_residual, _slopes)
                / (VectorMath.Dot(_slopes, _slopes) + Silence));
        }
    }

    private void PredictHum()
    {
        var position = _phase;
        for (var offset = 0; offset < hop;)
        {
            var (start, count) = NextRun(ref position, hop - offset);
            _wave.AsSpan(start, count).CopyTo(_hum.AsSpan(offset));
            _wave.AsSpan(start + 1, count).CopyTo(_slopes.AsSpan(offset));
            offset += count;
        }

        VectorMath.AddScaled(_slopes, _hum, -1);
    }

    /// <summary>Adapts the wave.</summary>
    /// <param name="quietness">How little is played, from 0 to 1.</param>
    private void Learn(double quietness)
    {
        _learnedPeriods += quietness * hop / Period;
        var learningRate = (float)(quietness / Math.Min(1 + _learnedPeriods, LearningPeriods));
        for (var offset = 0; offset < hop;)
        {
            var (start, count) = NextRun(ref _phase, hop - offset);
            VectorMath.AddScaled(_wave.AsSpan(start, count), _residual.AsSpan(offset), learningRate);
            offset += count;
        }

        _wave[^1] = _wave[0];
    }

    /// <summary>Returns the next run of samples that are adjacent in the wave, and advances the position. The step is
    /// close to 1, so a sample is rarely skipped or repeated between two runs.</summary>
    private (int Start, int Count) NextRun(ref double position, int maxCount)
    {
        var start = (int)position;
        var fraction = position - start;
        var samplesUntilShift = _phaseStep < 1 ? fraction / (1 - _phaseStep) : (1 - fraction) / (_phaseStep - 1);
        var count = (int)Math.Min(Math.Min(maxCount, Period - start), 1 + samplesUntilShift);
        position += count * _phaseStep;
        if (position >= Period)
            position -= Period;
        return (start, count);
    }

    /// <summary>Corrects the phase.</summary>
    /// <param name="delay">The delay of the wave, in samples.</param>
    private void TrackPhase(double delay)
    {
        delay = Math.Clamp(delay, -MaxDelaySamples, MaxDelaySamples);
        _phase = (_phase + PhaseCorrection * delay + Period) % Period;
        _phaseStep = Math.Clamp(_phaseStep + StepCorrection * delay / hop, 0.998, 1.002);
    }
}
