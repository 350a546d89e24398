using Tirro.EarTraining;
using static Tirro.EarTraining.EarTrainingExplainerElementType;

namespace ContentBuilder.Course;

/// <summary>Explains which chord has a certain degree in each key, with a table and a button for each key.</summary>
internal static class RecallExplainer
{
    private const int InFirstRow = 3;

    public static EarTrainingExplainer RecallChordsExplainer(
        Arranger band, int degree, string copy, string? header = null, IReadOnlyList<int>? keys = null)
    {
        var scales = (keys ?? CourseCards.Keys).Select(static key => new Scale(key)).ToArray();
        string[] lines =
        [
            $"<mspace=1em><b><pos=0>I<pos=20%>{Wrap(Scale.Degree(degree))}</b>",
            .. scales.Select(scale => $"<pos=0>{Wrap(scale.ChordName(1))}<pos=20%>{Wrap(scale.ChordName(degree))}"),
        ];
        EarTrainingExplainerElement[] bubbles = [.. scales.Select(scale => new EarTrainingExplainerElement(
            EarTrainingExplainerElementType.ChordBubble, $"{scale.ChordName(1)}, {scale.ChordName(degree)}",
            MusicTrack: band.ComposeBackingTrack(scale.Root, [1, degree, 1], withPercussion: true)))];
        return new([
            new(Header, header ?? $"The {Scale.Degree(degree)} Chord"),
            new(Text, copy),
            new(Text, $"Depending on the key of the song, different chords play the role of {Scale.Degree(degree)}.\n\n"
                + string.Concat(lines.Select(static line => line + "\n"))),
            new(FlexVSpace),
            new(Header, "Tap to listen"),
            new(HorizontalList, Children: [.. bubbles.Take(InFirstRow)]),
            new(HorizontalList, Children: [.. bubbles.Skip(InFirstRow)]),
            new(FlexVSpace),
        ]);
    }

    /// <summary>Exempts names of several letters from the fixed letter width of the table, which would pull them
    /// apart.</summary>
    private static string Wrap(string name) => name.Length < 2 ? name : $"</mspace>{name}<mspace=1em>";
}
