using System.Numerics;
using System.Runtime.CompilerServices;

namespace Cairnel.Analysis;

/// <summary>Removes the application's own music from the microphone's signal. It knows what is played, and learns with
/// an adaptive filter how the loudspeaker and the room change it. The filter is divided into partitions of a few hops,
/// each for a part of the delay.</summary>
internal sealed class EchoCanceller
{
    /// <summary>The length of the filter, in seconds. With more, the strings of a player with the same chord would
    /// count as echoes.</summary>
    private const double FilterSeconds = 0.2;

    /// <summary>The upper limit of the filter, in hertz, since higher frequencies tell nothing about notes.</summary>
    private const double MaxHertz = 4000;

    /// <summary>How much of the filter is kept from hop to hop, so that what was learned long ago counts
    /// less.</summary>
    private const float FilterRetention = 0.99998f;

    /// <summary>The minimum initial variance of the filter's error. With more, it would learn what the learner
    /// plays.</summary>
    private const float MinInitialVariance = 0.001f;
    /// <summary>The maximum initial variance of the filter's error. A strum during the first click may seem to be a
    /// very loud loudspeaker.</summary>
    private const float MaxInitialVariance = 0.01f;

    /// <summary>The initial variance relative to the power at which the first click is heard. With less, a loud
    /// loudspeaker would be learned so slowly that the song's first chord counts as the learner's.</summary>
    private const double VariancePerGain = 0.005;

    /// <summary>How fast the usual residual power is learned.</summary>
    private const float ResidualSmoothing = 0.03f;
    /// <summary>The part of the current residual power that counts at once, since a new strum isn't part of the usual
    /// power yet.</summary>
    private const float SuddenResidualPart = 0.05f;

    /// <summary>The minimum match between the expected and the heard music from which on it is removed, averaged over
    /// some seconds. With headphones, an instrument that plays the song's notes matches a little as well.</summary>
    private const double MinFit = 0.6;
    /// <summary>The match from which on the music is removed completely.</summary>
    private const double FullFit = 0.85;
    private const double AveragingSeconds = 3;

    /// <summary>The initial expected power. It keeps a new filter from removing the first strum, to which it
    /// adapts.</summary>
    private const double InitialExpectedPower = 0.05;

    /// <summary>The maximum ratio of the expected power to the heard one, since a wrong filter may expect
    /// anything.</summary>
    private const double MaxExpectedRatio = 4;

    /// <summary>The minimum common power of the expected and the heard music. Below it a match may be chance, since
    /// songs repeat themselves.</summary>
    private const double MinCommonPower = 0.2;

    /// <summary>The fraction of the peak power that is added to each hop, so that quiet moments hardly count.</summary>
    private const float QuietPowerRatio = 0.03f;

    /// <summary>The part of a song that has to be removed so that its rest isn't taken for chords.</summary>
    private const double SafeCancelledPart = 0.9;

    /// <summary>The seconds of music after which strums are no longer delayed for learning. Most loudspeakers are
    /// learned by then.</summary>
    private const double MaxLearningSeconds = 1.6;

    /// <summary>How loud the song may still be where it was removed, relative to what was removed, in power. With new
    /// notes the filter is less exact.</summary>
    private const float MinRemainingPart = 0.02f;

    /// <summary>The same in a large room, which still echoes when the filter ends.</summary>
    private const float MaxRemainingPart = 0.2f;

    /// <summary>How loud the echoes after the end of the filter may be, relative to those in its last
    /// partition.</summary>
    private const float LateEchoRatio = 2.5f;

    /// <summary>How loud the song may still be where it was removed, during its first seconds and after a
    /// dropout.</summary>
    private const float FirstRemainingPart = 0.5f;

    /// <summary>The seconds of music until the filter is exact.</summary>
    private const double FirstSeconds = 3;

    /// <summary>The seconds after a dropout until the filter is exact again, since it has adapted to the former
    /// delay.</summary>
    private const double RecoverySeconds = 1;

    /// <summary>How much of the remaining power counts in the next hop, since the level of a strum is measured over two
    /// hops.</summary>
    private const float RemainingPerHop = 0.5f;

    private readonly EchoReference _reference;
    private readonly EchoDelayTracker _delay;
    private readonly EchoLevel _level;
    private readonly DropoutFinder _dropouts;
    private readonly OutputTiming _timing;
    private readonly RealFft _transform;
    private readonly float[] _played;
    private readonly float[] _heard;
    private readonly float[] _playedHop;
    private readonly float[] _samples;
    private readonly Partition[] _partitions;

    /// <summary>The spectra of what was played, for the last hops.</summary>
    private readonly ComplexVector4[][] _spectra;

    private readonly ComplexVector4[] _bins;
    private readonly ComplexVector4[] _echo;
    private readonly Vector4[] _residualPower;
    private readonly Vector4[] _variance;
    private readonly double _hopSeconds;
    private readonly double _smoothing;
    private readonly int _hop;
    private readonly int _hopsPerPartition;

    /// <summary>The canceller from which this one has its filter, until the delay is known again.</summary>
    private EchoCanceller? _previous;

    private AutomaticGain _gain = new();

    /// <summary>The index of the newest spectrum.</summary>
    private int _newestSpectrum;

    /// <summary>The number of hops in which an echo of what was played may still be heard.</summary>
    private int _echoHopsLeft;

    /// <summary>What the expected and the heard music have in common, relative to the heard power and
    /// averaged.</summary>
    private double _commonPower;

    /// <summary>The power of the expected music, relative to the heard power and averaged.</summary>
    private double _expectedPower = InitialExpectedPower;

    /// <summary>The initial variance of the filter's error. It is larger if the loudspeaker is loud.</summary>
    private float _initialVariance = MinInitialVariance;

    /// <summary>Whether the initial variance is set. A filter that was learned earlier needs none.</summary>
    private bool _hasInitialVariance;

    /// <summary>The seconds since a dropout was last found.</summary>
    private double _secondsSinceDropout = double.PositiveInfinity;

    /// <summary>Whether the song may have dropped out, and wasn't heard as expected since.</summary>
    private bool _isLost;

    private float _cancelledPart;
    private float _peakPower;

    /// <summary>Creates a canceller. It starts with the filter that an earlier one has learned.</summary>
    public EchoCanceller(EchoReference reference, int hop, float rate)
    {
        _reference = reference;
        _hop = hop;
        var previous = reference.LearnedCanceller is { IsEchoRecognised: true } learned && learned._hop == hop ? learned
            : null;
        // RealFft needs twice a power of four.
        var length = 32;
        while (length < 2 * hop)
            length *= 4;
        _hopSeconds = hop / rate;
        _smoothing = _hopSeconds / AveragingSeconds;
        _transform = new(length);
        _played = new float[length];
        _heard = new float[length];
        _playedHop = new float[hop];
        _samples = new float[length];
        _bins = new ComplexVector4[(int)Math.Ceiling(MaxHertz / rate * length / 4)];
        _echo = new ComplexVector4[_bins.Length];
        _residualPower = new Vector4[_bins.Length];
        _variance = new Vector4[_bins.Length];
        // Each transform yields one new hop. The rest of its length is the partition.
        _hopsPerPartition = length / hop - 1;
        _level = new(rate, hop);
        _dropouts = new(rate);
        _timing = new(rate, hop);
        _delay = new(reference, rate, _hopsPerPartition * hop, previous?._delay);
        var partitionCount = (int)Math.Ceiling(FilterSeconds * rate / hop / _hopsPerPartition);
        _partitions =
        [
            .. Enumerable.Range(0, partitionCount)
                .Select(i => new Partition(_bins.Length, _initialVariance, previous?._partitions[i])),
        ];
        _previous = previous;
        _hasInitialVariance = previous is not null;
        RestoreFit();
        _spectra =
            [.. Enumerable.Range(0, partitionCount * _hopsPerPartition).Select(_ => new ComplexVector4[_bins.Length])];
    }

    /// <summary>Whether the microphone certainly hears the song, and most of it is removed.</summary>
    public bool IsCancelling => _echoHopsLeft > 0 && IsEchoRecognised;

    /// <summary>Whether the microphone may hear nothing but a song that isn't removed, since the loudspeaker isn't
    /// learned yet, or since the song drops out.</summary>
    public bool MayHearSongAlone => _level.MayBeOnlyMusic && (_isLost || IsLearning);

    /// <summary>The power up to which the latest samples may be what is left of the song. It is 0 if nothing is
    /// removed.</summary>
    public float RemainingPower { get; private set; }

    /// <summary>Whether it was found in the latest hop that the song is late since a dropout. Until then it wasn't
    /// removed.</summary>
    public bool HasFoundDropout => _secondsSinceDropout == 0;

    private bool IsLearning => _cancelledPart < SafeCancelledPart && _level.PlayedSeconds < MaxLearningSeconds;

    private bool IsEchoRecognised => _cancelledPart > 0.5f && _commonPower > MinCommonPower;

    /// <summary>Removes the song from the next hop.</summary>
    /// <param name="heard">The samples, which are changed.</param>
    public void Process(Span<float> heard)
    {
        // A muted microphone tells nothing about the loudspeaker. Learning from it would make the filter sure that
        // nothing is ever heard.
        var mayBeHeard = ReadPlayed(heard);
        _timing.Process(_reference.End);
        var isFound = !_timing.MayBeLost || (IsEchoRecognised && _dropouts.IsSteady);
        _isLost = _timing.IsDisturbed || (_isLost && !isFound);
        // What is read ahead of the microphone may not be mixed yet.
        _delay.ReadAgain(_playedHop, _delay.IsKnown ? (1 + _hopsPerPartition) * heard.Length : heard.Length);
        _level.Process(_playedHop, heard, _delay.IsStalled, _timing.IsDisturbed);
        if (!_hasInitialVariance && _level.FirstGain is { } firstGain)
            SetInitialVariance(firstGain);
        RemainingPower *= RemainingPerHop;
        _secondsSinceDropout += _hopSeconds;
        if (!mayBeHeard || heard.IndexOfAnyExcept(0) < 0)
            return;
        var hopFraction = (float)heard.Length / _samples.Length;
        PredictEcho(hopFraction);
        if (IsEchoRecognised && _dropouts.Process(heard, _samples.AsSpan(^heard.Length..)) is { } delay)
        {
            _delay.MoveBack(delay);
            _timing.OnDropoutFound();
            _secondsSinceDropout = 0;
            ShiftFilter(0, heard.Length);
            PredictEcho(hopFraction);
        }

        _samples.AsSpan(..^heard.Length).Clear();
        FindResidual(heard);
        var expected = _samples.AsSpan(^heard.Length..);
        _cancelledPart = FindCancelledPart(heard, expected);
        var gain = _cancelledPart * _gain.Factor;
        VectorMath.AddScaled(heard, expected, -gain);
        var isExact = _level.PlayedSeconds > FirstSeconds && _secondsSinceDropout > RecoverySeconds;
        var remainingPart = isExact ? FindRemainingPart() : FirstRemainingPart;
        RemainingPower = Math.Max(RemainingPower, remainingPart * gain * gain * Level.Power(expected));
        // After the devices were opened again, the delay differs a little until it is found. After a dropout it differs
        // for a moment, or for longer on a busy computer.
        // Without recognition, nothing updates the state of the dropouts.
        var mayHaveDroppedOut = _dropouts.IsUncertain || _dropouts.MayBeLate
            || (_timing.IsDisturbed && _dropouts.IsLost);
        if (!_delay.IsReopened && !(IsEchoRecognised && mayHaveDroppedOut))
        {
            Adapt(hopFraction);
            TruncateFilter(_partitions[_newestSpectrum % _partitions.Length], _hopsPerPartition * heard.Length);
        }

        // Until the delay is known, the former canceller knows more. After some seconds the loudspeaker may be another.
        if (_delay.IsReopened ? _level.PlayedSeconds > FirstSeconds : IsCancelling)
            _reference.LearnedCanceller = this;
    }

    /// <summary>Returns how loud the song may still be where it was removed. The end of the filter shows how long the
    /// room echoes.</summary>
    private float FindRemainingPart()
    {
        var power = PeakList.SilentPower;
        foreach (var partition in _partitions)
            power += partition.Power;
        return Math.Clamp(LateEchoRatio * _partitions[^1].Power / power, MinRemainingPart, MaxRemainingPart);
    }

    /// <summary>Lets the filter learn faster if the loudspeaker is loud in the microphone.</summary>
    /// <param name="firstGain">How loud the first click was heard, relative to its played power.</param>
    private void SetInitialVariance(double firstGain)
    {
        _hasInitialVariance = true;
        _initialVariance = (float)Math.Clamp(VariancePerGain * firstGain, MinInitialVariance, MaxInitialVariance);
        foreach (var partition in _partitions)
        {
            for (var bin = 0; bin < _bins.Length; bin++)
                partition.Variance[bin] = Vector4.Max(partition.Variance[bin], new Vector4(_initialVariance));
        }
    }

    /// <summary>Computes the spectrum of what is heard beyond the song, corrected for the microphone's gain.</summary>
    [MethodImpl(VectorMath.AtFullSpeed)]
    private void FindResidual(ReadOnlySpan<float> heard)
    {
        _transform.Forward(_samples, _echo);
        heard.CopyTo(_heard.AsSpan(^heard.Length..));
        _transform.Forward(_heard, _bins);
        SubtractEcho(1 / _gain.Factor);
        var gainRatio = _gain.Update(_bins, _echo, _variance, _residualPower);
        // Adds the echo again, and subtracts it from the signal with the new gain.
        for (var bin = 0; bin < _bins.Length; bin++)
            _bins[bin] += _echo[bin];
        SubtractEcho(1 / gainRatio);

        void SubtractEcho(float scale)
        {
            var factor = new Vector4(scale);
            for (var bin = 0; bin < _bins.Length; bin++)
                _bins[bin] = factor * _bins[bin] - _echo[bin];
        }
    }

    /// <summary>Decides how much of the expected song to remove. Loud moments count no more than quiet ones, in which a
    /// player pauses.</summary>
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

    /// <summary>Reads the next hop of what was played, and follows changes of the delay.</summary>
    /// <returns>Whether the microphone may still hear something of it.</returns>
    private bool ReadPlayed(ReadOnlySpan<float> heard)
    {
        var hop = heard.Length;
        _played.AsSpan(hop).CopyTo(_played);
        var latest = _played.AsSpan(^hop..);
        var shift = _delay.Read(latest, heard);
        if (!_delay.IsReopened && _previous is not null)
        {
            // Until now the filter didn't fit, since it was applied with the former delay.
            RestoreFit();
            _previous = null;
        }

        _echoHopsLeft = shift is not null || Level.Power(latest) > 0
            ? _spectra.Length + _played.Length / hop
            : _echoHopsLeft - 1;
        if (_echoHopsLeft <= 0)
            return false;
        _newestSpectrum = (_newestSpectrum + _spectra.Length - 1) % _spectra.Length;
        _transform.Forward(_played, PlayedSpectrum(0));
        if (shift is { } partitions)
            ShiftFilter(partitions, hop);
        return true;
    }

    /// <summary>Continues with the gain and the fit that the previous canceller had at its end.</summary>
    private void RestoreFit()
    {
        if (_previous is null)
            return;
        _gain = _previous._gain;
        _peakPower = _previous._peakPower;
        _commonPower = _previous._commonPower;
        _expectedPower = _previous._expectedPower;
    }

    /// <summary>Shifts the filter by some partitions after the delay has changed. What was learned of the loudspeaker
    /// stays valid.</summary>
    private void ShiftFilter(int shift, int hop)
    {
        var oldPartitions = _partitions.ToArray();
        for (var i = 0; i < oldPartitions.Length; i++)
        {
            _partitions[i] = (uint)(i + shift) < oldPartitions.Length ? oldPartitions[i + shift]
                : new(_bins.Length, _initialVariance);
        }

        if (Math.Abs(shift) >= oldPartitions.Length)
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

    /// <summary>Predicts how the latest hop of the song sounds, at the end of the samples.</summary>
    /// <param name="hopFraction">The length of a hop, relative to the samples.</param>
    [MethodImpl(VectorMath.AtFullSpeed)]
    private void PredictEcho(float hopFraction)
    {
        Array.Clear(_bins);
        Array.Clear(_variance);
        for (var i = 0; i < _partitions.Length; i++)
        {
            var (partition, played) = (_partitions[i], PlayedSpectrum(i));
            for (var bin = 0; bin < _bins.Length; bin++)
            {
                _bins[bin] += partition.Filter[bin] * played[bin];
                _variance[bin] += hopFraction * partition.Variance[bin] * played[bin].Power;
            }
        }

        _transform.Inverse(_bins, _samples);
    }

    /// <summary>Adapts the filter to the residual. It learns faster the less certain it is, compared to the usual
    /// residual.</summary>
    /// <param name="hopFraction">The length of a hop, relative to the samples.</param>
    [MethodImpl(VectorMath.AtFullSpeed)]
    private void Adapt(float hopFraction)
    {
        for (var bin = 0; bin < _bins.Length; bin++)
        {
            var power = _bins[bin].Power;
            _residualPower[bin] += ResidualSmoothing * (power - _residualPower[bin]);
            var learningRate = Vector4.One
                / (_variance[bin] + _residualPower[bin] + SuddenResidualPart * power
                    + new Vector4(PeakList.SilentPower));
            _bins[bin] = learningRate * _bins[bin];
            // From here on the array holds by how much the variance of each partition shrinks.
            _variance[bin] = hopFraction * learningRate;
        }

        for (var i = 0; i < _partitions.Length; i++)
        {
            var (filter, variance, played) = (_partitions[i].Filter, _partitions[i].Variance, PlayedSpectrum(i));
            for (var bin = 0; bin < _bins.Length; bin++)
            {
                filter[bin] += variance[bin] * played[bin].Conjugate * _bins[bin];
                // One hop tells only about its part of the filter. With more certainty, the silence before an echo
                // would teach that there is none.
                var learnedPart = hopFraction * variance[bin] * played[bin].Power * _variance[bin];
                var learnedVariance = variance[bin] * (Vector4.One - learnedPart);
                variance[bin] = FilterRetention * learnedVariance + (1 - FilterRetention) * filter[bin].Power;
            }
        }
    }

    /// <summary>Removes what a partition has learned beyond its length. One partition per hop is enough.</summary>
    private void TruncateFilter(Partition partition, int samples)
    {
        _transform.Inverse(partition.Filter, _samples);
        _samples.AsSpan(samples).Clear();
        partition.Power = Level.Power(_samples);
        _transform.Forward(_samples, partition.Filter);
    }

    /// <summary>Returns the played spectrum that belongs to a partition.</summary>
    private ComplexVector4[] PlayedSpectrum(int partition) =>
        _spectra[(_newestSpectrum + partition * _hopsPerPartition) % _spectra.Length];

    /// <summary>A partition of the filter, with the variance of its error.</summary>
    private sealed class Partition(int bins, float variance, Partition? source = null)
    {
        public ComplexVector4[] Filter { get; } = source is null ? new ComplexVector4[bins] : [.. source.Filter];

        public Vector4[] Variance { get; } = source is null
            ? [.. Enumerable.Repeat(new Vector4(variance), bins)]
            : [.. source.Variance];

        /// <summary>How loud its echoes are, compared to those of other partitions.</summary>
        public float Power { get; set; } = source?.Power ?? 0;
    }
}
