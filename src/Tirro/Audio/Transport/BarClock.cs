namespace Modules.Content.Music;

/// <summary>Converts between seconds and measures of a song.</summary>
internal sealed class BarClock(SongStructure structure)
{
    /// <summary>How much longer than its bars a recording may be without getting more bars.</summary>
    private const float MaxTailSeconds = 2;

    private List<float> _starts = [.. structure.Clock];

    /// <summary>The measure in which the song begins, after the count-in.</summary>
    public int Start => structure.SongStartBarIndex;

    public int End => _starts.Count - 1;

    /// <summary>Adds bars up to the end of the recording, as long as the last one.</summary>
    public void InitClockArray(float seconds)
    {
        _starts = [.. structure.Clock];
        if (_starts is not [.., var previous, var last] || last <= previous)
            return;
        var end = last;
        while (seconds - MaxTailSeconds > end)
        {
            end += last - previous;
            _starts.Add(end);
        }
    }

    /// <summary>Converts seconds to measures, limited to the song's bars.</summary>
    public float SecondsToMeasures(float seconds)
    {
        var bar = SecondsToClockIndex(seconds);
        if (bar < 0)
            return 0;
        return bar >= End ? End : bar + (seconds - _starts[bar]) / (_starts[bar + 1] - _starts[bar]);
    }

    /// <summary>The index of the current bar; negative before the first.</summary>
    public int SecondsToClockIndex(float seconds)
    {
        var next = 0;
        while (next < _starts.Count && _starts[next] <= seconds)
            next++;
        return next - 1;
    }

    public float MeasuresToSeconds(float measures)
    {
        if (measures < 0)
            return 0;
        var bar = (int)measures;
        return bar >= End ? _starts[End] : _starts[bar] + (measures - bar) * (_starts[bar + 1] - _starts[bar]);
    }
}
