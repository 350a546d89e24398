using System.Runtime.InteropServices;
using Tirro.Model;

namespace Tirro.Shell;

/// <summary>Summarises what the learner has done on a day.</summary>
/// <param name="CountedEvents">The number of events that count towards the daily goal.</param>
/// <param name="Subtypes">The subtypes of all events, with a bit for each.</param>
/// <param name="CountedSubtypes">The subtypes of the events that count towards the daily goal.</param>
internal readonly record struct PracticeDay(int CountedEvents, long Subtypes, long CountedSubtypes)
{
    /// <param name="isCounted">Whether only events that count towards the daily goal are asked for.</param>
    public bool Has(ProgressionSubtype subtype, bool isCounted) =>
        ((isCounted ? CountedSubtypes : Subtypes) & GetBit(subtype)) != 0;

    public PracticeDay With(ProgressionEvent progressionEvent)
    {
        var subtype = GetBit(progressionEvent.progressionSubtype);
        return progressionEvent.streakItem
            ? new(CountedEvents + 1, Subtypes | subtype, CountedSubtypes | subtype)
            : this with { Subtypes = Subtypes | subtype };
    }

    private static long GetBit(ProgressionSubtype subtype) => 1L << (int)subtype;
}

/// <summary>What the learner has done, by calendar day. A record may hold years, so only events added since the last
/// call are sorted in.</summary>
internal sealed class PracticeHistory
{
    private readonly Dictionary<DateTime, PracticeDay> _days = [];
    private IAssocable<string, ProgressionEvent>? _events;
    private TimeZoneInfo _zone = TimeZoneInfo.Utc;

    /// <summary>The days with an event that counts towards the daily goal.</summary>
    public IEnumerable<DateTime> DaysWithCountedEvents =>
        _days.Where(static day => day.Value.CountedEvents > 0).Select(static day => day.Key);

    public PracticeDay this[DateTime day] => _days.GetValueOrDefault(day);

    /// <summary>Returns the history of these events. All callers share one object, which is updated.</summary>
    public static PracticeHistory ForEvents(IAssocable<string, ProgressionEvent> events)
    {
        var days = Stage.GetState<PracticeHistory>();
        days.Update(events);
        return days;
    }

    private void Update(IAssocable<string, ProgressionEvent> events)
    {
        var zone = Stage.Running.Clock.Zone;
        if (zone.Equals(_zone) && FindAddedEvents(_events, events) is { } added)
        {
            Add(added);
        }
        else
        {
            // In another time zone, events fall on other days.
            _zone = zone;
            _days.Clear();
            Add(events.Values);
        }

        _events = events;
    }

    /// <summary>The events that are new in the record, or null if others were changed or removed.</summary>
    private static List<ProgressionEvent>? FindAddedEvents(
        IAssocable<string, ProgressionEvent>? previous, IAssocable<string, ProgressionEvent> events)
    {
        if (ReferenceEquals(previous, events))
            return [];
        if (previous is null || !EventTable.HaveSameTable(previous, events))
            return null;
        List<ProgressionEvent> added = [];
        foreach (var (key, newEvent) in events.Changes(previous))
        {
            if (newEvent is null || previous.ContainsKey(key))
                return null;
            else
                added.Add(newEvent.Value);
        }

        return added;
    }

    private void Add(IEnumerable<ProgressionEvent> events)
    {
        foreach (var progressionEvent in Progression.SetToLocalTime(events))
        {
            // An event without a time belongs to no day.
            if (progressionEvent.Timestamp == default)
                continue;
            ref var practiceDay = ref CollectionsMarshal.GetValueRefOrAddDefault(
                _days, progressionEvent.Timestamp.Date, out _);
            practiceDay = practiceDay.With(progressionEvent);
        }
    }
}
