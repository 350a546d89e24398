using Tirro.Levels;
using Tirro.UI;

namespace Tirro.Learn;

/// <summary>The upper part of the popup for a completed module: an arc in the unit's colours, with the module's
/// medal.</summary>
internal static class ModuleHero
{
    private const float MedalSize = 128;
    private const float MedalBorder = 8;
    private const float Radius = 28;

    private static readonly (float X, float Y, float Size)[] Stars =
        [(-110, -60, 28), (112, -48, 25), (-84, -112, 16), (90, -110, 18)];

    /// <summary>Builds the arc. It covers the left half of a wide popup, or the whole width of an upright
    /// one.</summary>
    public static SceneObject Build(string icon, Diploma unit, float height, float width, float cardWidth)
    {
        SceneObject hero = new("Hero")
        {
            Anchored.TopLeft(0, 0, width, height + MedalSize / 2), new LayoutElement { Ignored = true },
            new SceneObject("Card")
            {
                Anchored.TopLeft(0, 0, cardWidth, height + Radius), new Mask { Radius = Radius },
                new SceneObject("Part")
                {
                    Anchored.TopLeft(0, 0, width, height),
                    ArcHeader.Build(unit.ForegroundGradientKey, width, height, height * 0.28f),
                },
            },
        };
        return hero.With(CompletionPopupStars.Build(Stars), new SceneObject("Medal")
        {
            new RectNode
            {
                Anchor = new(0.5f, 1), Position = new(0, -20 - MedalSize / 2 - MedalBorder),
                SizeDelta = new(MedalSize + 2 * MedalBorder),
            },
            new RoundedImage { Radius = CornerRadius.Capsule },
            Pictures.Medal(Anchored.Middle(MedalSize, MedalSize), icon, "streak gradient"),
        });
    }

    /// <summary>Builds the background of the left half of a wide popup.</summary>
    public static SceneObject BuildSidePicture(Diploma unit, float width)
    {
        RectNode side = new() { AnchorMin = Vector2.Zero, AnchorMax = new(0, 1) };
        side.SetOffsets(Vector2.Zero, new(width, 0));
        return new("Side")
        {
            RectNode.Fill(), new LayoutElement { Ignored = true }, new Mask { Radius = Radius },
            new SceneObject("Ground")
            {
                side, new RoundedImage { Colour = Theme.Colour("surface-" + unit.UnitId) },
            },
        };
    }

    /// <summary>Builds the round background at the bottom of an upright popup.</summary>
    public static SceneObject BuildHill(Diploma unit, float width)
    {
        const float height = 59, arcHeight = 27;
        // The diameter of a circle whose visible part is as wide as the popup, and as high as the arc.
        var diameter = (width * width / 4 + arcHeight * arcHeight) / arcHeight;
        return new("Hill")
        {
            Anchored.Bottom(height + Radius), new LayoutElement { Ignored = true }, new Mask { Radius = Radius },
            new SceneObject("Disc")
            {
                new RectNode
                {
                    Anchor = new(0.5f, 0), Pivot = new(0.5f, 1), Position = new(0, height), SizeDelta = new(diameter),
                },
                new RoundedImage { Radius = CornerRadius.Capsule, Colour = Theme.Colour("surface-" + unit.UnitId) },
            },
        };
    }
}
