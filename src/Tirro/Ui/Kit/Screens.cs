using Orvo.UI;

namespace Tirro.UI;

/// What differs from one kind of screen to another.
public static class Screens
{
    /// A place on an upright phone, one on a phone that lies, and one on a tablet, which otherwise is like that.
    public static UIComponentFreeTransformModifier Places(RectNode upright, RectNode wide, RectNode? tablet = null) => new()
    {
        TransformConfigs =
        [
            new(LayoutType.Any, upright), new(LayoutType.PhoneLandscapeAny, wide), new(LayoutType.TabletAny, tablet ?? wide),
        ],
    };
}
