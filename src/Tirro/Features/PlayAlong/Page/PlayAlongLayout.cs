using Tirro.Songs;
using Tirro.UI;

namespace Tirro.PlayAlong;

/// <summary>Lays out the play-along page, for phones in portrait and landscape, and for tablets.</summary>
internal static class PlayAlongLayout
{
    public const float Margin = 20;

    private const float UprightPanelHeight = 171;
    private const float WidePanelHeight = 76;
    private const float TabletPanelHeight = 116;

    /// <summary>The height below the song's bars on an upright phone, for the panel and the switch between
    /// versions.</summary>
    private const float HeightBelowRows = UprightPanelHeight + 81;

    private const float CardWidth = 216;
    private const float TabletCardWidth = 292;

    /// <summary>The height in which the song's bars fade out at both ends of their area, up to the current
    /// chord.</summary>
    private const float FadeHeight = 12;

    /// <summary>On an upright phone, the song's bars reach from the bottom up to this fraction of the height, plus <see
    /// cref="RowsTopOffset"/>. The chords are above.</summary>
    private const float RowsTop = 0.3f;

    /// <summary>The distance from <see cref="RowsTop"/> up to the border, in logical pixels.</summary>
    private const float RowsTopOffset = 232;

    private static readonly Vector2 TopLeft = new(0, 1);

    /// <summary>The y of the song's bars while they scroll, from the upper edge of their area.</summary>
    public static IReadOnlyList<PlaybackBarPositionsConfig> RowPositions { get; } =
    [
        new(LayoutType.Any, new(-290, -159, -51, 80)), new(LayoutType.PhoneLandscapeAny, new(-330, -180, -56, 90)),
        new(LayoutType.TabletAny, new(-610, -324, -100, 120)),
    ];

    public static SceneObject BuildPanel() => BuildSlot(
        new("Panel")
        {
            new RoundedImage { Radius = new(28, 28, 0, 0), Shadow = Theme.Elevation("bar") }, new PageFooter(),
        },
        Anchored.Bottom(UprightPanelHeight), Anchored.Bottom(WidePanelHeight), Anchored.Bottom(TabletPanelHeight));

    public static SceneObject PlaceRows(SceneObject rows) => BuildSlot(rows,
        FractionOfHeight(0, HeightBelowRows, RowsTop, RowsTopOffset, 0),
        Anchored.Inside(CardWidth + Margin, 52, 0, WidePanelHeight + 8),
        Anchored.Inside(TabletCardWidth + 28, 150, 4, TabletPanelHeight + 14)).With(new Mask()).With(
            BuildFade(Anchored.Top(FadeHeight, -1), 90), BuildFade(Anchored.Bottom(FadeHeight, -1), 270));

    public static SceneObject PlaceChords(SceneObject chords) => BuildSlot(chords,
        FractionOfHeight(RowsTop, RowsTopOffset, 1, -100, Margin),
        BuildColumn(Margin, SongTabs.LowWindowBottom + 6, CardWidth, WidePanelHeight + 8),
        BuildColumn(24, 120, TabletCardWidth, TabletPanelHeight + 28));

    public static SceneObject PlaceTitle(SceneObject title) =>
        BuildSlot(title, Anchored.Top(42, 8, 54), Anchored.TopLeft(58, 5, 176, 42), Anchored.TopLeft(72, 14, 290, 44));

    public static SceneObject PlaceMicrophoneButton(SceneObject button) => BuildSlot(button,
        CentredRect(1, 1, -95, -70, 150, 32), CentredRect(1, 1, -229, -26, 150, 32),
        CentredRect(0, 1, 452, -36, 150, 32));

    /// <summary>Lays out the switch between versions. On tablets it stands between the microphone and the heart, and
    /// shrinks with the space there.</summary>
    public static SceneObject PlaceVersions(SceneObject versions)
    {
        versions.Add(new LayoutElement());
        versions.Add(new UIComponentLayoutElementModifier
        {
            LayoutElementConfigs =
            [
                new(LayoutType.Any, new() { Flexible = Vector2.One }),
                new(LayoutType.TabletAny, new() { Preferred = new(440, -1), Flexible = new(0, 1) }),
            ],
        });
        var between = Anchored.Top(44, 14);
        between.SetOffsets(new(539, -58), new(-182, -14));
        return BuildSlot(versions,
            Anchored.Bottom(40, UprightPanelHeight + 29, Margin), CentredRect(0, 1, 405, -26, 330, 40), between).With(
            new HorizontalGroup { Alignment = new(0.5f) });
    }

    public static SceneObject PlaceMenuButton(SceneObject button) =>
        BuildSlot(button, CentredRect(1, 1, -30, -28, 44, 44), CentredRect(1, 1, -36, -26, 44, 44),
            CentredRect(1, 1, -40, -36, 44, 44));

    public static SceneObject PlaceCloseButton(SceneObject close) => BuildSlot(close,
        CentredRect(0, 1, 30, -28, 44, 44), CentredRect(0, 1, 30, -26, 44, 44), CentredRect(0, 1, 40, -36, 44, 44));

    public static SceneObject PlacePlaylist(SceneObject controls) =>
        BuildSlot(controls, Anchored.Top(44, 6, 54), CentredRect(0.62f, 0, 0, WidePanelHeight + 30, 100, 44),
            Anchored.TopLeft(240, 74, 80, 44));

    public static SceneObject PlaceFavouriteButton(SceneObject heart) => BuildSlot(heart,
        CentredRect(0, 0, 46, 91, 44, 44), CentredRect(1, 1, -124, -26, 44, 44), CentredRect(1, 1, -152, -36, 44, 44));

    public static SceneObject PlaceTunerButton(SceneObject tuner) => BuildSlot(tuner,
        CentredRect(1, 0, -46, 91, 44, 44), CentredRect(1, 1, -80, -26, 44, 44), CentredRect(1, 1, -96, -36, 44, 44));

    public static SceneObject PlaceTransport(SceneObject transport) => BuildSlot(transport,
        CentredRect(0.5f, 0, 0, 91, 216, 68), CentredRect(0, 0, 106, 38, 172, 64), CentredRect(0, 0, 140, 58, 208, 68));

    public static SceneObject PlacePosition(SceneObject position) => BuildSlot(position,
        Anchored.Bottom(44, 125, Margin), FractionOfPanel(0, 0.63f, 212, 16, 16),
        FractionOfPanel(0, 0.68f, 284, 36, 0));

    public static SceneObject PlaceTempo(SceneObject tempo) => BuildSlot(tempo,
        Anchored.Bottom(44, 10, Margin), FractionOfPanel(0.63f, 1, 16, 16, Margin),
        FractionOfPanel(0.68f, 1, 34, 36, 32));

    /// <summary>Builds a gradient in front of the song's bars. A mask with soft edges would take several times as long
    /// to draw.</summary>
    private static SceneObject BuildFade(RectNode rect, float angle)
    {
        var page = Theme.Colour("surface-page");
        return new("Fade")
        {
            rect, new RoundedImage { Gradient = new(page, page.WithAlpha(0), angle), IsHitTestVisible = false },
        };
    }

    private static SceneObject BuildSlot(SceneObject content, RectNode upright, RectNode wide, RectNode tablet) =>
        new("Place of " + content.Name) { upright, Responsive.Layouts(upright, wide, tablet), content };

    /// <summary>Places the centre of something relative to an anchor on the page.</summary>
    private static RectNode CentredRect(float anchorX, float anchorY, float x, float y, float width, float height) =>
        new() { Anchor = new(anchorX, anchorY), Position = new(x, y), SizeDelta = new(width, height) };

    /// <summary>Places something between two fractions of the page's height. Its edges are offset from these by
    /// <paramref name="bottom"/> and <paramref name="top"/>, in logical pixels upwards.</summary>
    private static RectNode FractionOfHeight(float from, float bottom, float to, float top, float margin)
    {
        RectNode rect = new() { AnchorMin = new(0, from), AnchorMax = new(1, to) };
        rect.SetOffsets(new(margin, bottom), new(-margin, top));
        return rect;
    }

    private static RectNode BuildColumn(float left, float top, float width, float bottom)
    {
        RectNode rect = new() { AnchorMin = Vector2.Zero, AnchorMax = TopLeft };
        rect.SetOffsets(new(left, bottom), new(left + width, -top));
        return rect;
    }

    /// <summary>Places something between two fractions of the panel's width, each with a margin.</summary>
    private static RectNode FractionOfPanel(float from, float to, float left, float bottom, float right)
    {
        RectNode rect = new() { AnchorMin = new(from, 0), AnchorMax = new(to, 0) };
        rect.SetOffsets(new(left, bottom), new(-right, bottom + 44));
        return rect;
    }
}
