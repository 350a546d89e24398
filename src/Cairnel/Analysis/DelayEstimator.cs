using System.Numerics;
using System.Runtime.CompilerServices;

namespace Cairnel.Analysis;

/// <summary>Finds what the application plays in what the microphone hears. Only the phases of both are compared: what a
/// loudspeaker, a room and somebody who plays along change is above all how loud each frequency is.</summary>
internal sealed class DelayEstimator
{
    /// <summary>One of so many samples is enough.</summary>
    private const int Step = 4;

    /// <summary>Samples in sight, of what is heard and of what was played.</summary>
    private const int Sight = 1 << 16, PlayedSight = 2 * Sight;

    private const int MaxHop = 2048;

    /// <summary>In hertz, what small loudspeakers play and cheap microphones hear.</summary>
    private const double Lowest = 200, Highest = 3500;

    /// <summary>How far the best place has to stand out from all that are so many seconds away from it.</summary>
    private const float Plain = 2;
    private const double Away = 0.02;

    private readonly EchoReference _source;
    private readonly RealFft _transform = new(PlayedSight / Step);
    private readonly float[] _heard = new float[(Sight + MaxHop) / Step], _samples = new float[PlayedSight / Step];
    private readonly float[] _window = Window.Hann(Sight / Step);
    private readonly ComplexVector4[] _heardBins, _playedBins;
    private readonly int _lowest, _away;
    private float _sum;
    private int _filled;

    public DelayEstimator(EchoReference source, double rate)
    {
        _source = source;
        _lowest = (int)(Lowest / rate * PlayedSight / 4);
        _away = (int)(Away * rate / Step);
        _heardBins = new ComplexVector4[(int)(Highest / rate * PlayedSight / 4)];
        _playedBins = new ComplexVector4[_heardBins.Length];
    }

    /// <summary>Samples that were heard.</summary>
    public long Heard { get; private set; }

    /// <returns>Whether there is enough new to look for.</returns>
    public bool Hear(ReadOnlySpan<float> samples)
    {
        foreach (var sample in samples)
        {
            _sum += sample / Step;
            if (++Heard % Step > 0)
                continue;
            _heard[_filled++] = _sum;
            _sum = 0;
        }

        return _filled >= Sight / Step;
    }

    /// <param name="pace">How far one goes on in what was played while one sample is heard.</param>
    /// <param name="near">Where the microphone should be, give or take the range. A place there needn't stand out from
    /// others: a song repeats itself, and so do the clicks before it.</param>
    /// <returns>Where the microphone is now, if that is plain.</returns>
    [MethodImpl(VectorMath.AtFullSpeed)]
    public double? Find(double pace, double near, double range)
    {
        var end = _source.End;
        ReadPlayed(end - PlayedSight * pace, pace);
        _transform.Spread(_samples, _playedBins);
        ReadHeard();
        _transform.Spread(_samples, _heardBins);
        _heardBins.AsSpan(.._lowest).Clear();
        for (var i = _lowest; i < _heardBins.Length; i++)
        {
            var both = _heardBins[i] * _playedBins[i].Conjugate;
            _heardBins[i] = Vector4.One / Vector4.SquareRoot(both.Power + new Vector4(1e-30f)) * both;
        }

        _transform.Back(_heardBins, _samples);
        var fits = _samples.AsSpan(..(Sight / Step));
        var (soonest, latest) = (Late(near + range), Late(near - range));
        var late = soonest + BestOf(fits[soonest..latest]) ?? BestOf(fits);
        return end - late * Step * pace;

        int Late(double place) =>
            double.IsNaN(place) ? 0 : (int)Math.Clamp((end - place) / pace / Step, 0, Sight / Step);
    }

    private void ReadPlayed(double place, double pace)
    {
        // Whoever plays waits meanwhile, so not all at once.
        Span<float> samples = stackalloc float[256 * Step];
        for (var i = 0; i < _samples.Length; place += samples.Length * pace)
        {
            _source.Read(samples, place, pace);
            for (var at = 0; at < samples.Length; at += Step)
                _samples[i++] = VectorMath.Sum(samples.Slice(at, Step)) / Step;
        }
    }

    /// <summary>Half of it stays in sight for the next time.</summary>
    private void ReadHeard()
    {
        const int length = Sight / Step;
        _samples.AsSpan().Clear();
        VectorMath.Multiply(_heard.AsSpan(_filled - length, length), _window, _samples.AsSpan(^length..));
        _heard.AsSpan(_filled - length / 2, length / 2).CopyTo(_heard);
        _filled = length / 2;
    }

    /// <returns>How late the two fit best, between two samples.</returns>
    private double? BestOf(Span<float> fits)
    {
        var best = 0;
        for (var i = 0; i < fits.Length; i++)
        {
            fits[i] = Math.Abs(fits[i]);
            if (fits[i] > fits[best])
                best = i;
        }

        // What lies outside may fit better still.
        if (best == 0 || best == fits.Length - 1)
            return null;
        var others = Math.Max(VectorMath.Highest(fits[..Math.Max(0, best - _away)]),
            VectorMath.Highest(fits[Math.Min(fits.Length, best + _away)..]));
        if (fits[best] <= Plain * others)
            return null;
        float before = fits[best - 1], after = fits[best + 1];
        return best + (after - before) / (4 * fits[best] - 2 * (before + after));
    }
}
