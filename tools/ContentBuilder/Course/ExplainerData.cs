using System.Globalization;
using System.Text.RegularExpressions;
using Tirro.EarTraining;
using static Tirro.EarTraining.EarTrainingExplainerElementType;

namespace ContentBuilder.Course;

/// <summary>The texts and buttons of an explanation. The topic is named after its title.</summary>
internal sealed partial record ExplainerData(string Title, string Text, params ChordBubble[] Bubbles)
{
    /// <summary>The maximum number of buttons in a single row. More are spread over two.</summary>
    private const int LongestRow = 3;

    public string ImageUrl { get; init; } = "";

    /// <summary>Converts stars around bold and italic words, and hyphens before list items, to tags.</summary>
    public static string PoorMansMarkdown(string input)
    {
        input = Bullet().Replace(input, "<align=left><pos=10>-<indent=30>$1</indent></align>");
        return Italic().Replace(Bold().Replace(input, "<b>$1</b>"), "<i>$1</i>");
    }

    public EarTrainingExplainer GetExplainer(Arranger band)
    {
        List<EarTrainingExplainerElement> elements = [new(Header, Title)];
        if (!string.IsNullOrWhiteSpace(ImageUrl))
            elements.Add(new(EarTrainingExplainerElementType.Image, ImageUrl: ImageUrl));
        elements.Add(new(EarTrainingExplainerElementType.Text, PoorMansMarkdown(Text)));
        var inRow = Bubbles.Length > LongestRow ? (Bubbles.Length + 1) / 2 : LongestRow;
        foreach (var row in Bubbles.Chunk(inRow))
            elements.Add(new(HorizontalList, Children: [.. row.Select(bubble => bubble.GetBubble(band))]));
        return new(elements);
    }

    [GeneratedRegex(@"(?m)^ *-\s+(.*?)$")]
    private static partial Regex Bullet();

    [GeneratedRegex(@"\*\*(.*?)\*\*")]
    private static partial Regex Bold();

    [GeneratedRegex(@"\*(.*?)\*")]
    private static partial Regex Italic();
}

/// <summary>A button that plays music.</summary>
internal sealed record ChordBubble(string Text)
{
    /// <summary>Recordings that are played as a whole.</summary>
    public SampleBank[] Tracks { get; init; } = [];

    /// <summary>Half tones above the root, separated by spaces.</summary>
    public string Melody { get; init; } = "";

    public int[] ChordDegree { get; init; } = [];

    public int Root { get; init; } = 60;

    public EarTrainingExplainerElement GetBubble(Arranger band)
    {
        List<SamplerSequence> layers = [.. Tracks.Select(static bank =>
            new SamplerSequence(bank, [.. bank.SlicesLayout.Select(static slice => slice.Name)]))];
        if (!string.IsNullOrWhiteSpace(Melody))
        {
            layers.Add(band.PickMelodySlices(
                Melody.Split(' ').Select(step => int.Parse(step, CultureInfo.InvariantCulture) + Root)));
        }

        if (ChordDegree.Length > 0)
            layers.AddRange(band.ComposeBackingTrack(Root % 12, ChordDegree, withPercussion: false));
        return new(EarTrainingExplainerElementType.ChordBubble, Text, MusicTrack: layers);
    }
}
