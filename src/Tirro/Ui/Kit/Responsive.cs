namespace Tirro.UI;

/// <summary>What differs from one kind of screen to another.</summary>
internal static class Responsive
{
    /// <summary>A place on an upright phone, one on a phone that lies, and one on a tablet, which otherwise is like
    /// that. A short upright phone can have its own. Any may be the object's own, which changes with the screen, so all
    /// are remembered as they are now.</summary>
    public static UIComponentFreeTransformModifier Layouts(
        RectNode upright, RectNode wide, RectNode? tablet = null, RectNode? shorter = null) => new()
        {
            TransformConfigs =
            [
                new(LayoutType.Any, Copy(upright)), new(LayoutType.PhonePortraitSmall, Copy(shorter ?? upright)),
                new(LayoutType.PhoneLandscapeAny, Copy(wide)), new(LayoutType.TabletAny, Copy(tablet ?? wide)),
            ],
        };

    /// <summary>Another place only on a phone that lies.</summary>
    public static UIComponentFreeTransformModifier Low(RectNode place, RectNode low) => Layouts(place, low, place);

    /// <summary>In a low window what one is asked to do comes first, and pictures beside it are smaller, or gone with
    /// 0.</summary>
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
