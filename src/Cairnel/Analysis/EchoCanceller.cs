using System.Numerics;
using System.Runtime.CompilerServices;

namespace Cairnel.Analysis;

/// <summary>Takes away what the application itself plays, if the microphone hears it out of a loudspeaker. What is
/// played is known, and what the loudspeaker and the room make of it is learned: a filter, cut into pieces of a few
/// hops.</summary>
internal sealed class EchoCanceller
{
    /// <summary>Seconds from what is heard first of the loudspeaker to the last echo that counts. With more of them,
    /// the strings of somebody who plays the same chord are taken for echoes.</summary>
    private const double Max = 0.2;

    /// <summary>In hertz. What lies higher tells nothing about notes.</summary>
    private const double Highest = 4000;

    /// <summary>How much of the filter is still true a hop later, and how far from the truth it may be at first,
    /// squared.</summary>
    private const float Lasting = 0.9998f, Unknown = 0.0007f;

    /// <summary>How much a hop tells of what is usually left, and the part of what is left right now that counts as
    /// well: a stroke that has just begun isn't usual yet.</summary>
    private const float Usual = 0.03f, Sudden = 0.05f;

    /// <summary>How well what is expected has to fit what is heard, on average over some seconds, to be taken away at
    /// all, and wholly. An instrument that plays the same notes as the song seems to be a little of it, also where
    /// headphones let nothing out.</summary>
    private const double Doubtful = 0.6, Certain = 0.85, Seconds = 3;

    /// <summary>As if so much had been expected wrongly before anything was heard. A filter that knows nothing yet fits
    /// itself to the first strum, and would take it away.</summary>
    private const double Unproven = 0.05;

    /// <summary>What is expected counts up to this part of what is heard. A wrong filter may expect any
    /// loudness.</summary>
    private const double Loudest = 4;

    /// <summary>The part of what is heard that is no chance. A song repeats itself, so one that comes too late to be
    /// known seems to be known a little.</summary>
    private const double Plain = 0.2;

    /// <summary>Against the loudest of the last seconds. What is softer than that, as between the clicks before a song,
    /// tells nothing of how well it is known.</summary>
    private const float Silent = 0.03f;

    private readonly EchoReference _source;
    private readonly EchoDelayTracker _place;
    private readonly RealFft _transform;
    private readonly float[] _played, _heard, _samples;
    private readonly Piece[] _pieces;

    /// <summary>The spectra of what was played until each of the last hops, and the place of the newest.</summary>
    private readonly ComplexVector4[][] _spectra;

    private readonly ComplexVector4[] _bins, _song;
    private readonly Vector4[] _foreign, _doubt;
    private readonly double _pace;
    private readonly int _hop, _hopsOfPiece;
    private AutomaticGain _gain = new();
    private int _newest, _hopsToHear;
    private double _common, _expected = Unproven;
    private float _part, _loudest;

    /// <summary>Begins with what others have learned, who may still listen.</summary>
    public EchoCanceller(EchoReference source, int hop, float rate)
    {
        (_source, _hop) = (source, hop);
        var known = source.Learned is { IsKnown: true } learned && learned._hop == hop ? learned : null;
        var length = 32;
        while (length < 2 * hop)
            length *= 4;
        _pace = hop / rate / Seconds;
        _transform = new(length);
        _played = new float[length];
        _heard = new float[length];
        _samples = new float[length];
        _bins = new ComplexVector4[(int)Math.Ceiling(Highest / rate * length / 4)];
        _song = new ComplexVector4[_bins.Length];
        _foreign = new Vector4[_bins.Length];
        _doubt = new Vector4[_bins.Length];
        _hopsOfPiece = length / hop - 1;
        _place = new(source, rate, _hopsOfPiece * hop, known?._place);
        var pieces = (int)Math.Ceiling(Max * rate / hop / _hopsOfPiece);
        _pieces = [.. Enumerable.Range(0, pieces).Select(i => new Piece(_bins.Length, known?._pieces[i]))];
        if (known is not null)
            (_gain, _loudest, _common, _expected) = (known._gain, known._loudest, known._common, known._expected);
        _spectra = [.. Enumerable.Range(0, pieces * _hopsOfPiece).Select(_ => new ComplexVector4[_bins.Length])];
    }

    /// <summary>Whether a song surely leaks, and most of it is taken away.</summary>
    public bool IsTaken => _hopsToHear > 0 && IsKnown;

    private bool IsKnown => _part > 0.5f && _common > Plain;

    /// <param name="heard">The next hop.</param>
    public void TakeFrom(Span<float> heard)
    {
        // A microphone that is switched off tells nothing of the loudspeaker. Otherwise it would seem certain that none
        // is ever heard.
        if (!Follow(heard) || heard.IndexOfAnyExcept(0) < 0)
            return;
        var part = (float)heard.Length / _samples.Length;
        Expect(part);
        _samples.AsSpan(..^heard.Length).Clear();
        FindRest(heard);
        var expected = _samples.AsSpan(^heard.Length..);
        _part = PartToTake(heard, expected);
        VectorMath.Add(heard, expected, -_part * _gain.Factor);
        Learn(part);
        Shorten(_pieces[_newest % _pieces.Length].Filter, _hopsOfPiece * heard.Length);
        if (IsTaken)
            _source.Learned = this;
    }

    /// <summary>Puts what is heard beyond the song into the bins, as loud as if the microphone had never changed.
    /// </summary>
    [MethodImpl(VectorMath.AtFullSpeed)]
    private void FindRest(ReadOnlySpan<float> heard)
    {
        _transform.Spread(_samples, _song);
        heard.CopyTo(_heard.AsSpan(^heard.Length..));
        _transform.Spread(_heard, _bins);
        TakeSong(1 / _gain.Factor);
        var louder = _gain.Follow(_bins, _song, _doubt, _foreign);
        for (var bin = 0; bin < _bins.Length; bin++)
            _bins[bin] += _song[bin];
        TakeSong(1 / louder);

        void TakeSong(float scale)
        {
            var factor = new Vector4(scale);
            for (var bin = 0; bin < _bins.Length; bin++)
                _bins[bin] = factor * _bins[bin] - _song[bin];
        }
    }

    /// <summary>Loud moments count no more than quiet ones, in which somebody who plays pauses.</summary>
    private float PartToTake(ReadOnlySpan<float> heard, ReadOnlySpan<float> expected)
    {
        var factor = _gain.Factor;
        var power = Level.Power(heard);
        _loudest = Math.Max(power, _loudest - (float)_pace * _loudest);
        power += Silent * _loudest + PeakList.Silence;
        _common += _pace * (factor * VectorMath.Product(heard, expected) / heard.Length / power - _common);
        _expected += _pace * (Math.Min(Loudest, factor * factor * Level.Power(expected) / power) - _expected);
        var fit = _common / (_expected + 0.001);
        return (float)Math.Clamp((fit - Doubtful) / (Certain - Doubtful), 0, 1);
    }

    /// <returns>Whether something that was played may still be heard.</returns>
    private bool Follow(ReadOnlySpan<float> heard)
    {
        var hop = heard.Length;
        _played.AsSpan(hop).CopyTo(_played);
        var latest = _played.AsSpan(^hop..);
        var moved = _place.Read(latest, heard);
        _hopsToHear = moved is not null || Level.Power(latest) > 0
            ? _spectra.Length + _played.Length / hop
            : _hopsToHear - 1;
        if (_hopsToHear <= 0)
            return false;
        _newest = (_newest + _spectra.Length - 1) % _spectra.Length;
        _transform.Spread(_played, Played(0));
        if (moved is { } pieces)
            ReadEarlier(pieces, hop);
        return true;
    }

    /// <summary>What is already known of the loudspeaker stays true, so many pieces sooner.</summary>
    private void ReadEarlier(int pieces, int hop)
    {
        var known = _pieces.ToArray();
        for (var i = 0; i < known.Length; i++)
            _pieces[i] = (uint)(i + pieces) < known.Length ? known[i + pieces] : new(_bins.Length);
        if (Math.Abs(pieces) >= known.Length)
            (_common, _expected) = (0, Unproven);
        for (var hops = _spectra.Length - 1; hops >= 0; hops--)
        {
            _place.ReadAgain(_played, hops * hop + _played.Length);
            _transform.Spread(_played, _spectra[(_newest + hops) % _spectra.Length]);
        }
    }

    /// <summary>Puts the latest hop as it should be heard at the end of the samples.</summary>
    /// <param name="part">The part of the samples that a hop is.</param>
    [MethodImpl(VectorMath.AtFullSpeed)]
    private void Expect(float part)
    {
        Array.Clear(_bins);
        Array.Clear(_doubt);
        for (var i = 0; i < _pieces.Length; i++)
        {
            var (piece, played) = (_pieces[i], Played(i));
            for (var bin = 0; bin < _bins.Length; bin++)
            {
                _bins[bin] += piece.Filter[bin] * played[bin];
                _doubt[bin] += part * piece.Doubt[bin] * played[bin].Power;
            }
        }

        _transform.Back(_bins, _samples);
    }

    /// <summary>What is left is due to a wrong filter, or to somebody who plays. The more doubtful the filter is
    /// against what is usually left, the more it learns.</summary>
    /// <param name="part">The part of the samples that a hop is.</param>
    [MethodImpl(VectorMath.AtFullSpeed)]
    private void Learn(float part)
    {
        for (var bin = 0; bin < _bins.Length; bin++)
        {
            var power = _bins[bin].Power;
            _foreign[bin] += Usual * (power - _foreign[bin]);
            var pace = Vector4.One
                / (_doubt[bin] + _foreign[bin] + Sudden * power + new Vector4(PeakList.Silence));
            _bins[bin] = pace * _bins[bin];
            _doubt[bin] = part * pace;
        }

        for (var i = 0; i < _pieces.Length; i++)
        {
            var (filter, doubt, played) = (_pieces[i].Filter, _pieces[i].Doubt, Played(i));
            for (var bin = 0; bin < _bins.Length; bin++)
            {
                filter[bin] += doubt[bin] * played[bin].Conjugate * _bins[bin];
                var known = doubt[bin] * (Vector4.One - doubt[bin] * played[bin].Power * _doubt[bin]);
                doubt[bin] = Lasting * known + (1 - Lasting) * filter[bin].Power;
            }
        }
    }

    /// <summary>A piece of the filter has no more samples than lie between it and the next one. What it learns beyond
    /// them is wrong. One piece a hop is soon enough.</summary>
    private void Shorten(ComplexVector4[] filter, int samples)
    {
        _transform.Back(filter, _samples);
        _samples.AsSpan(samples).Clear();
        _transform.Spread(_samples, filter);
    }

    /// <summary>What a piece of the filter applies to.</summary>
    private ComplexVector4[] Played(int piece) => _spectra[(_newest + piece * _hopsOfPiece) % _spectra.Length];

    /// <summary>A piece of the filter, with the square of its likely error.</summary>
    private sealed class Piece(int bins, Piece? known = null)
    {
        public ComplexVector4[] Filter { get; } = known is null ? new ComplexVector4[bins] : [.. known.Filter];

        public Vector4[] Doubt { get; } = known is null
            ? [.. Enumerable.Repeat(new Vector4(Unknown), bins)]
            : [.. known.Doubt];
    }
}
