namespace Tirro.UI;

/// <summary>Builds pictures from an icon, a gradient and an ornament.</summary>
internal static class Pictures
{
    /// <summary>Builds the picture of a song, in the colours of its first two chords.</summary>
    public static SceneObject Song(RectNode rect, string icon, string firstChord, string secondChord) =>
        Song(rect, icon, Theme.ChordColour(firstChord), Theme.ChordColour(secondChord));

    public static SceneObject Song(RectNode rect, string icon, Colour first, Colour second, float radius = 12)
    {
        Gradient colours = new(first, second, 45);
        var size = rect.SizeDelta;
        // A wide picture has more space for the icon.
        var iconSize = size.Y * (size.X > size.Y ? 0.6f : 0.5f);
        return Build(rect, colours, radius, Parts.Arcs(size.X, size.Y, Math.Min(size.X / 2, size.Y), 0.38f))
            .With(Parts.Icon(icon, Anchored.Middle(iconSize, iconSize), "text-primary"));
    }

    /// <summary>Builds a picture with a white icon, and waves that spread from a corner.</summary>
    /// <param name="waveCorner">The corner of the ornament: 1 for the lower right, 2 for the upper left, 3 for the
    /// upper right, 4 for the lower left, and 0 for no ornament.</param>
    public static SceneObject Tile(RectNode rect, string icon, string gradient, int waveCorner = 1)
    {
        var size = rect.SizeDelta;
        return Build(rect, Theme.Gradient(gradient), 14, waveCorner is > 0 and <= 4 ? BuildWave(size, waveCorner) : [])
            .With(Parts.Icon(icon, Anchored.Middle(size.Y / 2, size.Y / 2), "white/default"));
    }

    /// <summary>Builds a medal, for achievements and introductions.</summary>
    public static SceneObject Medal(RectNode rect, string? icon, string gradient)
    {
        var size = rect.SizeDelta.X;
        return new SceneObject("Medal")
        {
            rect, new RoundedImage { Radius = CornerRadius.Capsule, Gradient = Theme.Gradient(gradient) },
        }.With(Parts.Rosette(size / 2, size / 2, size, 0.33f, (0.49f, 0.045f), (0.375f, 0.012f), (0.3f, 0.045f)))
            .With(icon is null ? [] : [Parts.Icon(icon, Anchored.Middle(size * 0.62f, size * 0.62f), "text-primary")]);
    }

    /// <summary>Builds a small medal, with a white icon and a ring.</summary>
    public static SceneObject SmallMedal(RectNode rect, string icon, string gradient)
    {
        var size = rect.SizeDelta.X;
        return new("Medal")
        {
            rect, new RoundedImage { Radius = CornerRadius.Capsule, Gradient = Theme.Gradient(gradient) },
            new SceneObject("Ring") { RectNode.Fill(2), new RoundedImage { Radius = CornerRadius.Capsule } },
            new SceneObject("Disc")
            {
                RectNode.Fill(5),
                new RoundedImage { Radius = CornerRadius.Capsule, Gradient = Theme.Gradient(gradient) },
            },
            Parts.Icon(icon, Anchored.Middle(size * 0.42f, size * 0.42f), "white/default"),
        };
    }

    /// <summary>Builds the picture above the text of an empty list.</summary>
    public static SceneObject Empty(string icon) => new("Picture")
    {
        new RectNode { Anchor = new(0.5f, 1), Position = new(0, -62), SizeDelta = new(84) },
        new RoundedImage { Radius = CornerRadius.Capsule, Colour = Theme.Colour("coral/100") },
        Parts.Icon(icon, Anchored.Middle(40, 40), "coral/500"),
    };

    private static IEnumerable<SceneObject> BuildWave(Vector2 size, int corner) => Parts.Arcs(
        corner is 1 or 3 ? size.X : 0, corner is 1 or 4 ? size.Y : 0, size.Y / 2, 0.2f);

    private static SceneObject Build(
        RectNode rect, Gradient colours, float radius, IEnumerable<SceneObject> ornament) =>
        new SceneObject("Picture")
        {
            rect, new LayoutElement { Preferred = rect.SizeDelta },
            new RoundedImage { Gradient = colours, Radius = radius }, new Mask { Radius = radius },
        }.With(ornament);
}
