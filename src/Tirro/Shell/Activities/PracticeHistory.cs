using System.Runtime.InteropServices;
using Tirro.Model;

namespace Tirro.Learning;

using Orvo.Core;

/// <summary>Summarises what the learner has done on a day.</summary>
/// <param name="CountedEvents">The number of events that count towards the day's goal.</param>
/// <param name="Subtypes">The subtypes of all events, with a bit for each.</param>
/// <param name="CountedSubtypes">The subtypes of the events that count towards the day's goal.</param>
internal readonly record struct PracticeDay(int CountedEvents, long Subtypes, long CountedSubtypes)
{
    /// <param name="isCounted">Whether only events that count towards the day's goal are asked for.</param>
    public bool Has(ProgressionSubtype kind, bool isCounted) =>
        ((isCounted ? CountedSubtypes : Subtypes) & BitOf(kind)) != 0;

    public PracticeDay With(ProgressionEvent done)
    {
        var kind = BitOf(done.progressionSubtype);
        return done.streakItem
            ? new(CountedEvents + 1, Subtypes | kind, CountedSubtypes | kind)
            : this with { Subtypes = Subtypes | kind };
    }

    private static long BitOf(ProgressionSubtype kind) => 1L << (int)kind;
}

/// <summary>What the learner has done, by calendar day. A record may hold years, so only events added since the last
/// call are sorted in.</summary>
internal sealed class PracticeHistory
{
    private readonly Dictionary<DateTime, PracticeDay> _days = [];
    private IAssocable<string, ProgressionEvent>? _events;
    private TimeZoneInfo _zone = TimeZoneInfo.Utc;

    /// <summary>The days with an event that counts towards the day's goal.</summary>
    public IEnumerable<DateTime> Played =>
        _days.Where(static day => day.Value.CountedEvents > 0).Select(static day => day.Key);

    public PracticeDay this[DateTime day] => _days.GetValueOrDefault(day);

    public static PracticeHistory Of(IAssocable<string, ProgressionEvent> events)
    {
        var days = Stage.GetState<PracticeHistory>();
        days.Follow(events);
        return days;
    }

    private void Follow(IAssocable<string, ProgressionEvent> events)
    {
        var zone = Stage.Running.Clock.Zone;
        if (zone.Equals(_zone) && AddedSince(_events, events) is { } added)
        {
            added.ForEach(Add);
        }
        else
        {
            // In another time zone, events fall on other days.
            _zone = zone;
            _days.Clear();
            foreach (var done in events.Values)
                Add(done);
        }

        _events = events;
    }

    /// <summary>The events that are new in the record, or null if others were changed or removed.</summary>
    private static List<ProgressionEvent>? AddedSince(
        IAssocable<string, ProgressionEvent>? former, IAssocable<string, ProgressionEvent> events)
    {
        if (ReferenceEquals(former, events))
            return [];
        if (former is null || !EventTable.ShareBlocks(former, events))
            return null;
        List<ProgressionEvent> added = [];
        foreach (var (key, present) in events.Changes(former))
        {
            if (present is null || former.ContainsKey(key))
                return null;
            else
                added.Add(present.Value);
        }

        return added;
    }

    private void Add(ProgressionEvent done)
    {
        // An event without a time belongs to no day.
        if (done.Timestamp == default)
            return;
        var day = TimeZoneInfo.ConvertTime(new DateTimeOffset(done.Timestamp), _zone).Date;
        ref var known = ref CollectionsMarshal.GetValueRefOrAddDefault(_days, day, out _);
        known = known.With(done);
    }
}
