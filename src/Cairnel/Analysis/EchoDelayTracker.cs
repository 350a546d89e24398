namespace Cairnel.Analysis;

/// <summary>Tracks the microphone's position in what the application plays. Wireless loudspeakers have long delays, and
/// their clocks may differ from the microphone's.</summary>
/// <param name="grain">The number of samples by which the position can be moved.</param>
/// <param name="known">The tracker from before the microphone was opened again, or null.</param>
internal sealed class EchoDelayTracker(EchoReference source, float rate, int grain, EchoDelayTracker? known)
{
    /// <summary>The minimum lead of what is read over what is heard, in seconds.</summary>
    private const double MinLead = 0.005;
    /// <summary>The maximum lead of what is read over what is heard, in seconds.</summary>
    private const double MaxLead = 0.07;
    /// <summary>The minimum lead after the position was moved, in seconds.</summary>
    private const double WantedLead = 0.02;

    /// <summary>The seconds by which the comparison may be late, since devices play and hear whole blocks.</summary>
    private const double MaxBehind = 0.2;

    /// <summary>The maximum difference between two estimates that count as equal, in seconds.</summary>
    private const double MaxSpread = 0.003;

    /// <summary>How much the delay may change when devices are opened again, in seconds.</summary>
    private const double MaxReopenShift = 0.05;

    /// <summary>The minimum number of estimates to compare the clocks.</summary>
    private const int MinFindings = 4;
    /// <summary>The maximum number of estimates that are kept.</summary>
    private const int MaxFindings = 24;

    /// <summary>The minimum difference between the clocks that is corrected. The filter follows smaller ones.</summary>
    private const double MinClockDrift = 0.00001;

    /// <summary>If fewer samples than this part of a hop are missing, the hop is read a little earlier instead of being
    /// left out.</summary>
    private const double SkippablePart = 0.05;

    private readonly DelayEstimator _estimator = new(source, rate);
    private readonly List<(double Heard, double Position)> _findings = new(MaxFindings + 1);
    private (double Heard, double Position) _doubtful = (0, double.NaN);
    private double _delaySeconds = known?._delaySeconds ?? 0;
    private double _clockRatio = known?._clockRatio ?? 1;
    private double _position = source.End - (known?._delaySeconds ?? 0) * rate;

    /// <summary>The lead at the last estimate, in samples. The learned filter only fits with that lead.</summary>
    private double _lead = known?._lead ?? double.NaN;
    private bool _isReopened = known is { _lead: not double.NaN };

    /// <summary>Reads what is heard now or in a moment.</summary>
    /// <param name="played">Receives the next hop.</param>
    /// <param name="heard">The microphone's samples of this hop.</param>
    /// <returns>By how many partitions earlier everything, including this hop, has to be read; 0 if it only has to be
    /// read again, and null if nothing has changed.</returns>
    public int? Read(Span<float> played, ReadOnlySpan<float> heard)
    {
        var end = source.End;
        if (end - _position > (_delaySeconds + MaxBehind) * rate)
            _position = end - _delaySeconds * rate;
        // Missing samples follow later. With a clock that is slightly fast, only the last few are missing.
        var missing = _position + played.Length * _clockRatio - end;
        if (missing > 0 && missing < SkippablePart * played.Length)
        {
            _position = _position - missing;
            missing = 0;
        }
        if (missing > 0)
        {
            played.Clear();
        }
        else
        {
            source.Read(played, _position, _clockRatio);
            _position += played.Length * _clockRatio;
        }

        if (!_estimator.AddHeard(heard))
            return null;
        var near = _position - _lead;
        if (_estimator.Estimate(_clockRatio, near, MaxReopenShift * rate) is not { } place)
            return null;
        var isNear = _isReopened && Math.Abs(place - near) < MaxReopenShift * rate;
        return IsCertain(place) || isNear ? Move(place) : null;
    }

    /// <summary>Reads again, from some samples before the end of the latest hop.</summary>
    public void ReadAgain(Span<float> played, int before) =>
        source.Read(played, _position - before * _clockRatio, _clockRatio);

    /// <summary>Adds an estimate, and returns whether it agrees with the one before, since a single one may be
    /// chance.</summary>
    private bool IsCertain(double place)
    {
        var now = (_estimator.HeardSamples, place);
        if (_findings.Count == 0 || !IsSame(_findings[^1], now))
        {
            var before = _doubtful;
            _doubtful = now;
            if (!IsSame(before, now))
                return false;
            _findings.Clear();
            _findings.Add(before);
        }

        _findings.Add(now);
        if (_findings.Count > MaxFindings)
            _findings.RemoveAt(0);
        if (_findings.Count >= MinFindings)
            CompareClocks();
        return true;
    }

    private bool IsSame((double Heard, double Position) before, (double Heard, double Position) now) =>
        Math.Abs(now.Position - before.Position - _clockRatio * (now.Heard - before.Heard)) < MaxSpread * rate;

    /// <summary>Fits a line through the estimates. Its slope is the ratio of the clocks.</summary>
    private void CompareClocks()
    {
        double heard = 0, place = 0, square = 0, product = 0;
        foreach (var found in _findings)
        {
            heard = heard + found.Heard / _findings.Count;
            place = place + found.Position / _findings.Count;
        }
        foreach (var found in _findings)
        {
            square += (found.Heard - heard) * (found.Heard - heard);
            product += (found.Heard - heard) * (found.Position - place);
        }

        if (Math.Abs(product / square - _clockRatio) < MinClockDrift)
            return;
        _clockRatio = product / square;
        _findings.RemoveRange(0, _findings.Count - 1);
    }

    private int? Move(double place)
    {
        var wasToFit = _isReopened;
        _isReopened = false;
        if (wasToFit)
            _position = place + _lead;
        var ahead = (_position - place) / rate;
        // Samples that weren't played yet can't be read.
        var end = source.End;
        var fewest = (int)Math.Ceiling((_position - end) / grain);
        var wanted = ahead is > MinLead and < MaxLead ? 0 : (int)Math.Floor((ahead - WantedLead) * rate / grain);
        var grains = Math.Max(wanted, fewest);
        _position -= grains * grain * _clockRatio;
        _lead = _position - place;
        _delaySeconds = (end - _position) / rate;
        return grains != 0 || wasToFit ? grains : null;
    }
}
