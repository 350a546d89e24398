namespace Orvo.UI;

/// <summary>Kinds of screens, from any down to the one that there is.</summary>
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
    /// <summary>None for any.</summary>
    public static LayoutType? Parent(this LayoutType type) => type switch
    {
        LayoutType.Any => null,
        LayoutType.PhoneAny or LayoutType.TabletAny => LayoutType.Any,
        LayoutType.PhonePortraitAny or LayoutType.PhoneLandscapeAny => LayoutType.PhoneAny,
        LayoutType.TabletPortraitAny or LayoutType.TabletLandscapeAny => LayoutType.TabletAny,
        // Every other one follows its group.
        _ => (LayoutType)((int)type / 10 * 10),
    };
}
