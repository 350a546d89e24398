namespace Tirro.UI;

/// <summary>Sets layouts that depend on the kind of screen.</summary>
internal static class Responsive
{
    /// <summary>Sets the rectangles for a phone in portrait, in landscape, for a tablet, and for a short phone in
    /// portrait. They are copied, since the object's own may be among them.</summary>
    public static UIComponentFreeTransformModifier Layouts(
        RectNode upright, RectNode wide, RectNode? tablet = null, RectNode? shorter = null) => new()
        {
            TransformConfigs =
            [
                new(LayoutType.Any, Copy(upright)), new(LayoutType.PhonePortraitSmall, Copy(shorter ?? upright)),
                new(LayoutType.PhoneLandscapeAny, Copy(wide)), new(LayoutType.TabletAny, Copy(tablet ?? wide)),
            ],
        };

    /// <summary>Sets another rectangle only for phones in landscape.</summary>
    public static UIComponentFreeTransformModifier Low(RectNode place, RectNode low) => Layouts(place, low, place);

    /// <summary>Sets the height of a picture, with another one for phones in landscape; 0 hides it there.</summary>
    public static UIComponentLayoutElementModifier LowHeight(float height, float low) => new()
    {
        LayoutElementConfigs =
        [
            new(LayoutType.Any, new() { Preferred = new(-1, height) }),
            new(LayoutType.PhoneLandscapeAny, new() { Preferred = new(-1, low) }),
        ],
    };

    private static RectNode Copy(RectNode place) => new()
    {
        AnchorMin = place.AnchorMin, AnchorMax = place.AnchorMax, Pivot = place.Pivot, SizeDelta = place.SizeDelta,
        Position = place.Position, Scale = place.Scale, Rotation = place.Rotation,
    };
}
