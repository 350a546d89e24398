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
    private const double FilterSeconds = 0.2;

    /// <summary>In hertz. What lies higher tells nothing about notes.</summary>
    private const double MaxHertz = 4000;

    /// <summary>How much of the filter is still true a hop later, and how far from the truth it may be at first,
    /// squared.</summary>
    private const float FilterRetention = 0.9998f;
    private const float InitialVariance = 0.0007f;

    /// <summary>How much a hop tells of what is usually left, and the part of what is left right now that counts as
    /// well: a stroke that has just begun isn't usual yet.</summary>
    private const float ResidualSmoothing = 0.03f;
    private const float SuddenResidualPart = 0.05f;

    /// <summary>How well what is expected has to fit what is heard, on average over some seconds, to be taken away at
    /// all, and wholly. An instrument that plays the same notes as the song seems to be a little of it, also where
    /// headphones let nothing out.</summary>
    private const double MinFit = 0.6;
    private const double FullFit = 0.85;
    private const double AveragingSeconds = 3;

    /// <summary>As if so much had been expected wrongly before anything was heard. A filter that knows nothing yet fits
    /// itself to the first strum, and would take it away.</summary>
    private const double InitialExpectedPower = 0.05;

    /// <summary>What is expected counts up to this part of what is heard. A wrong filter may expect any
    /// loudness.</summary>
    private const double MaxExpectedRatio = 4;

    /// <summary>The part of what is heard that is no chance. A song repeats itself, so one that comes too late to be
    /// known seems to be known a little.</summary>
    private const double MinCommonPower = 0.2;

    /// <summary>Against the loudest of the last seconds. What is softer than that, as between the clicks before a song,
    /// tells nothing of how well it is known.</summary>
    private const float QuietPowerRatio = 0.03f;

    /// <summary>From this part on a song is taken away well enough to make no chords.</summary>
    private const double KnownPart = 0.9;

    /// <summary>Seconds of music in which most loudspeakers are learned. Longer than that no strum has to wait.</summary>
    private const double MaxLearningSeconds = 1.6;

    private readonly EchoReference _reference;
    private readonly EchoDelayTracker _delay;
    private readonly EchoLevel _level;
    private readonly RealFft _transform;
    private readonly float[] _played;
    private readonly float[] _heard;
    private readonly float[] _samples;
    private readonly Partition[] _partitions;

    /// <summary>The spectra of what was played until each of the last hops, and the place of the newest.</summary>
    private readonly ComplexVector4[][] _spectra;

    private readonly ComplexVector4[] _bins;
    private readonly ComplexVector4[] _echo;
    private readonly Vector4[] _residualPower;
    private readonly Vector4[] _variance;
    private readonly double _smoothing;
    private readonly int _hop;
    private readonly int _hopsPerPartition;
    private AutomaticGain _gain = new();
    private int _newestSpectrum;
    private int _echoHopsLeft;
    private double _commonPower;
    private double _expectedPower = InitialExpectedPower;
    private float _cancelledPart;
    private float _peakPower;

    /// <summary>Begins with what others have learned, who may still listen.</summary>
    public EchoCanceller(EchoReference source, int hop, float rate)
    {
        _reference = source;
        _hop = hop;
        var known = source.LearnedCanceller is { IsKnown: true } learned && learned._hop == hop ? learned : null;
        var length = 32;
        while (length < 2 * hop)
            length *= 4;
        _smoothing = hop / rate / AveragingSeconds;
        _transform = new(length);
        _played = new float[length];
        _heard = new float[length];
        _samples = new float[length];
        _bins = new ComplexVector4[(int)Math.Ceiling(MaxHertz / rate * length / 4)];
        _echo = new ComplexVector4[_bins.Length];
        _residualPower = new Vector4[_bins.Length];
        _variance = new Vector4[_bins.Length];
        _hopsPerPartition = length / hop - 1;
        _level = new(rate, hop);
        _delay = new(source, rate, _hopsPerPartition * hop, known?._delay);
        var pieces = (int)Math.Ceiling(FilterSeconds * rate / hop / _hopsPerPartition);
        _partitions = [.. Enumerable.Range(0, pieces).Select(i => new Partition(_bins.Length, known?._partitions[i]))];
        if (known is not null)
        {
            _gain = known._gain;
            _peakPower = known._peakPower;
            _commonPower = known._commonPower;
            _expectedPower = known._expectedPower;
        }
        _spectra = [.. Enumerable.Range(0, pieces * _hopsPerPartition).Select(_ => new ComplexVector4[_bins.Length])];
    }

    /// <summary>Whether a song surely leaks, and most of it is taken away.</summary>
    public bool IsCancelling => _echoHopsLeft > 0 && IsKnown;

    /// <summary>Whether all that is heard may be a song, of which hardly anything is taken away yet.</summary>
    public bool MayHearSongAlone =>
        _cancelledPart < KnownPart && _level.PlayedSeconds < MaxLearningSeconds && _level.MayBeAll;

    private bool IsKnown => _cancelledPart > 0.5f && _commonPower > MinCommonPower;

    /// <param name="heard">The next hop.</param>
    public void Process(Span<float> heard)
    {
        // A microphone that is switched off tells nothing of the loudspeaker. Otherwise it would seem certain that none
        // is ever heard.
        var mayBeHeard = ReadPlayed(heard);
        _level.Process(_played.AsSpan(^heard.Length..), heard);
        if (!mayBeHeard || heard.IndexOfAnyExcept(0) < 0)
            return;
        var part = (float)heard.Length / _samples.Length;
        PredictEcho(part);
        _samples.AsSpan(..^heard.Length).Clear();
        FindResidual(heard);
        var expected = _samples.AsSpan(^heard.Length..);
        _cancelledPart = FindCancelledPart(heard, expected);
        VectorMath.AddScaled(heard, expected, -_cancelledPart * _gain.Factor);
        Adapt(part);
        TruncateFilter(_partitions[_newestSpectrum % _partitions.Length].Filter, _hopsPerPartition * heard.Length);
        if (IsCancelling)
            _reference.LearnedCanceller = this;
    }

    /// <summary>Puts what is heard beyond the song into the bins, as loud as if the microphone had never changed.
    /// </summary>
    [MethodImpl(VectorMath.AtFullSpeed)]
    private void FindResidual(ReadOnlySpan<float> heard)
    {
        _transform.Forward(_samples, _echo);
        heard.CopyTo(_heard.AsSpan(^heard.Length..));
        _transform.Forward(_heard, _bins);
        TakeSong(1 / _gain.Factor);
        var louder = _gain.Update(_bins, _echo, _variance, _residualPower);
        for (var bin = 0; bin < _bins.Length; bin++)
            _bins[bin] += _echo[bin];
        TakeSong(1 / louder);

        void TakeSong(float scale)
        {
            var factor = new Vector4(scale);
            for (var bin = 0; bin < _bins.Length; bin++)
                _bins[bin] = factor * _bins[bin] - _echo[bin];
        }
    }

    /// <summary>Loud moments count no more than quiet ones, in which somebody who plays pauses.</summary>
    private float FindCancelledPart(ReadOnlySpan<float> heard, ReadOnlySpan<float> expected)
    {
        var factor = _gain.Factor;
        var power = Level.Power(heard);
        _peakPower = Math.Max(power, _peakPower - (float)_smoothing * _peakPower);
        power += QuietPowerRatio * _peakPower + PeakList.SilentPower;
        _commonPower += _smoothing * (factor * VectorMath.Dot(heard, expected) / heard.Length / power - _commonPower);
        var expectedRatio = Math.Min(MaxExpectedRatio, factor * factor * Level.Power(expected) / power);
        _expectedPower += _smoothing * (expectedRatio - _expectedPower);
        var fit = _commonPower / (_expectedPower + 0.001);
        return (float)Math.Clamp((fit - MinFit) / (FullFit - MinFit), 0, 1);
    }

    /// <returns>Whether something that was played may still be heard.</returns>
    private bool ReadPlayed(ReadOnlySpan<float> heard)
    {
        var hop = heard.Length;
        _played.AsSpan(hop).CopyTo(_played);
        var latest = _played.AsSpan(^hop..);
        var moved = _delay.Read(latest, heard);
        _echoHopsLeft = moved is not null || Level.Power(latest) > 0
            ? _spectra.Length + _played.Length / hop
            : _echoHopsLeft - 1;
        if (_echoHopsLeft <= 0)
            return false;
        _newestSpectrum = (_newestSpectrum + _spectra.Length - 1) % _spectra.Length;
        _transform.Forward(_played, PlayedSpectrum(0));
        if (moved is { } pieces)
            ShiftFilter(pieces, hop);
        return true;
    }

    /// <summary>What is already known of the loudspeaker stays true, so many pieces sooner.</summary>
    private void ShiftFilter(int pieces, int hop)
    {
        var known = _partitions.ToArray();
        for (var i = 0; i < known.Length; i++)
            _partitions[i] = (uint)(i + pieces) < known.Length ? known[i + pieces] : new(_bins.Length);
        if (Math.Abs(pieces) >= known.Length)
        {
            _commonPower = 0;
            _expectedPower = InitialExpectedPower;
        }
        for (var hops = _spectra.Length - 1; hops >= 0; hops--)
        {
            _delay.ReadAgain(_played, hops * hop + _played.Length);
            _transform.Forward(_played, _spectra[(_newestSpectrum + hops) % _spectra.Length]);
        }
    }

    /// <summary>Puts the latest hop as it should be heard at the end of the samples.</summary>
    /// <param name="part">The part of the samples that a hop is.</param>
    [MethodImpl(VectorMath.AtFullSpeed)]
    private void PredictEcho(float part)
    {
        Array.Clear(_bins);
        Array.Clear(_variance);
        for (var i = 0; i < _partitions.Length; i++)
        {
            var (piece, played) = (_partitions[i], PlayedSpectrum(i));
            for (var bin = 0; bin < _bins.Length; bin++)
            {
                _bins[bin] += piece.Filter[bin] * played[bin];
                _variance[bin] += part * piece.Variance[bin] * played[bin].Power;
            }
        }

        _transform.Inverse(_bins, _samples);
    }

    /// <summary>What is left is due to a wrong filter, or to somebody who plays. The more doubtful the filter is
    /// against what is usually left, the more it learns.</summary>
    /// <param name="part">The part of the samples that a hop is.</param>
    [MethodImpl(VectorMath.AtFullSpeed)]
    private void Adapt(float part)
    {
        for (var bin = 0; bin < _bins.Length; bin++)
        {
            var power = _bins[bin].Power;
            _residualPower[bin] += ResidualSmoothing * (power - _residualPower[bin]);
            var pace = Vector4.One
                / (_variance[bin] + _residualPower[bin] + SuddenResidualPart * power + new Vector4(PeakList.SilentPower));
            _bins[bin] = pace * _bins[bin];
            _variance[bin] = part * pace;
        }

        for (var i = 0; i < _partitions.Length; i++)
        {
            var (filter, doubt, played) = (_partitions[i].Filter, _partitions[i].Variance, PlayedSpectrum(i));
            for (var bin = 0; bin < _bins.Length; bin++)
            {
                filter[bin] += doubt[bin] * played[bin].Conjugate * _bins[bin];
                var known = doubt[bin] * (Vector4.One - doubt[bin] * played[bin].Power * _variance[bin]);
                doubt[bin] = FilterRetention * known + (1 - FilterRetention) * filter[bin].Power;
            }
        }
    }

    /// <summary>A piece of the filter has no more samples than lie between it and the next one. What it learns beyond
    /// them is wrong. One piece a hop is soon enough.</summary>
    private void TruncateFilter(ComplexVector4[] filter, int samples)
    {
        _transform.Inverse(filter, _samples);
        _samples.AsSpan(samples).Clear();
        _transform.Forward(_samples, filter);
    }

    /// <summary>What a piece of the filter applies to.</summary>
    private ComplexVector4[] PlayedSpectrum(int piece) =>
        _spectra[(_newestSpectrum + piece * _hopsPerPartition) % _spectra.Length];

    /// <summary>A piece of the filter, with the square of its likely error.</summary>
    private sealed class Partition(int bins, Partition? known = null)
    {
        public ComplexVector4[] Filter { get; } = known is null ? new ComplexVector4[bins] : [.. known.Filter];

        public Vector4[] Variance { get; } = known is null
            ? [.. Enumerable.Repeat(new Vector4(InitialVariance), bins)]
            : [.. known.Variance];
    }
}
