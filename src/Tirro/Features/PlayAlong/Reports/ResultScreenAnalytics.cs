using Orvo.Remoting.Analytics;
using Tirro.Events.Karaoke;

namespace Tirro.PlayAlong;

internal static class ResultScreenAnalytics
{
    public static void OnResultScreenChordEvent(string chords, string songId) =>
        Analytics.Track(new ResultScreenChordEvent { Chords = chords, SongId = songId });
}
