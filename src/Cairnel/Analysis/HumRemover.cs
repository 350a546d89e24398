namespace Cairnel.Analysis;

/// <summary>Removes mains hum of 50 or 60 Hz from the signal, also while somebody plays.</summary>
internal sealed class HumRemover(double frequency, double rate, int hop)
{
    /// <summary>The number of periods in a block. In whole periods, the harmonics don't influence each other.</summary>
    private const int BlockPeriods = 6;

    /// <summary>The part of a phase error that is corrected after a block in which nothing else sounds.</summary>
    private const double MaxPhaseCorrection = 0.8;
    /// <summary>The part of a phase error that is corrected after a block in which somebody plays.</summary>
    private const double MinPhaseCorrection = 0.3;

    /// <summary>The part of the correction that also changes the estimated frequency, and so all later
    /// phases.</summary>
    private const double StepCorrection = 0.5;

    /// <summary>The highest harmonic. The low-pass filter before leaves little above it.</summary>
    private const double MaxFrequency = 1600;

    private readonly HumHarmonics _harmonics = new((int)Math.Round(rate / frequency), (int)(MaxFrequency / frequency));

    /// <summary>The sum of the periods of the current block.</summary>
    private readonly float[] _periodSum = new float[(int)Math.Round(rate / frequency)];

    /// <summary>The hum in the latest samples.</summary>
    private readonly float[] _hum = new float[hop];
    private int _periodsInBlock;
    private double _blockPower;

    /// <summary>The position of the next sample in the period.</summary>
    private double _phase;
    /// <summary>The distance in the period from one sample to the next.</summary>
    private double _phaseStep = 1;

    /// <summary>The power of the hum in the latest hop.</summary>
    public double HumPower { get; private set; }

    private int Period => _periodSum.Length;

    /// <summary>Learns from a hop, and removes the hum from it if <paramref name="removesHum"/> is true.</summary>
    public void Process(Span<float> samples, bool removesHum)
    {
        PredictHum();
        HumPower = VectorMath.Dot(_hum, _hum);
        Learn(samples);
        if (removesHum && HumPower > 0)
            VectorMath.AddScaled(samples, _hum, -1);
    }

    private void PredictHum()
    {
        var position = _phase;
        for (var offset = 0; offset < hop;)
        {
            var (start, count) = NextRun(ref position, hop - offset);
            _harmonics.Wave.Slice(start, count).CopyTo(_hum.AsSpan(offset));
            offset += count;
        }
    }

    private void Learn(ReadOnlySpan<float> samples)
    {
        for (var offset = 0; offset < hop;)
        {
            var (start, count) = NextRun(ref _phase, hop - offset);
            var run = samples.Slice(offset, count);
            VectorMath.AddScaled(_periodSum.AsSpan(start, count), run, 1);
            _blockPower += VectorMath.Dot(run, run);
            offset += count;
            // A run may be a whole period, which ends about where it has begun.
            var isPeriodOver = _phase < start + count / 2;
            if (!isPeriodOver || ++_periodsInBlock < BlockPeriods)
                continue;
            var (delay, certainty) = _harmonics.AddBlock(_periodSum, BlockPeriods, _blockPower);
            Array.Clear(_periodSum);
            _periodsInBlock = 0;
            _blockPower = 0;
            CorrectPhase(delay, certainty);
        }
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

    /// <summary>Follows the mains, whose frequency always changes a little.</summary>
    /// <param name="delay">The samples by which the hum was late in the latest block.</param>
    /// <param name="certainty">How little else sounded, from 0 to 1.</param>
    private void CorrectPhase(double delay, double certainty)
    {
        var correction = double.Lerp(MinPhaseCorrection, MaxPhaseCorrection, certainty);
        _phase -= correction * delay;
        if (_phase < 0)
        {
            // The end of the last period is heard again, and isn't counted.
            _phase += Period;
            _periodsInBlock--;
        }

        _phaseStep -= StepCorrection * correction * correction * delay / (BlockPeriods * Period);
        _phaseStep = Math.Clamp(_phaseStep, 0.998, 1.002);
    }
}
