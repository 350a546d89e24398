/*
 * Passes a song's id and its chords, already joined into one string by the caller, to the
 * analytics service.
 */
using Orvo.Remoting.Analytics;
using Tirro.Events.Karaoke;

namespace Tirro.PlayAlong;

/// <summary>Reports which results learners look at.</summary>
internal static class ResultScreenAnalytics
{
    public static void OnResultScreenChordEvent(string chords, string songId) =>
        Analytics.Track(new ResultScreenChordEvent { Chords = chords, SongId = songId });
}
