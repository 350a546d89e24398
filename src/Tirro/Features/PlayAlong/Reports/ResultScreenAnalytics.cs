using Orvo.Remoting.Analytics;
using Tirro.Events.Karaoke;

namespace Tirro.PlayAlong;

/// Reports whose chords the learner looks at.
internal static class ResultScreenAnalytics
{
    public static void OnResultScreenChordEvent(string chords, string songId) =>
        Analytics.Track(new ResultScreenChordEvent { Chords = chords, SongId = songId });
}
