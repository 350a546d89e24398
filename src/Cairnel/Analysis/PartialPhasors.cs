using System.Numerics;
using System.Runtime.CompilerServices;

namespace Cairnel.Analysis;

/// <summary>The partials of a string, each turned back by the frequency expected of it, so that it stands still or
/// nearly so. The sound is cut into pieces, a whole number of them to a period: in a sum over one period every partial
/// but the one that stands still cancels out.</summary>
internal sealed class PartialPhasors
{
    /// <summary>The samples looked at.</summary>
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

    /// <summary>How many partials are heard.</summary>
    public int Partials { get; private set; }

    /// <summary>How many periods there are to sum over. They overlap: each begins one step after the last.</summary>
    public int Periods => _pieces - _perPeriod + 1;

    /// <summary>Seconds from one period to the next.</summary>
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

    /// <summary>A partial as it stands on average under a window; the square of its length is its power.</summary>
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

    /// <summary>The power of all that sounds under a window.</summary>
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

    /// <summary>The power of all partials together in one period.</summary>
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
