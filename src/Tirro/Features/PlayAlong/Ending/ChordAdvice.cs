using Tirro.Model;
using Tirro.UI;

namespace Tirro.PlayAlong;

/// <summary>What the learner hears about the chords of a song.</summary>
internal static class ChordAdvice
{
    private const float Settled = 0.85f;
    private const float Nearly = 0.5f;
    private const float Behind = 0.1f;

    /// <summary>Before all others: nothing else helps an instrument that has sunk.</summary>
    public static (string Words, string Address) Tuning { get; } =
        ("Your strings have moved. Tune them, and play it once more.", "tune/?navigate_back=True");

    /// <summary>As many as somebody would give who has only counted.</summary>
    public static int StarsFor(int heard, int due) => ((float)heard / due) switch
    {
        0 => 0,
        < Nearly => 1,
        < Settled => 2,
        _ => Stars.Most,
    };

    /// <summary>About the chord that went worst, and where the change to it can be practised. Nothing where all went
    /// well, or where none was heard.</summary>
    public static (string Words, string Address)? For(ChordHistoryDatapoint played, IReadOnlyList<string> inOrder)
    {
        var (chord, share) = played.labels.Zip(played.percentages).MinBy(static chord => chord.Second);
        if (played.repetitions.Sum() == 0 || share >= Settled ||
            MostOftenBefore(chord, inOrder.Where(played.labels.Contains)) is not { } before)
            return null;
        var minute = $"A minute of {ChordNames.Printed(before)} to {ChordNames.Printed(chord)} changes";
        return (share >= Nearly
            ? $"{ChordNames.Printed(chord)} is nearly there. {minute} would settle it."
            : $"{ChordNames.Printed(chord)} needs a little more time. {minute} will help.",
            $"practice/chordminute?chords={Uri.EscapeDataString($"{before},{chord}")}");
    }

    /// <summary>Names the chord that lies behind the others.</summary>
    public static string ForWeeks(IReadOnlyList<ChordResultDetail> chords)
    {
        const string guide = "Each line is one chord over the last five weeks";
        var latest = chords
            .Select(static chord => (chord.Name, Share: chord.Weeks.LastOrDefault(static week => week.Share > 0).Share))
            .Where(static chord => chord.Share is not null).OrderBy(static chord => chord.Share).ToList();
        return latest is [var last, .., var best] && last.Share < Math.Min(Settled, best.Share!.Value - Behind)
            ? $"{guide}. Play {ChordNames.Printed(last.Name)} a little more and it will catch up."
            : guide + ", in all the songs that you play.";
    }

    private static string? MostOftenBefore(string chord, IEnumerable<string> inOrder) => inOrder.Zip(inOrder.Skip(1))
        .Where(change => change.Second == chord && change.First != chord).CountBy(static change => change.First)
        .OrderByDescending(static before => before.Value).Select(static before => before.Key).FirstOrDefault();
}
