namespace Modules.Content.Music;

/// <summary>Converts between seconds and measures of a song. A position in measures is the index of a bar, with a
/// fraction.</summary>
internal sealed class BarClock(SongStructure structure)
{
    /// <summary>How much longer than its bars a recording may be without getting more bars.</summary>
    private const float MaxTailSeconds = 2;

    /// <summary>The second at which each bar starts, and the end of the last.</summary>
    private List<float> _barStartSeconds = [.. structure.Clock];

    /// <summary>The index of the bar in which the song begins, after the count-in.</summary>
    public int Start => structure.SongStartBarIndex;

    /// <summary>The position at which the last bar ends.</summary>
    public int End => _barStartSeconds.Count - 1;

    /// <summary>Sets the recording's length in seconds. If it goes on after the last bar, more bars of the same length
    /// are added.</summary>
    public void InitClockArray(float seconds)
    {
        _barStartSeconds = [.. structure.Clock];
        if (_barStartSeconds is not [.., var previous, var last] || last <= previous)
            return;
        var end = last;
        while (seconds - MaxTailSeconds > end)
        {
            end += last - previous;
            _barStartSeconds.Add(end);
        }
    }

    /// <summary>Converts seconds to measures, limited to the song's bars.</summary>
    public float SecondsToMeasures(float seconds)
    {
        var bar = SecondsToClockIndex(seconds);
        if (bar < 0)
            return 0;
        if (bar >= End)
            return End;
        return bar + (seconds - _barStartSeconds[bar]) / (_barStartSeconds[bar + 1] - _barStartSeconds[bar]);
    }

    /// <summary>Returns the index of the bar at this time, or -1 before the first.</summary>
    public int SecondsToClockIndex(float seconds)
    {
        var next = 0;
        while (next < _barStartSeconds.Count && _barStartSeconds[next] <= seconds)
            next++;
        return next - 1;
    }

    /// <summary>Converts measures to seconds, limited to the song's bars.</summary>
    public float MeasuresToSeconds(float measures)
    {
        if (measures < 0)
            return 0;
        var bar = (int)measures;
        if (bar >= End)
            return _barStartSeconds[End];
        return _barStartSeconds[bar] + (measures - bar) * (_barStartSeconds[bar + 1] - _barStartSeconds[bar]);
    }
}
