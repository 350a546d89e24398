using System.Numerics;
using System.Runtime.CompilerServices;

namespace Cairnel.Analysis;

/// <summary>The phasors of a string's partials. Each is demodulated by its expected frequency, so that it hardly
/// rotates, and summed over one period, which cancels all other partials.</summary>
internal sealed class PartialPhasors
{
    /// <summary>The number of samples that are analysed.</summary>
    public const int Samples = 8192;

    public const int MaxPartials = 8;
    public const int MaxPeriods = Samples / MinPiece;

    private const int MinPiece = 48;
    private const double HighestFrequency = 3000;

    private readonly float _rate;
    private readonly float[] _cosine = new float[4 * MinPiece];
    private readonly float[] _sine = new float[4 * MinPiece];
    private readonly Complex[][] _phasors = new Complex[MaxPartials][];
    private readonly float[] _power = new float[MaxPeriods];
    private int _piece;
    private int _pieces;
    private int _perPeriod;

    public PartialPhasors(float rate)
    {
        _rate = rate;
        for (var i = 0; i < MaxPartials; i++)
            _phasors[i] = new Complex[MaxPeriods];
    }

    /// <summary>The number of partials below the highest frequency.</summary>
    public int Partials { get; private set; }

    /// <summary>The number of overlapping periods, each of which begins one segment after the previous one.</summary>
    public int Periods => _pieces - _perPeriod + 1;

    /// <summary>The seconds between the starts of two periods.</summary>
    public double StepSeconds => _piece / _rate;

    public void Analyse(SignalHistory history, in Reading expected)
    {
        var period = _rate / expected.Frequency;
        _perPeriod = Math.Max(1, (int)(period / MinPiece));
        _piece = (int)Math.Round(period / _perPeriod);
        _pieces = Math.Min(Samples / _piece, MaxPeriods);
        Partials = Math.Clamp((int)(HighestFrequency / expected.Frequency), 1, MaxPartials);
        var samples = history.Latest(_pieces * _piece);
        for (var i = 0; i < _pieces; i++)
            _power[i] = Level.Power(samples.Slice(i * _piece, _piece));
        for (var n = 1; n <= Partials; n++)
            Demodulate(samples, expected.Partial(n), _phasors[n - 1]);
    }

    /// <summary>The average phasor of a partial under a window. Its squared length is the power.</summary>
    public Complex Partial(int n, int start, ReadOnlySpan<float> window)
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

    /// <summary>The power of the whole signal under a window.</summary>
    public double Power(int start, ReadOnlySpan<float> window)
    {
        double sum = 0, weight = 0;
        for (var i = 0; i < window.Length; i++)
        {
            sum += window[i] * _power[start + _perPeriod / 2 + i];
            weight += window[i];
        }
        return sum / weight;
    }

    /// <summary>The power of all partials in one period.</summary>
    public double Power(int period)
    {
        double power = 0;
        for (var n = 0; n < Partials; n++)
            power += SquaredLength(_phasors[n][period]);
        return power;
    }

    public static double SquaredLength(Complex value) => value.Real * value.Real + value.Imaginary * value.Imaginary;

    [MethodImpl(VectorMath.AtFullSpeed)]
    private void Demodulate(ReadOnlySpan<float> samples, double frequency, Complex[] turns)
    {
        var step = Complex.FromPolarCoordinates(1, -2 * Math.PI * frequency / _rate);
        var wave = Complex.One;
        for (var i = 0; i < _piece; i++, wave *= step)
        {
            _cosine[i] = (float)wave.Real;
            _sine[i] = (float)wave.Imaginary;
        }
        var start = new Complex(Math.Sqrt(2) / (_piece * _perPeriod), 0);
        for (var i = 0; i < _pieces; i++, start *= wave)
        {
            var piece = samples.Slice(i * _piece, _piece);
            turns[i] = start * new Complex(VectorMath.Dot(piece, _cosine), VectorMath.Dot(piece, _sine));
        }

        for (var i = 0; i < Periods; i++)
        {
            var sum = turns[i];
            for (var later = 1; later < _perPeriod; later++)
                sum += turns[i + later];
            turns[i] = sum;
        }
    }
}
