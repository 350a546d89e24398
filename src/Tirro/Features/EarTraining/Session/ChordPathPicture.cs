using Tirro.UI;

namespace Tirro.EarTraining;

/// <summary>Builds the picture above an explanation: its chords along a path. The home chord is low, and chords that
/// lead back to it are high.</summary>
internal static class ChordPathPicture
{
    private const float Width = 332;
    private const float Height = WavePicture.Height;
    private const float ChordSize = 56;
    private const float BackgroundAlpha = 0.14f;

    /// <summary>The height of the home chord above the lower edge.</summary>
    private const float HomeY = 57;

    /// <summary>The height of all other chords.</summary>
    private const float AwayY = 131;

    /// <summary>A chord in C for each degree of a key. It gives the degree its colour.</summary>
    private static readonly Dictionary<string, string> ChordByDegree = new()
    {
        ["I"] = "C", ["ii"] = "D", ["iii"] = "E", ["IV"] = "F", ["V"] = "G", ["vi"] = "A",
    };

    /// <summary>Builds the picture, or returns null if the explanation has no chords to hear.</summary>
    public static SceneObject? Build(Colour colour, EarTrainingExplainer explainer)
    {
        var chordLists = explainer.Elements.SelectMany(static element => element.Children ?? [])
            .Select(static bubble => (bubble.Text ?? "").Split(", "))
            .Where(static names => names.All(IsChord)).ToArray();
        // The last example has what is new. Examples in other keys are alike.
        var longest = chordLists.Where(names => names[0] == chordLists[0][0])
            .OrderBy(static names => names.Length).LastOrDefault();
        if (longest is null)
            return null;
        List<string> names = [.. longest.Length > 1 ? longest : chordLists.SelectMany(static chords => chords)];
        var home = ChordByDegree.ContainsKey(names[0]) ? "I" : names[0];
        if (names[0] != home)
            names.Insert(0, home);
        if (names.Count < 3)
            names.Add(home);
        return BuildPath(colour, names, home);
    }

    private static bool IsChord(string name) => ChordByDegree.ContainsKey(name) || ChordWords.ChordIn(name) == name;

    private static SceneObject BuildPath(Colour colour, List<string> names, string home)
    {
        Vector2[] points = [.. names.Select((name, i) => new Vector2(
            Width * (i + 0.5f) / names.Count, name == home ? HomeY : AwayY))];
        var size = Math.Min(ChordSize, Width / names.Count - 6);
        return new("Path")
        {
            new LayoutElement { Preferred = new(-1, Height) }, new Mask { Radius = Cards.Radius },
            new RoundedImage { Radius = Cards.Radius, Colour = colour.WithAlpha(BackgroundAlpha) },
            new SceneObject("Arcs") { new RectNode { Anchor = new(1, 0), SizeDelta = Vector2.Zero } }
                .With(Parts.Arcs(0, 0, Height * 0.6f, 0.5f)),
            new SceneObject("Curve")
            {
                Anchored.Middle(Width, Height),
                new Line { Points = points, IsSmooth = true, Thickness = 22, Colour = Colour.White },
                new SceneObject("Steps")
                {
                    RectNode.Fill(),
                    new Line { Points = points, IsSmooth = true, Thickness = 5, DotSpacing = 13, Colour = colour },
                },
            }.With(names.Select((name, i) => BuildChord(
                name, points[i], size, name != home ? "away" : i == 0 ? "home" : "home again"))),
        };
    }

    private static SceneObject BuildChord(string name, Vector2 position, float size, string caption) => new(name)
    {
        new RectNode { Anchor = Vector2.Zero, Position = position, SizeDelta = new(size) },
        new RoundedImage
        {
            Radius = CornerRadius.Capsule, Border = 2, BorderColour = Theme.Colour("chord-outline"),
            Colour = Theme.ChordColour(ChordByDegree.GetValueOrDefault(name, name)), Shadow = Theme.Elevation("1"),
        },
        Parts.Text(
            ChordWords.ToPrintedSigns(name), "Chord 2", RectNode.Fill(), null, HorizontalAlignment.Center,
            VerticalAlignment.Middle),
        Parts.Text(
            caption, "Caption 1", Anchored.Middle(size + 26, 18, 0, -size / 2 - 13),
            "text-primary", HorizontalAlignment.Center),
    };
}
