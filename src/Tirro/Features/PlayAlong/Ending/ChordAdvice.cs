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

    /// <summary>A chord needs practice only if it was missed at least this often, since a single time may be
    /// chance.</summary>
    private const int MinMisses = 2;

    private const string TunerUrl = "tune/?navigate_back=True";

    public const string DrownedSummary = "It was too loud around you to hear your chords. Headphones help.";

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

    /// <summary>Returns a note that is added to the number of chords if some may be missing, or null.</summary>
    /// <param name="gap">Why they may be missing.</param>
    /// <param name="isComplete">Whether all chords that could be heard were right.</param>
    public static string? ExplainGap(HearingGap gap, bool isComplete) => gap switch
    {
        HearingGap.Microphone => ". We couldn't listen to the others.",
        HearingGap.Song => ". It was too loud to hear the others. Headphones help.",
        HearingGap.Noise when !isComplete => ". It was loud, so we may have missed some.",
        _ => null,
    };

    /// <summary>Advises to practise the first chords without a song. That exercise also notices strings that are out of
    /// tune.</summary>
    /// <param name="chords">The chords of the song.</param>
    /// <param name="goal">What to do after that, or until when to practise.</param>
    public static (string Text, string Url) PractiseSlowly(
        IEnumerable<string> chords, string goal = ". Then play it once more.")
    {
        string[] first = [.. chords.Take(2)];
        return ($"Practise {string.Join(" and ", first.Select(ChordNames.GetPrintedName))} slowly{goal}",
            // Each chord comes twice, so that the change back is practised, too.
            $"practice/chord?chords={Uri.EscapeDataString(string.Join(',', [.. first, .. first]))}");
    }

    /// <summary>Explains why hardly a chord has counted, and advises what helps. It is shown instead of all other
    /// advice.</summary>
    /// <param name="fault">What was wrong with most strums; null if nothing stands out.</param>
    /// <param name="chords">The chords of the song.</param>
    /// <returns>Null if nothing stands out. The advice is null if no page helps.</returns>
    public static (string Summary, (string Text, string Url)? Advice)? ExplainFailure(
        StrumResult? fault, IEnumerable<string> chords)
    {
        if (fault is not { } mainFault)
            return null;
        var stringName = ChordNames.GetPrintedName(NoteNames.LetterOf(mainFault.StringNote));
        return mainFault.Fault switch
        {
            StrumFault.StringOutOfTune when mainFault.StringNote > 0 => (
                $"The {stringName} string is out of tune, so hardly a chord could count.",
                ($"The {stringName} string has moved. Tune it, and play it once more.", TunerUrl)),
            StrumFault.OutOfTune or StrumFault.StringOutOfTune => (
                "Your ukulele is out of tune, so hardly a chord could count.",
                ("Your strings have moved. Tune them, and play it once more.", TunerUrl)),
            StrumFault.OtherG => (
                "Your G string sounds an octave away from the tuning you chose.",
                (TunerAdvice.AskForG(mainFault.StringNote) + ", and play it once more.", TuningSettingsPage.PageUrl)),
            StrumFault.OpenStrings => (
                "We heard open strings. Press the dots, and your chords will count.",
                PractiseSlowly(chords)),
            StrumFault.QuietString => (
                $"The {stringName} string was quiet, so hardly a chord could count.",
                PractiseSlowly(chords, $", until the {stringName} string rings.")),
            StrumFault.Noise => (DrownedSummary, null),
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
        if (played.repetitions.Sum() == 0)
            return null;
        var (chord, share) = played.labels.Zip(played.percentages)
            .Where((_, i) => played.totalChords[i] - played.repetitions[i] >= MinMisses)
            .OrderBy(static chord => chord.Second).FirstOrDefault();
        if (chord is null || share >= MinLearnedShare ||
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
            .Select(static chord => (chord.Name, Share: chord.Weeks.LastOrDefault(static share => share > 0)))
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
