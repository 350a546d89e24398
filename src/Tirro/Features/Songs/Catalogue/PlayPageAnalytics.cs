/*
 * Wraps each choice of a chord, genre, vocal mode or sort mode in an event type of its own and
 * passes it to Analytics.Track, with the chosen value as text in the event's Value field.
 */
using Orvo.Remoting.Analytics;

namespace Tirro.Songs;

/// <summary>Reports how learners search for songs.</summary>
internal static class PlayPageAnalytics
{
    /// <summary>
    /// ChordFilter calls this only when a chord is switched on, so switching one off reports
    /// nothing here.
    /// </summary>
    public static void OnSetChordFilters(string chord) => Analytics.Track(new ChordFilterSetEvent { Value = chord });

    public static void OnSetGenreFilters(string genre) => Analytics.Track(new GenreFilterSetEvent { Value = genre });

    public static void OnSetVocalMode(string mode) => Analytics.Track(new VocalModeSetEvent { Value = mode });

    public static void OnSetSortMode(string mode) => Analytics.Track(new SortingModeSetEvent { Value = mode });
}

[Description("Event is triggered when a chord filter is set on the play page")]
internal sealed class ChordFilterSetEvent : ITypedEvent
{
    /// <summary>
    /// Starts as an empty string, so it isn't null even if an event is created without a value.
    /// </summary>
    public string Value = "";
}

[Description("Event is triggered when a genre filter is set on the play page")]
internal sealed class GenreFilterSetEvent : ITypedEvent
{
    public string Value = "";
}

[Description("Event is triggered when vocal mode is changed on the play page")]
internal sealed class VocalModeSetEvent : ITypedEvent
{
    public string Value = "";
}

[Description("Event is triggered when sort mode is changed on the play page")]
internal sealed class SortingModeSetEvent : ITypedEvent
{
    public string Value = "";
}
