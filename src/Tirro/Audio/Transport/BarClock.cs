namespace Modules.Content.Music;

/// <summary>Converts between the seconds of a song and its measures.</summary>
internal sealed class BarClock(SongStructure structure)
{
    /// <summary>What a recording may go on after the last bar.</summary>
    private const float MaxTailSeconds = 2;

    private List<float> _bars = [.. structure.Clock];

    /// <summary>The measure at which the song proper begins.</summary>
    public int Start => structure.SongStartBarIndex;

    public int End => _bars.Count - 1;

    /// <summary>Adds bars as long as the last one, up to the end of the recording.</summary>
    public void InitClockArray(float seconds)
    {
        _bars = [.. structure.Clock];
        if (_bars is not [.., var before, var last] || last <= before)
            return;
        var end = last;
        while (seconds - MaxTailSeconds > end)
        {
            end += last - before;
            _bars.Add(end);
        }
    }

    /// <summary>Before the first bar is 0, after the last is the end.</summary>
    public float SecondsToMeasures(float seconds)
    {
        var bar = SecondsToClockIndex(seconds);
        if (bar < 0)
            return 0;
        return bar >= End ? End : bar + (seconds - _bars[bar]) / (_bars[bar + 1] - _bars[bar]);
    }

    /// <summary>The bar that has begun last; below 0 before the first.</summary>
    public int SecondsToClockIndex(float seconds)
    {
        var next = 0;
        while (next < _bars.Count && _bars[next] <= seconds)
            next++;
        return next - 1;
    }

    public float MeasuresToSeconds(float measures)
    {
        if (measures < 0)
            return 0;
        var bar = (int)measures;
        return bar >= End ? _bars[End] : _bars[bar] + (measures - bar) * (_bars[bar + 1] - _bars[bar]);
    }
}
