/*
 * Builds a card with a centred stack of text lines over a gradient. Build picks one of two stacks:
 * the count lines if the latest result has any right chord, otherwise a heading and a hint that
 * depend on whether earlier results had one and whether there are results at all.
 */
using Tirro.Model;
using Tirro.UI;

namespace Tirro.PlayAlong;

/// <summary>Shows how many chords of a song were right the last time it was played.</summary>
internal static class ResultScreenHintCard
{
    private const float Height = 176;
    /// <summary>
    /// Shared by the mask and the background, so the ornament is cut off along the same corners.
    /// </summary>
    private const float Radius = 24;

    /// <summary>Builds the card from the latest results of the song, of which the last one comes first.</summary>
    public static SceneObject Build(IReadOnlyList<ChordHistoryDatapoint> results) => new SceneObject("This song")
    {
        new LayoutElement { Preferred = new(-1, Height) }, new Mask { Radius = Radius },
        new RoundedImage { Radius = Radius, Gradient = Theme.Gradient("songs gradient") },
        new SceneObject("Ornament") { Anchored.Middle(0, 0) }.With(Parts.Waves(40, 1.1f, 8, 0.12f)),
        BuildLine("This song", "Overline", 22),
    }.With(results is [var last, ..] && last.repetitions.Sum() > 0
        ? BuildCountLines(last, results.ElementAtOrDefault(1)) :
    [
        BuildLine(
            results.Any(static played => played.repetitions.Sum() > 0) ? "No chords this time" : "No chords yet",
            "Heading 1", 56, 36),
        BuildLine(results.Count == 0
            ? "Play it to the end with your headphones on."
            : "Play it again and see how each chord goes.", "Caption 1", 104),
    ]);

    private static IEnumerable<SceneObject> BuildCountLines(ChordHistoryDatapoint last, ChordHistoryDatapoint previous)
    {
        // Sums over the chords of the song, so 3, 0 and 5 repetitions count as 8.
        var heard = last.repetitions.Sum();
        yield return BuildLine($"{heard}", "Number 1", 38, 66);
        yield return BuildLine(
            $"{(heard == 1 ? "chord" : "chords")} right out of {last.totalChords.Sum()}", "Title 2", 102);
        // Only a gain is mentioned: 12 after 9 adds "3 more than last time", while an equal or
        // lower count, or a previous result without repetitions, adds nothing.
        if (previous.repetitions is { } earlier && heard > earlier.Sum())
            yield return BuildLine($"{heard - earlier.Sum()} more than last time", "Caption 1", 130);
    }

    private static SceneObject BuildLine(string text, string style, float y, float height = 24) =>
        Parts.Text(text, style, Anchored.Top(height, y), "white/default", HorizontalAlignment.Center);
}
