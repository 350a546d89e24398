using Modules.Audio.Chords;
using Tirro.Model;
using Tirro.Tuner;
using Tirro.UI;

namespace Tirro.PlayAlong;

/// <summary>Advice on the chords that the learner has just played.</summary>
internal static class ChordAdvice
{
    /// <summary>A chord that was heard at least this share of the times needs no more practice.</summary>
    private const float MinLearnedShare = 0.85f;

    /// <summary>A chord that was heard at least this share of the times is nearly learned.</summary>
    private const float MinNearlyLearnedShare = 0.5f;

    /// <summary>A chord is called behind the others if its share is lower than the best one by more than
    /// this.</summary>
    private const float MinLagBehindBest = 0.1f;

    private const string TunerUrl = "tune/?navigate_back=True";

    /// <summary>Added to the end of a result if the room was loud.</summary>
    public const string LoudRoomNote = ". It was loud, so we may have missed some.";

    /// <summary>The advice after a song in which strums were heard, but no chord: the tuning may be wrong.</summary>
    public static (string Text, string Url) TuningAdvice { get; } =
        ("Is your ukulele in tune? Check it, and play it once more.", TunerUrl);

    /// <summary>Converts a result to stars, from 0 to 3.</summary>
    /// <param name="heard">The number of chords that were heard.</param>
    /// <param name="due">The number of chords that were to be played. If it is 0, the result is 3 stars.</param>
    public static int StarsFor(int heard, int due) => ((float)heard / due) switch
    {
        0 => 0,
        < MinNearlyLearnedShare => 1,
        < MinLearnedShare => 2,
        _ => Stars.MaxCount,
    };

    /// <summary>Explains why no chord has counted, and advises what helps. It is shown instead of all other
    /// advice.</summary>
    /// <param name="fault">What was wrong with most strums; null if nothing stands out.</param>
    /// <param name="played">The chords of the song.</param>
    /// <returns>Null if nothing stands out. The advice is null if no page helps.</returns>
    public static (string Summary, (string Text, string Url)? Advice)? ExplainFailure(
        StrumResult? fault, IEnumerable<string> played)
    {
        if (fault is not { } mainFault)
            return null;
        var stringName = ChordNames.GetPrintedName(NoteNames.LetterOf(mainFault.StringNote));
        string[] chords = [.. played.Take(2)];
        var slowly = $"Practise {string.Join(" and ", chords.Select(ChordNames.GetPrintedName))} slowly";
        // Each chord comes twice, so that the change back is practised, too.
        var practice = $"practice/chord?chords={Uri.EscapeDataString(string.Join(',', [.. chords, .. chords]))}";
        return mainFault.Fault switch
        {
            StrumFault.StringOutOfTune when mainFault.StringNote > 0 => (
                $"The {stringName} string is out of tune, so no chord could count.",
                ($"The {stringName} string has moved. Tune it, and play it once more.", TunerUrl)),
            StrumFault.OutOfTune or StrumFault.StringOutOfTune => (
                "Your ukulele is out of tune, so no chord could count.",
                ("Your strings have moved. Tune them, and play it once more.", TunerUrl)),
            StrumFault.OtherG => (
                "Your G string sounds an octave away from the tuning you chose.",
                (TunerAdvice.AskForG(mainFault.StringNote) + ", and play it once more.", TuningSettingsPage.PageUrl)),
            StrumFault.OpenStrings => (
                "We heard open strings. Press the dots, and your chords will count.",
                ($"{slowly}. Then play it once more.", practice)),
            StrumFault.QuietString => (
                $"The {stringName} string was quiet, so no chord could count.",
                ($"{slowly}, until the {stringName} string rings.", practice)),
            StrumFault.Noise => ("It was too loud around you to hear your chords. Headphones help.", null),
            _ => null,
        };
    }

    /// <summary>Advises to practise the change to the chord that went worst. It returns null if all chords went well,
    /// or none was heard.</summary>
    /// <param name="played">How often each chord was due, and how often it was heard.</param>
    /// <param name="chordsInOrder">The chords of the song from the first bar to the last.</param>
    public static (string Text, string Url)? SuggestPractice(
        ChordHistoryDatapoint played, IReadOnlyList<string> chordsInOrder)
    {
        var (chord, share) = played.labels.Zip(played.percentages).MinBy(static chord => chord.Second);
        if (played.repetitions.Sum() == 0 || share >= MinLearnedShare ||
            FindUsualPrevious(chord, chordsInOrder.Where(played.labels.Contains)) is not { } previous)
        {
            return null;
        }

        var minute = $"A minute of {ChordNames.GetPrintedName(previous)} to {ChordNames.GetPrintedName(chord)} changes";
        var text = share switch
        {
            // The learner may have paused. That says nothing about this chord.
            _ when share >= played.percentages.Max() - MinLagBehindBest => $"{minute} will help.",
            >= MinNearlyLearnedShare =>
                $"{ChordNames.GetPrintedName(chord)} is nearly there. {minute} would settle it.",
            _ => $"{ChordNames.GetPrintedName(chord)} needs a little more time. {minute} will help.",
        };
        return (text, $"practice/chordminute?chords={Uri.EscapeDataString($"{previous},{chord}")}");
    }

    /// <summary>Explains the chart of the last weeks, and names the chord that is behind the others.</summary>
    public static string ExplainWeeks(IReadOnlyList<ChordResultDetail> chords)
    {
        const string guide = "Each line is one chord over the last five weeks";
        var latest = chords
            .Select(static chord => (chord.Name, Share: chord.Weeks.LastOrDefault(static week => week.Share > 0).Share))
            .Where(static chord => chord.Share is not null).OrderBy(static chord => chord.Share).ToList();
        return latest is [var weakest, .., var best]
            && weakest.Share < Math.Min(MinLearnedShare, best.Share!.Value - MinLagBehindBest)
            ? $"{guide}. Play {ChordNames.GetPrintedName(weakest.Name)} a little more and it will catch up."
            : guide + ", in all the songs that you play.";
    }

    /// <summary>Finds the chord that comes before this one most often; null if there is none.</summary>
    private static string? FindUsualPrevious(string chord, IEnumerable<string> chords) => chords.Zip(chords.Skip(1))
        .Where(change => change.Second == chord && change.First != chord).CountBy(static change => change.First)
        .OrderByDescending(static before => before.Value).Select(static before => before.Key).FirstOrDefault();
}
