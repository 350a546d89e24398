using Tirro.Model;

namespace Tirro.PlayAlong;

/// <summary>How well the learner has played a chord in the last weeks, in all songs.</summary>
internal static class ChordWeeks
{
    private const int Weeks = 5;

    /// <summary>The present week comes last. Shares are from 0 to 1; a week without the chord has none.</summary>
    public static IReadOnlyList<(int Week, float? Share)> Of(ChordHistoryData history, string chord, DateTime now)
    {
        List<(int, float?)> weeks = [];
        for (var i = Weeks - 1; i >= 0; i--)
        {
            var day = now.AddDays(-7 * i);
            var (heard, due) = (0, 0);
            foreach (var played in history.HistoryDatapoints.Where(played => IsSameWeek(played.timeStamp, day)))
                if (Array.IndexOf(played.labels, chord) is >= 0 and var place)
                    (heard, due) = (heard + played.repetitions[place], due + played.totalChords[place]);
            weeks.Add((ChordHistoryData.GetWeekOfYear(day), due > 0 ? (float)heard / due : null));
        }

        return weeks;
    }

    private static bool IsSameWeek(DateTime a, DateTime b) =>
        Math.Abs((a - b).TotalDays) < 7 && ChordHistoryData.GetWeekOfYear(a) == ChordHistoryData.GetWeekOfYear(b);
}
