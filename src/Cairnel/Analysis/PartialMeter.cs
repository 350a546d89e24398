using System.Numerics;

namespace Cairnel.Analysis;

/// <summary>Measures the pitch of a string to a fraction of a cent, from the phases of its partials relative to the
/// expected frequencies. The window grows with the time since the string was struck.</summary>
internal sealed class PartialMeter
{
    /// <summary>The minimum length of the window, in seconds.</summary>
    private const double MinWindowSeconds = 0.046;

    /// <summary>How much louder than its average the noise at the fundamental may be for a moment, in power.</summary>
    private const double MaxNoiseRatio = 4;

    private readonly PartialPhasors _phasors;
    private readonly NoiseFloor _noiseFloor;
    private readonly float[][] _windows = new float[PartialPhasors.MaxPeriods / 2 + 1][];

    public PartialMeter(float rate, NoiseFloor noiseFloor)
    {
        _phasors = new PartialPhasors(rate);
        _noiseFloor = noiseFloor;
        for (var i = 1; i < _windows.Length; i++)
            _windows[i] = Window.Hann(i);
    }

    /// <param name="history">The latest samples.</param>
    /// <param name="expected">The approximate pitch, at most a third of a semitone off.</param>
    public StringReading Measure(SignalHistory history, in StringReading expected)
    {
        _phasors.Update(history, expected);
        var age = CountPeriodsSinceOnset(expected);
        var shortest = Math.Min(age, (int)(MinWindowSeconds / _phasors.StepSeconds));
        // Halves the window until the pitch is steady in it.
        for (var length = age; ; length = Math.Max(shortest, length / 2))
        {
            var reading = MeasurePeriods(expected, length) with { SecondsSinceOnset = age * _phasors.StepSeconds };
            if (length <= shortest || reading.Drift < 12)
                return reading;
        }
    }

    /// <summary>Returns the number of periods since the string was struck.</summary>
    private int CountPeriodsSinceOnset(in StringReading expected)
    {
        var noise = 0.0;
        for (var n = 1; n <= _phasors.PartialCount; n++)
            noise += _noiseFloor.Density(expected.PartialFrequency(n)) * expected.Frequency;
        var risePeriods = (int)Math.Ceiling(0.006 / _phasors.StepSeconds);
        var minPeriods = Math.Max(8, (int)(0.035 / _phasors.StepSeconds));
        for (var i = _phasors.PeriodCount - 1; i >= risePeriods; i--)
        {
            if (_phasors.Power(i) > 3 * _phasors.Power(i - risePeriods) + 4 * noise)
                return Math.Clamp(_phasors.PeriodCount - i, minPeriods, _phasors.PeriodCount);
        }
        return _phasors.PeriodCount;
    }

    /// <summary>Measures the last periods in three windows: the first half, the middle and the last half. The phase
    /// differences between them give the frequency, and their change tells whether the pitch is steady.</summary>
    private StringReading MeasurePeriods(in StringReading expected, int periods)
    {
        var window = _windows[periods / 2];
        int middleToLast = window.Length / 2, firstToMiddle = window.Length - middleToLast;
        int last = _phasors.PeriodCount - window.Length, middle = last - middleToLast, first = middle - firstToMiddle;
        var total = _phasors.Power(last, window);
        var seconds = window.Length * _phasors.StepSeconds;

        Span<double> cents = stackalloc double[_phasors.PartialCount];
        Span<double> errors = stackalloc double[_phasors.PartialCount];
        Span<double> drifts = stackalloc double[_phasors.PartialCount];
        Span<double> weights = stackalloc double[_phasors.PartialCount];
        double power = 0, fundamentalPower = 0, firstPower = 0, multiplesOfTwo = 0, multiplesOfThree = 0;
        for (var n = 1; n <= cents.Length; n++)
        {
            var firstPhasor = _phasors.AveragePhasor(n, first, window);
            var middlePhasor = _phasors.AveragePhasor(n, middle, window);
            var lastPhasor = _phasors.AveragePhasor(n, last, window);
            var partialPower = PartialPhasors.SquaredLength(lastPhasor);
            power += partialPower;
            multiplesOfTwo += n % 2 == 0 ? partialPower : 0;
            multiplesOfThree += n % 3 == 0 ? partialPower : 0;
            firstPower += PartialPhasors.SquaredLength(firstPhasor);
            if (n == 1)
                fundamentalPower = Math.Max(0, partialPower - MaxNoiseRatio * NoisePower(expected.Frequency, seconds));

            // Converts a phase difference of one radian per period to cents.
            var centsPerRadian =
                1200 / Math.Log(2) / (2 * Math.PI * _phasors.StepSeconds * expected.PartialFrequency(n));
            var phaseToMiddle = (middlePhasor * Complex.Conjugate(firstPhasor)).Phase;
            var phaseToLast = (lastPhasor * Complex.Conjugate(middlePhasor)).Phase;
            cents[n - 1] = (phaseToMiddle + phaseToLast) / window.Length * centsPerRadian;

            var phaseError = PhaseError(expected.PartialFrequency(n), partialPower, total, seconds);
            errors[n - 1] = BodyError(n) + phaseError / window.Length * centsPerRadian;
            drifts[n - 1] = (phaseToLast / middleToLast - phaseToMiddle / firstToMiddle) * centsPerRadian;
            weights[n - 1] = 1 / (errors[n - 1] * errors[n - 1]);
            // The partials of real strings differ by some cents, so louder ones count more.
            errors[n - 1] /= Math.Sqrt(Math.Sqrt((partialPower + 1e-20) / (total + 1e-20)));
        }
        var fit = new StringFit(cents, errors);
        fit.Solve(expected.Stiffness);
        return new StringReading
        {
            Frequency = expected.Frequency * Math.Pow(2, fit.PitchCents / 1200),
            Stiffness = Math.Clamp(fit.Stiffness, 0, 3e-4),
            Drift = Math.Abs(Median(drifts, weights)),
            Multiple = multiplesOfTwo > 0.995 * power ? 2 : multiplesOfThree > 0.995 * power ? 3 : 1,
            FundamentalShare = fundamentalPower / power,
            PowerRatio = power / firstPower,
            WindowSeconds = periods * _phasors.StepSeconds,
            Power = power,
            TotalPower = total,
        };
    }

    /// <summary>Returns the weighted median of the drifts. A voice moves all partials, while the thump of the body only
    /// disturbs one or two.</summary>
    private static double Median(Span<double> values, Span<double> weights)
    {
        var remaining = 0.0;
        foreach (var weight in weights)
            remaining += weight / 2;
        values.Sort(weights);
        for (var i = 0; i < values.Length - 1; i++)
        {
            remaining -= weights[i];
            if (remaining <= 0)
                return values[i];
        }

        return values[^1];
    }

    /// <summary>Returns the phase error from noise and from the leakage of louder partials, in radians. It decreases
    /// with the window's length.</summary>
    private double PhaseError(double frequency, double power, double total, double seconds)
    {
        var noise = NoisePower(frequency, seconds);
        var leak = 4e-8 * total / (seconds * seconds);
        return Math.Sqrt((noise + leak) / (power + 1e-20));
    }

    /// <summary>Returns the power of the background noise that counts as part of a partial.</summary>
    private double NoisePower(double frequency, double seconds) =>
        _noiseFloor.Density(frequency) * Window.HannWidth / seconds;

    /// <summary>Returns the deviation that the resonances of the body may cause in a partial, in cents.</summary>
    private static double BodyError(int n) => 0.1 + 0.2 * n;
}
