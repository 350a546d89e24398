using Tirro.Model;

namespace Tirro.Learning;

using Orvo.Core;

/// <summary>What the learner has done, by the days of their calendar. A record may hold years: only what has changed in
/// it is sorted in.</summary>
internal sealed class PracticeDays
{
    private readonly Dictionary<DateTime, List<ProgressionEvent>> _days = [];
    private IAssocable<string, ProgressionEvent> _events = PersistentTrie<string, ProgressionEvent>.Empty();
    private TimeZoneInfo? _zone;

    /// <summary>On which something was done that counts.</summary>
    public IEnumerable<DateTime> Played =>
        _days.Where(static day => day.Value.Exists(static done => done.streakItem)).Select(static day => day.Key);

    public IReadOnlyList<ProgressionEvent> this[DateTime day] => _days.GetValueOrDefault(day) ?? [];

    public static PracticeDays Of(IAssocable<string, ProgressionEvent> events)
    {
        var days = Stage.Of<PracticeDays>();
        days.Follow(events);
        return days;
    }

    private void Follow(IAssocable<string, ProgressionEvent> events)
    {
        var zone = Stage.Running.Clock.Zone;
        if (!zone.Equals(_zone))
        {
            // Who travels has other days.
            _days.Clear();
            (_zone, _events) = (zone, PersistentTrie<string, ProgressionEvent>.Empty());
        }

        foreach (var (key, present) in events.Changes(_events))
        {
            if (_events.TryGetValue(key, out var former))
                Remove(former);
            if (present?.Value is { } done)
                Add(done);
        }

        _events = events;
    }

    private void Add(ProgressionEvent done)
    {
        var day = DateOf(done);
        if (_days.TryGetValue(day, out var others))
            others.Add(done);
        else
            _days[day] = [done];
    }

    private void Remove(ProgressionEvent done)
    {
        var day = DateOf(done);
        if (_days[day] is var others && others.Remove(done) && others.Count == 0)
            _days.Remove(day);
    }

    /// <summary>Events keep the instant, wherever the learner is by now.</summary>
    private DateTime DateOf(ProgressionEvent done) =>
        TimeZoneInfo.ConvertTime(new DateTimeOffset(done.Timestamp), _zone!).Date;
}
