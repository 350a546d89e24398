namespace Cairnel.Analysis;

/// <summary>Follows the microphone through what the application plays. A wireless loudspeaker is far behind, and its
/// clock may be quicker or slower than that of the microphone.</summary>
/// <param name="grain">In samples; what is read can only be moved by whole ones.</param>
/// <param name="known">Where the microphone was before it was opened anew.</param>
internal sealed class EchoDelayTracker(EchoReference source, float rate, int grain, EchoDelayTracker? known)
{
    /// <summary>Seconds by which what is read has to be ahead of what is heard, at least and at most, and at least once
    /// it was moved.</summary>
    private const double Nearest = 0.005, MaxLead = 0.07, Best = 0.02;

    /// <summary>Devices play and hear whole blocks at once, so whoever compares the two is behind by as many
    /// seconds.</summary>
    private const double MaxBehind = 0.2;

    /// <summary>Seconds by which two findings may differ, and still mean the same.</summary>
    private const double Same = 0.003;

    /// <summary>Seconds by which devices that were opened anew may be sooner or later than before.</summary>
    private const double Reopened = 0.05;

    /// <summary>Findings that tell how the clocks differ.</summary>
    private const int Min = 4, MaxFindings = 24;

    /// <summary>The filter follows clocks that differ by less, and the findings aren't blurred by it.</summary>
    private const double Little = 0.00001;

    /// <summary>The part of a hop that may be left out without a sound that breaks off.</summary>
    private const double Creeping = 0.05;

    private readonly DelayEstimator _finder = new(source, rate);
    private readonly List<(double Heard, double Place)> _found = new(MaxFindings + 1);
    private (double Heard, double Place) _doubtful = (0, double.NaN);
    private double _late = known?._late ?? 0, _pace = known?._pace ?? 1;
    private double _place = source.End - (known?._late ?? 0) * rate;

    /// <summary>Samples by which what is read was ahead when the place was found last. What is known of the loudspeaker
    /// fits only then.</summary>
    private double _lead = known?._lead ?? double.NaN;
    private bool _isToFit = known is { _lead: not double.NaN };

    /// <summary>Reads what was played so long ago that it is heard now, or in a moment.</summary>
    /// <param name="played">The next hop.</param>
    /// <param name="heard">What is heard meanwhile.</param>
    /// <returns>By how many grains everything should have been read earlier, this hop too. With 0 it was moved by less,
    /// and has to be read again.</returns>
    public int? Read(Span<float> played, ReadOnlySpan<float> heard)
    {
        var end = source.End;
        if (end - _place > (_late + MaxBehind) * rate)
            _place = end - _late * rate;
        // What isn't there yet comes later. A clock that is a little too quick has to wait only for the last samples.
        var missing = _place + played.Length * _pace - end;
        if (missing > 0 && missing < Creeping * played.Length)
            (_place, missing) = (_place - missing, 0);
        if (missing > 0)
            played.Clear();
        else
        {
            source.Read(played, _place, _pace);
            _place += played.Length * _pace;
        }

        if (!_finder.Hear(heard))
            return null;
        var near = _place - _lead;
        if (_finder.Find(_pace, near, Reopened * rate) is not { } place)
            return null;
        var isNear = _isToFit && Math.Abs(place - near) < Reopened * rate;
        return IsCertain(place) || isNear ? Move(place) : null;
    }

    /// <summary>Reads once more, from so many samples before the end of the latest hop on.</summary>
    public void ReadAgain(Span<float> played, int before) => source.Read(played, _place - before * _pace, _pace);

    /// <summary>Chance finds a place too, but not twice the same.</summary>
    private bool IsCertain(double place)
    {
        var now = (_finder.Heard, place);
        if (_found.Count == 0 || !IsSame(_found[^1], now))
        {
            var before = _doubtful;
            _doubtful = now;
            if (!IsSame(before, now))
                return false;
            _found.Clear();
            _found.Add(before);
        }

        _found.Add(now);
        if (_found.Count > MaxFindings)
            _found.RemoveAt(0);
        if (_found.Count >= Min)
            CompareClocks();
        return true;
    }

    private bool IsSame((double Heard, double Place) before, (double Heard, double Place) now) =>
        Math.Abs(now.Place - before.Place - _pace * (now.Heard - before.Heard)) < Same * rate;

    /// <summary>The places lie along a line, and its slope is the pace.</summary>
    private void CompareClocks()
    {
        double heard = 0, place = 0, square = 0, product = 0;
        foreach (var found in _found)
            (heard, place) = (heard + found.Heard / _found.Count, place + found.Place / _found.Count);
        foreach (var found in _found)
        {
            square += (found.Heard - heard) * (found.Heard - heard);
            product += (found.Heard - heard) * (found.Place - place);
        }

        if (Math.Abs(product / square - _pace) < Little)
            return;
        _pace = product / square;
        _found.RemoveRange(0, _found.Count - 1);
    }

    private int? Move(double place)
    {
        var wasToFit = _isToFit;
        _isToFit = false;
        if (wasToFit)
            _place = place + _lead;
        var ahead = (_place - place) / rate;
        // What isn't played yet can't be read.
        var end = source.End;
        var fewest = (int)Math.Ceiling((_place - end) / grain);
        var wanted = ahead is > Nearest and < MaxLead ? 0 : (int)Math.Floor((ahead - Best) * rate / grain);
        var grains = Math.Max(wanted, fewest);
        _place -= grains * grain * _pace;
        _lead = _place - place;
        _late = (end - _place) / rate;
        return grains != 0 || wasToFit ? grains : null;
    }
}
