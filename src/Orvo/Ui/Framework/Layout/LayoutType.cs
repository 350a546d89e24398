namespace Orvo.UI;

/// <summary>Types of screens for which pages are laid out differently. The general ones, whose names end with Any,
/// include the more specific ones.</summary>
public enum LayoutType
{
    Any = 0,
    PhoneAny = 10,
    PhonePortraitAny = 20,
    PhonePortraitSmall = 21,
    PhonePortraitLarge = 22,
    PhoneLandscapeAny = 30,
    PhoneLandscapeSmall = 31,
    PhoneLandscapeLarge = 32,
    TabletAny = 40,
    TabletPortraitAny = 50,
    TabletLandscapeAny = 60,
    TabletLandscapeNormal = 61,
    TabletLandscapeWide = 62,
}

public enum Orientations
{
    Unknown,
    Portrait,
    Landscape,
}

public class EngineEventWithLayoutType : SceneEvent<LayoutType>;

internal static class LayoutTypeExtension
{
    /// <summary>Returns the next more general type, or null for <see cref="LayoutType.Any"/>.</summary>
    public static LayoutType? Parent(this LayoutType type) => type switch
    {
        LayoutType.Any => null,
        LayoutType.PhoneAny or LayoutType.TabletAny => LayoutType.Any,
        LayoutType.PhonePortraitAny or LayoutType.PhoneLandscapeAny => LayoutType.PhoneAny,
        LayoutType.TabletPortraitAny or LayoutType.TabletLandscapeAny => LayoutType.TabletAny,
        // All others have the number of their group in the tens, such as 21 for a member of 20.
        _ => (LayoutType)((int)type / 10 * 10),
    };
}
