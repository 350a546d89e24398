namespace Tirro.UI;

/// <summary>Sets layouts that depend on the kind of screen.</summary>
internal static class Responsive
{
    /// <summary>Sets the rectangles for a phone in portrait, in landscape, for a tablet, and for a short phone in
    /// portrait. They are copied, since the object's own may be among them.</summary>
    public static UIComponentFreeTransformModifier Layouts(
        RectNode portrait, RectNode landscape, RectNode? tablet = null, RectNode? smallPortrait = null) => new()
        {
            TransformConfigs =
            [
                new(LayoutType.Any, Copy(portrait)),
                new(LayoutType.PhonePortraitSmall, Copy(smallPortrait ?? portrait)),
                new(LayoutType.PhoneLandscapeAny, Copy(landscape)),
                new(LayoutType.TabletAny, Copy(tablet ?? landscape)),
            ],
        };

    /// <summary>Sets another rectangle only for phones in landscape.</summary>
    public static UIComponentFreeTransformModifier ForPhoneLandscape(RectNode rect, RectNode phoneLandscape) =>
        Layouts(rect, phoneLandscape, rect);

    /// <summary>Sets the height of a picture. On phones in landscape it is <paramref name="phoneLandscape"/>; 0 hides
    /// the picture there.</summary>
    public static UIComponentLayoutElementModifier HeightForPhoneLandscape(float height, float phoneLandscape) => new()
    {
        LayoutElementConfigs =
        [
            new(LayoutType.Any, new() { Preferred = new(-1, height) }),
            new(LayoutType.PhoneLandscapeAny, new() { Preferred = new(-1, phoneLandscape) }),
        ],
    };

    private static RectNode Copy(RectNode rect) => new()
    {
        AnchorMin = rect.AnchorMin, AnchorMax = rect.AnchorMax, Pivot = rect.Pivot, SizeDelta = rect.SizeDelta,
        Position = rect.Position, Scale = rect.Scale, Rotation = rect.Rotation,
    };
}
