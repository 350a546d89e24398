namespace Cairnel.Analysis;

/// <summary>Tracks the microphone's position in what the application plays. Wireless loudspeakers have long delays, and
/// their clocks may differ from the microphone's.</summary>
/// <param name="partitionSamples">The number of samples by which the position can be moved.</param>
/// <param name="previous">The tracker from before the microphone was opened again, or null.</param>
internal sealed class EchoDelayTracker(
    EchoReference reference, float rate, int partitionSamples, EchoDelayTracker? previous)
{
    /// <summary>The minimum time by which the played signal is read ahead of the microphone, in seconds.</summary>
    private const double MinLead = 0.005;
    /// <summary>The maximum time by which the played signal is read ahead of the microphone, in seconds.</summary>
    private const double MaxLead = 0.07;
    /// <summary>The minimum lead after the position was moved, in seconds.</summary>
    private const double TargetLead = 0.02;

    /// <summary>How far the position may fall behind the known delay before it is set anew, in seconds. A little is
    /// normal, since devices play and hear whole blocks.</summary>
    private const double MaxBehindSeconds = 0.2;

    /// <summary>The maximum difference between two estimates that count as equal, in seconds.</summary>
    private const double MaxEstimateDifference = 0.003;

    /// <summary>How much the delay may change when devices are opened again, in seconds.</summary>
    private const double MaxReopenShift = 0.05;

    /// <summary>The minimum number of estimates to compare the clocks.</summary>
    private const int MinEstimates = 4;
    /// <summary>The maximum number of estimates that are kept.</summary>
    private const int MaxEstimates = 24;

    /// <summary>The minimum difference between the clocks that is corrected. The filter follows smaller ones.</summary>
    private const double MinClockDrift = 0.00001;

    /// <summary>If fewer samples than this part of a hop are missing, the hop is read a little earlier instead of being
    /// left out.</summary>
    private const double SkippablePart = 0.05;

    /// <summary>How much less than at the latest estimate the output may have buffered, in seconds.</summary>
    private const double MaxBufferVariation = 0.02;

    /// <summary>A shift by more partitions than there are, after which a new filter is learned.</summary>
    private const int WholeFilter = 1000;

    private readonly DelayEstimator _estimator = new(reference, rate);
    private readonly List<(double Heard, double Position)> _estimates = new(MaxEstimates + 1);
    private (double Heard, double Position) _unconfirmedEstimate = (0, double.NaN);
    private double _delaySeconds = previous?._delaySeconds ?? 0;
    private double _clockRatio = previous?._clockRatio ?? 1;
    private double _position = reference.End - (previous?._delaySeconds ?? 0) * rate;

    /// <summary>The lead at the last estimate, in samples. The learned filter only fits with that lead.</summary>
    private double _lead = previous?._lead ?? double.NaN;
    private bool _isReopened = previous is { _lead: not double.NaN };

    /// <summary>Whether the end of the latest hop wasn't mixed yet, and has to be read again.</summary>
    private bool _isIncomplete;

    /// <summary>Whether the devices were opened again, and the new delay isn't known yet.</summary>
    public bool IsReopened => _isReopened;

    /// <summary>Whether the delay was found, so that the played sound is read ahead of the microphone.</summary>
    public bool IsKnown => !double.IsNaN(_lead);

    /// <summary>Whether the loudspeaker has nothing left to play, since the output stalls.</summary>
    public bool IsStalled { get; private set; }

    /// <summary>Reads the part of the played sound that the microphone hears now or in a moment.</summary>
    /// <param name="played">Receives the next hop.</param>
    /// <param name="heard">The microphone's samples of this hop.</param>
    /// <returns>Null if the position stays. Otherwise the number of partitions by which it has moved back (forward if
    /// negative), and the caller has to read this hop and all earlier ones again, even if the number is 0.</returns>
    public int? Read(Span<float> played, ReadOnlySpan<float> heard)
    {
        var end = reference.End;
        if (end - _position > (_delaySeconds + MaxBehindSeconds) * rate)
            _position = end - _delaySeconds * rate;
        // Missing samples follow later. With a clock that is slightly fast, only the last few are missing.
        var missing = _position + played.Length * _clockRatio - end;
        if (!IsKnown && missing > 0 && missing < SkippablePart * played.Length)
        {
            _position = _position - missing;
            missing = 0;
        }
        // First the loudspeaker plays what was mixed ahead. Then it is silent until as much is buffered as before.
        IsStalled = missing > (IsKnown ? _lead : 0)
            || (IsStalled && IsKnown && end - _position < (_delaySeconds - MaxBufferVariation) * rate);
        int? rereading = _isIncomplete && !IsStalled ? 0 : null;
        if (IsStalled)
        {
            played.Clear();
        }
        else
        {
            reference.Read(played, _position, _clockRatio);
            _position += played.Length * _clockRatio;
            _isIncomplete = missing > 0;
        }

        if (!_estimator.AddHeard(heard))
            return rereading;
        var expected = _position - _lead;
        if (_estimator.Estimate(_clockRatio, expected, MaxReopenShift * rate) is not { } position)
            return rereading;
        var isAsExpected = _isReopened && Math.Abs(position - expected) < MaxReopenShift * rate;
        return (IsCertain(position) || isAsExpected ? Move(position) : null) ?? rereading;
    }

    /// <summary>Moves the position back by some samples, since the music is late after a dropout.</summary>
    public void MoveBack(int samples)
    {
        _position -= samples;
        // Earlier samples would still lead to the former position.
        _estimator.Restart();
        _estimates.Clear();
        _unconfirmedEstimate = (0, double.NaN);
    }

    /// <summary>Reads again, from some samples before the end of the latest hop.</summary>
    public void ReadAgain(Span<float> played, int before) =>
        reference.Read(played, _position - before * _clockRatio, _clockRatio);

    /// <summary>Adds an estimate, and returns whether it agrees with the one before, since a single one may be
    /// chance.</summary>
    private bool IsCertain(double position)
    {
        var now = (_estimator.HeardSamples, position);
        if (_estimates.Count == 0 || !IsSame(_estimates[^1], now))
        {
            var before = _unconfirmedEstimate;
            _unconfirmedEstimate = now;
            if (!IsSame(before, now))
                return false;
            _estimates.Clear();
            _estimates.Add(before);
        }

        _estimates.Add(now);
        if (_estimates.Count > MaxEstimates)
            _estimates.RemoveAt(0);
        if (_estimates.Count >= MinEstimates)
            CompareClocks();
        return true;
    }

    private bool IsSame((double Heard, double Position) before, (double Heard, double Position) now) =>
        Math.Abs(now.Position - before.Position - _clockRatio * (now.Heard - before.Heard))
            < MaxEstimateDifference * rate;

    /// <summary>Fits a line through the estimates. Its slope is the ratio of the clocks.</summary>
    private void CompareClocks()
    {
        double meanHeard = 0, meanPosition = 0, square = 0, product = 0;
        foreach (var estimate in _estimates)
        {
            meanHeard = meanHeard + estimate.Heard / _estimates.Count;
            meanPosition = meanPosition + estimate.Position / _estimates.Count;
        }
        foreach (var estimate in _estimates)
        {
            square += (estimate.Heard - meanHeard) * (estimate.Heard - meanHeard);
            product += (estimate.Heard - meanHeard) * (estimate.Position - meanPosition);
        }

        if (Math.Abs(product / square - _clockRatio) < MinClockDrift)
            return;
        _clockRatio = product / square;
        _estimates.RemoveRange(0, _estimates.Count - 1);
    }

    /// <summary>Moves the position that is read if it is too near to the microphone's or too far from it. Returns the
    /// same as <see cref="Read"/>.</summary>
    private int? Move(double position)
    {
        var wasReopened = _isReopened;
        _isReopened = false;
        if (wasReopened)
            _position = position + _lead;
        var leadSeconds = (_position - position) / rate;
        int shift;
        if (leadSeconds is > MinLead and < MaxLead)
            shift = 0;
        // A filter for sound that was read too late has learned nothing.
        else if (!IsKnown && leadSeconds <= MinLead)
            shift = WholeFilter;
        else
            shift = (int)Math.Floor((leadSeconds - TargetLead) * rate / partitionSamples);
        _position = shift == WholeFilter ? position + TargetLead * rate
            : _position - shift * partitionSamples * _clockRatio;
        _lead = _position - position;
        _delaySeconds = (reference.End - _position) / rate;
        return shift != 0 || wasReopened ? shift : null;
    }
}
