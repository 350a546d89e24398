namespace Cairnel.Analysis;

/// <summary>Follows the microphone through what the application plays. A wireless loudspeaker is far behind, and its
/// clock may be quicker or slower than that of the microphone.</summary>
/// <param name="grain">In samples; what is read can only be moved by whole ones.</param>
/// <param name="known">Where the microphone was before it was opened anew.</param>
internal sealed class EchoDelayTracker(EchoReference source, float rate, int grain, EchoDelayTracker? known)
{
    /// <summary>Seconds by which what is read has to be ahead of what is heard, at least and at most, and at least once
    /// it was moved.</summary>
    private const double MinLead = 0.005;
    private const double MaxLead = 0.07;
    private const double WantedLead = 0.02;

    /// <summary>Devices play and hear whole blocks at once, so whoever compares the two is behind by as many
    /// seconds.</summary>
    private const double MaxBehind = 0.2;

    /// <summary>Seconds by which two findings may differ, and still mean the same.</summary>
    private const double MaxSpread = 0.003;

    /// <summary>Seconds by which devices that were opened anew may be sooner or later than before.</summary>
    private const double MaxReopenShift = 0.05;

    /// <summary>Findings that tell how the clocks differ.</summary>
    private const int MinFindings = 4;
    private const int MaxFindings = 24;

    /// <summary>The filter follows clocks that differ by less, and the findings aren't blurred by it.</summary>
    private const double MinClockDrift = 0.00001;

    /// <summary>The part of a hop that may be left out without a sound that breaks off.</summary>
    private const double SkippablePart = 0.05;

    private readonly DelayEstimator _estimator = new(source, rate);
    private readonly List<(double Heard, double Place)> _findings = new(MaxFindings + 1);
    private (double Heard, double Place) _doubtful = (0, double.NaN);
    private double _delaySeconds = known?._delaySeconds ?? 0;
    private double _clockRatio = known?._clockRatio ?? 1;
    private double _position = source.End - (known?._delaySeconds ?? 0) * rate;

    /// <summary>Samples by which what is read was ahead when the place was found last. What is known of the loudspeaker
    /// fits only then.</summary>
    private double _lead = known?._lead ?? double.NaN;
    private bool _isReopened = known is { _lead: not double.NaN };

    /// <summary>Reads what was played so long ago that it is heard now, or in a moment.</summary>
    /// <param name="played">The next hop.</param>
    /// <param name="heard">What is heard meanwhile.</param>
    /// <returns>By how many grains everything should have been read earlier, this hop too. With 0 it was moved by less,
    /// and has to be read again.</returns>
    public int? Read(Span<float> played, ReadOnlySpan<float> heard)
    {
        var end = source.End;
        if (end - _position > (_delaySeconds + MaxBehind) * rate)
            _position = end - _delaySeconds * rate;
        // What isn't there yet comes later. A clock that is a little too quick has to wait only for the last samples.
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

    /// <summary>Reads once more, from so many samples before the end of the latest hop on.</summary>
    public void ReadAgain(Span<float> played, int before) =>
        source.Read(played, _position - before * _clockRatio, _clockRatio);

    /// <summary>Chance finds a place too, but not twice the same.</summary>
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

    private bool IsSame((double Heard, double Place) before, (double Heard, double Place) now) =>
        Math.Abs(now.Place - before.Place - _clockRatio * (now.Heard - before.Heard)) < MaxSpread * rate;

    /// <summary>The places lie along a line, and its slope is the pace.</summary>
    private void CompareClocks()
    {
        double heard = 0, place = 0, square = 0, product = 0;
        foreach (var found in _findings)
        {
            heard = heard + found.Heard / _findings.Count;
            place = place + found.Place / _findings.Count;
        }
        foreach (var found in _findings)
        {
            square += (found.Heard - heard) * (found.Heard - heard);
            product += (found.Heard - heard) * (found.Place - place);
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
        // What isn't played yet can't be read.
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
