using System.Numerics;
using System.Runtime.CompilerServices;

namespace Cairnel.Analysis;

/// <summary>The phasors of a string's partials: complex numbers with the amplitude and the phase of a partial at each
/// moment. Each partial is demodulated by its expected frequency, so that its phasor hardly rotates, and summed over
/// one period, which cancels all other partials.</summary>
internal sealed class PartialPhasors
{
    /// <summary>The number of samples that are analysed.</summary>
    public const int Samples = 8192;

    public const int MaxPartials = 8;
    public const int MaxPeriods = Samples / MinSegmentSamples;

    /// <summary>The minimum length of a segment. A period consists of one or more segments of equal length.</summary>
    private const int MinSegmentSamples = 48;

    private const double HighestFrequency = 3000;

    private readonly float _rate;
    private readonly float[] _cosine = new float[4 * MinSegmentSamples];
    private readonly float[] _sine = new float[4 * MinSegmentSamples];
    private readonly Complex[][] _phasors = new Complex[MaxPartials][];

    /// <summary>The power of the whole signal in each segment.</summary>
    private readonly float[] _power = new float[MaxPeriods];

    private int _segmentSamples;
    private int _segmentCount;
    private int _segmentsPerPeriod;

    public PartialPhasors(float rate)
    {
        _rate = rate;
        for (var i = 0; i < MaxPartials; i++)
            _phasors[i] = new Complex[MaxPeriods];
    }

    /// <summary>The number of partials below the highest frequency.</summary>
    public int PartialCount { get; private set; }

    /// <summary>The number of overlapping periods, each of which begins one segment after the previous one.</summary>
    public int PeriodCount => _segmentCount - _segmentsPerPeriod + 1;

    /// <summary>The seconds between the starts of two periods.</summary>
    public double StepSeconds => _segmentSamples / _rate;

    public void Update(SignalHistory history, in StringReading expected)
    {
        var period = _rate / expected.Frequency;
        _segmentsPerPeriod = Math.Max(1, (int)(period / MinSegmentSamples));
        _segmentSamples = (int)Math.Round(period / _segmentsPerPeriod);
        _segmentCount = Math.Min(Samples / _segmentSamples, MaxPeriods);
        PartialCount = Math.Clamp((int)(HighestFrequency / expected.Frequency), 1, MaxPartials);
        var samples = history.Latest(_segmentCount * _segmentSamples);
        for (var i = 0; i < _segmentCount; i++)
            _power[i] = Level.Power(samples.Slice(i * _segmentSamples, _segmentSamples));
        for (var n = 1; n <= PartialCount; n++)
            Demodulate(samples, expected.PartialFrequency(n), _phasors[n - 1]);
    }

    /// <summary>Returns the average phasor of a partial under a window. Its squared length is the power.</summary>
    public Complex AveragePhasor(int n, int start, ReadOnlySpan<float> window)
    {
        var sum = Complex.Zero;
        var weight = 0f;
        for (var i = 0; i < window.Length; i++)
        {
            sum += window[i] * _phasors[n - 1][start + i];
            weight += window[i];
        }
        return sum / weight;
    }

    /// <summary>Returns the power of the whole signal under a window.</summary>
    public double Power(int start, ReadOnlySpan<float> window)
    {
        double sum = 0, weight = 0;
        for (var i = 0; i < window.Length; i++)
        {
            sum += window[i] * _power[start + _segmentsPerPeriod / 2 + i];
            weight += window[i];
        }
        return sum / weight;
    }

    /// <summary>Returns the power of all partials in one period.</summary>
    public double Power(int period)
    {
        double power = 0;
        for (var n = 0; n < PartialCount; n++)
            power += SquaredLength(_phasors[n][period]);
        return power;
    }

    public static double SquaredLength(Complex value) => value.Real * value.Real + value.Imaginary * value.Imaginary;

    [MethodImpl(VectorMath.AtFullSpeed)]
    private void Demodulate(ReadOnlySpan<float> samples, double frequency, Complex[] phasors)
    {
        var step = Complex.FromPolarCoordinates(1, -2 * Math.PI * frequency / _rate);
        var wave = Complex.One;
        for (var i = 0; i < _segmentSamples; i++, wave *= step)
        {
            _cosine[i] = (float)wave.Real;
            _sine[i] = (float)wave.Imaginary;
        }
        // With the root of 2, the squared length of a phasor is the power of its partial.
        var start = new Complex(Math.Sqrt(2) / (_segmentSamples * _segmentsPerPeriod), 0);
        for (var i = 0; i < _segmentCount; i++, start *= wave)
        {
            var segment = samples.Slice(i * _segmentSamples, _segmentSamples);
            phasors[i] = start * new Complex(VectorMath.Dot(segment, _cosine), VectorMath.Dot(segment, _sine));
        }

        for (var i = 0; i < PeriodCount; i++)
        {
            var sum = phasors[i];
            for (var later = 1; later < _segmentsPerPeriod; later++)
                sum += phasors[i + later];
            phasors[i] = sum;
        }
    }
}
