using Tirro.Model;

namespace Tirro.PlayAlong;

/// <summary>How well the learner has played a chord in the last weeks, in all songs.</summary>
/// <param name="Name">The name of the chord.</param>
/// <param name="Weeks">For each week the share of the times that the chord was heard, from 0 to 1; null in a week
/// without the chord. The current week comes last.</param>
internal sealed record ChordResultDetail(string Name, params IReadOnlyList<float?> Weeks)
{
    private const int WeekCount = 5;

    /// <summary>Sums up the history of a chord by weeks.</summary>
    /// <param name="history">The results of all songs.</param>
    /// <param name="chord">The name of the chord.</param>
    /// <param name="now">In UTC, like the history.</param>
    /// <param name="zone">The learner's time zone, in which weeks begin.</param>
    public static ChordResultDetail Of(ChordHistoryData history, string chord, DateTime now, TimeZoneInfo zone)
    {
        // Filters once, since the history may cover years.
        List<ChordHistoryDatapoint> recent =
            [.. history.HistoryDatapoints.Where(played => (now - played.timeStamp).TotalDays < 7 * (WeekCount + 1))];
        List<float?> weeks = [];
        for (var i = WeekCount - 1; i >= 0; i--)
        {
            var monday = MondayOf(ToLocal(now)).AddDays(-7 * i);
            var heard = 0;
            var due = 0;
            foreach (var played in recent.Where(played => MondayOf(ToLocal(played.timeStamp)) == monday))
            {
                if (Array.IndexOf(played.labels, chord) is >= 0 and var index)
                {
                    heard += played.repetitions[index];
                    due += played.totalChords[index];
                }
            }

            weeks.Add(due > 0 ? (float)heard / due : null);
        }

        return new(chord, weeks);

        DateTime ToLocal(DateTime time) =>
            TimeZoneInfo.ConvertTimeFromUtc(DateTime.SpecifyKind(time, DateTimeKind.Utc), zone);
    }

    private static DateTime MondayOf(DateTime time) => time.Date.AddDays(-((int)time.DayOfWeek + 6) % 7);
}
