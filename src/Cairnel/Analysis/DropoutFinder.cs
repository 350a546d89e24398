using System.Runtime.CompilerServices;

namespace Cairnel.Analysis;

/// <summary>Finds out by how much the application's music is late after a dropout. A busy computer doesn't always mix
/// in time, so that the loudspeaker is silent for a moment, and then continues where it was.</summary>
internal sealed class DropoutFinder(float rate)
{
    /// <summary>The number of samples that are compared.</summary>
    private const int WindowSamples = 4096;

    /// <summary>The number of expected samples that are kept. The music can be late by the difference. In longer
    /// dropouts <see cref="EchoDelayTracker"/> waits, since nothing was mixed.</summary>
    private const int HistorySamples = 2 * WindowSamples;

    /// <summary>The highest frequency that is compared, in hertz.</summary>
    private const double MaxHertz = 2000;

    /// <summary>The correlation of what is heard with what is expected, from which on there was no dropout.</summary>
    private const double SteadyMatch = 0.9;

    /// <summary>The music counts as late only if that explains the heard sound so well that at most this part of the
    /// unexplained power is left.</summary>
    private const double UnexplainedPart = 0.2;

    /// <summary>By how much the correlation at the maximum delay is reduced. Songs repeat themselves, and short
    /// dropouts are more frequent.</summary>
    private const float LongDelayPenalty = 0.04f;

    /// <summary>The maximum difference between two estimates that confirm each other, in samples.</summary>
    private const int MaxEstimateDifference = 8;

    /// <summary>The correlation below which there may be a dropout. It is higher during strums that are as loud as the
    /// music.</summary>
    private const double LostMatch = 0.4;

    /// <summary>If the music doesn't match for more hops than this, the reason is an instrument and not a
    /// dropout.</summary>
    private const int MaxUncertainHops = 14;

    /// <summary>The number of hops for which the music has to be heard as expected before a dropout can be told from
    /// music that is hardly known yet.</summary>
    private const int MinSteadyHops = 40;

    /// <summary>The number of hops after which a filter that fitted is no longer kept for the end of a
    /// dropout.</summary>
    private const int MaxKnownHops = 258;

    /// <summary>How much louder than the music all that is heard has to be for a strum, in power.</summary>
    private const float MinStrumRatio = 1.5f;

    /// <summary>How well the phases have to match at another delay for a dropout during a strum, which is louder than
    /// the music. Other delays match by chance up to this value, but not twice in a row.</summary>
    private const double MinPhaseMatch = 0.3;

    /// <summary>How much better than without a delay the phases have to match then.</summary>
    private const double MinPhaseGain = 0.25;

    /// <summary>From this match of the phases on, the music is certainly heard as expected.</summary>
    private const double AlignedPhaseMatch = 0.35;

    /// <summary>Below this match of the phases, the music may be late. It is also that low at the beginning of a
    /// strum.</summary>
    private const double LatePhaseMatch = 0.2;

    /// <summary>The number of hops in which a dropout during a strum is found. If it takes longer, there was
    /// none.</summary>
    private const int MaxLateHops = 43;

    private readonly PhaseMatcher _phases = new(WindowSamples, rate, MaxHertz);
    private readonly RealFft _transform = new(HistorySamples);
    private readonly float[] _heard = new float[HistorySamples];
    private readonly float[] _expected = new float[HistorySamples];
    private readonly float[] _correlation = new float[HistorySamples];
    private readonly ComplexVector4[] _heardBins = new ComplexVector4[(int)(MaxHertz / rate * HistorySamples / 4)];
    private readonly ComplexVector4[] _expectedBins = new ComplexVector4[(int)(MaxHertz / rate * HistorySamples / 4)];

    /// <summary>The number of hops since the music was last heard as expected.</summary>
    private int _uncertainHops;

    /// <summary>The number of hops for which the music was heard as expected before that.</summary>
    private int _steadyHops;

    /// <summary>The number of hops since it was certain how the music is heard.</summary>
    private int _hopsSinceKnown = MaxKnownHops;

    /// <summary>How well the phases of the music match those that are expected.</summary>
    private double _phaseMatch = 1;

    /// <summary>The number of hops since the music was certainly heard as expected.</summary>
    private int _hopsSinceAligned = MaxLateHops;

    /// <summary>The latest estimate of the delay in samples, or null.</summary>
    private int? _unconfirmedDelay;

    /// <summary>Whether the music was heard as expected until a moment ago, and suddenly isn't. It isn't known yet
    /// whether that is a dropout or a strum.</summary>
    public bool IsUncertain { get; private set; }

    /// <summary>Whether the music may be late, while an instrument is louder.</summary>
    public bool MayBeLate => _phaseMatch < LatePhaseMatch && _hopsSinceAligned < MaxLateHops;

    /// <summary>Whether the music is heard as expected.</summary>
    public bool IsSteady => _uncertainHops == 0;

    /// <summary>Whether the music isn't heard as expected, although that was certain some seconds ago. If it has
    /// dropped out since, only its delay has changed.</summary>
    public bool IsLost => !IsSteady && _hopsSinceKnown < MaxKnownHops;

    /// <summary>Compares the next hop.</summary>
    /// <param name="heard">The microphone's samples.</param>
    /// <param name="expected">The music as it should be heard.</param>
    /// <returns>The samples by which the music is late since a dropout, or null.</returns>
    public int? Process(ReadOnlySpan<float> heard, ReadOnlySpan<float> expected)
    {
        Append(_heard.AsSpan(^WindowSamples..), heard);
        Append(_expected, expected);
        var match = Correlate(0);
        CountHops(match);
        // Every other hop is enough.
        if (_uncertainHops % 2 == 0)
            return null;
        var previousDelay = _uncertainHops == 1 ? null : _unconfirmedDelay;
        _unconfirmedDelay = null;
        if ((FindDelay(match) ?? FindDelayDuringStrum()) is not { } delay)
            return null;
        if (previousDelay is null || Math.Abs(delay - previousDelay.Value) > MaxEstimateDifference)
        {
            _unconfirmedDelay = delay;
            return null;
        }

        _expected.AsSpan(..^delay).CopyTo(_expected.AsSpan(delay));
        return delay;
    }

    /// <summary>Returns the delay that explains nearly all that is heard, or null.</summary>
    /// <param name="match">The correlation without a delay.</param>
    private int? FindDelay(double match)
    {
        var delay = FindBestDelay();
        var delayedMatch = Correlate(delay);
        return 1 - delayedMatch * delayedMatch > UnexplainedPart * (1 - match * match) ? null : delay;
    }

    /// <summary>Returns the delay at which the phases match, or null. Without an instrument, a slow clock would seem to
    /// be a dropout.</summary>
    private int? FindDelayDuringStrum()
    {
        var heard = _heard.AsSpan(^WindowSamples..);
        if (Level.Power(heard) < MinStrumRatio * Level.Power(GetExpected(0)))
            return null;
        _phaseMatch = _phases.Match(heard, GetExpected(0));
        if (_phaseMatch > AlignedPhaseMatch)
        {
            _hopsSinceAligned = 0;
            return null;
        }

        var delay = _phases.FindDelay(heard, _expected, LongDelayPenalty);
        var delayedMatch = _phases.Match(heard, GetExpected(delay));
        return delayedMatch < Math.Max(MinPhaseMatch, _phaseMatch + MinPhaseGain) ? null : delay;
    }

    /// <summary>Returns the music that was expected some samples ago.</summary>
    private ReadOnlySpan<float> GetExpected(int delay) =>
        _expected.AsSpan(HistorySamples - WindowSamples - delay, WindowSamples);

    private void CountHops(double match)
    {
        _uncertainHops = match > SteadyMatch ? 0 : _uncertainHops + 1;
        if (_uncertainHops == 0)
            _steadyHops++;
        else if (_uncertainHops > MaxUncertainHops)
            _steadyHops = 0;
        _hopsSinceKnown = IsSteady && _steadyHops >= MinSteadyHops ? 0 : _hopsSinceKnown + 1;
        _hopsSinceAligned = IsSteady ? 0 : _hopsSinceAligned + 1;
        if (IsSteady)
            _phaseMatch = 1;
        IsUncertain = _uncertainHops > 0 && _steadyHops >= MinSteadyHops && match < LostMatch;
    }

    private static void Append(Span<float> buffer, ReadOnlySpan<float> samples)
    {
        buffer[samples.Length..].CopyTo(buffer);
        samples.CopyTo(buffer[^samples.Length..]);
    }

    /// <summary>Returns the correlation of what is heard with the music that was expected some samples ago, from -1 to
    /// 1.</summary>
    private double Correlate(int delay)
    {
        var heard = _heard.AsSpan(^WindowSamples..);
        var expected = GetExpected(delay);
        var power = (double)VectorMath.Dot(heard, heard) * VectorMath.Dot(expected, expected);
        return VectorMath.Dot(heard, expected) / Math.Sqrt(power + PeakList.SilentPower);
    }

    [MethodImpl(VectorMath.AtFullSpeed)]
    private int FindBestDelay()
    {
        _transform.Forward(_heard, _heardBins);
        _transform.Forward(_expected, _expectedBins);
        for (var bin = 0; bin < _heardBins.Length; bin++)
            _heardBins[bin] *= _expectedBins[bin].Conjugate;
        _transform.Inverse(_heardBins, _correlation);

        var heard = _heard.AsSpan(^WindowSamples..);
        var expected = _expected.AsSpan(^WindowSamples..);
        // Quiet parts of the music match by chance, so they need some more power.
        var power = VectorMath.Dot(expected, expected) + 0.1 * VectorMath.Dot(heard, heard) + PeakList.SilentPower;
        var bestDelay = 0;
        var bestMatch = 0.0;
        for (var delay = 1; delay < HistorySamples - WindowSamples; delay++)
        {
            double first = _expected[HistorySamples - WindowSamples - delay], last = _expected[^delay];
            power += first * first - last * last;
            var correlation = Math.Max(0, _correlation[delay]);
            var penalty = LongDelayPenalty * delay / (HistorySamples - WindowSamples);
            var match = correlation * correlation / power * (1 - penalty);
            if (match > bestMatch)
                (bestMatch, bestDelay) = (match, delay);
        }

        return bestDelay;
    }
}
