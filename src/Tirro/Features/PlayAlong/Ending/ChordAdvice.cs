using Tirro.Model;
using Tirro.UI;

namespace Tirro.PlayAlong;

/// What the learner hears about the chords of a song.
internal static class ChordAdvice
{
    private const float Settled = 0.85f;
    private const float Nearly = 0.5f;
    private const float Behind = 0.1f;

    /// As many as somebody would give who has only counted.
    public static int StarsFor(int heard, int due) => ((float)heard / due) switch
    {
        0 => 0,
        < Nearly => 1,
        < Settled => 2,
        _ => Stars.Most,
    };

    /// About the chord that went worst; nothing where all went well, or where none was heard.
    public static string For(ChordHistoryDatapoint played, bool canBeSlower)
    {
        var (chord, share) = played.labels.Zip(played.percentages).MinBy(static chord => chord.Second);
        var round = canBeSlower ? "A slower round" : "Another round";
        return played.repetitions.Sum() == 0 || share >= Settled ? ""
            : share >= Nearly ? $"{ChordNames.Printed(chord)} is nearly there. {round} would settle it."
            : $"{ChordNames.Printed(chord)} needs a little more time. {round} will help.";
    }

    /// Names the chord that lies behind the others.
    public static string ForWeeks(IReadOnlyList<(string Name, IReadOnlyList<(int Week, float? Share)> Weeks)> chords)
    {
        const string guide = "Each line is one chord over the last five weeks";
        var latest = chords
            .Select(static chord => (chord.Name, Share: chord.Weeks.LastOrDefault(static week => week.Share > 0).Share))
            .Where(static chord => chord.Share is not null).OrderBy(static chord => chord.Share).ToList();
        return latest is [var last, .., var best] && last.Share < Math.Min(Settled, best.Share!.Value - Behind)
            ? $"{guide}. Play {ChordNames.Printed(last.Name)} a little more and it will catch up."
            : guide + ", in all the songs that you play.";
    }
}
