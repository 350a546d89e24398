using Tirro.UI;

namespace Tirro.Learning;

/// <summary>The upper part of the popup: an arc in the unit's colours with the module's medal.</summary>
internal static class ModuleHero
{
    private const float MedalSize = 128;
    private const float Border = 8;
    private const float Corner = 28;

    private static readonly (float X, float Y, float Size)[] Stars =
        [(-110, -60, 28), (112, -48, 25), (-84, -112, 16), (90, -110, 18)];

    /// <summary>Builds the arc, over the left half of a wide popup or all of an upright one.</summary>
    public static SceneObject Build(string icon, Diploma unit, float height, float width, float cardWidth)
    {
        SceneObject hero = new("Hero")
        {
            Anchored.At(0, 0, width, height + MedalSize / 2), new LayoutElement { Ignored = true },
            new SceneObject("Card")
            {
                Anchored.At(0, 0, cardWidth, height + Corner), new Mask { Radius = Corner },
                new SceneObject("Part")
                {
                    Anchored.At(0, 0, width, height),
                    ArcHeader.Build(unit.ForegroundGradientKey, width, height, height * 0.28f),
                },
            },
        };
        return hero.With(CompletionPopupStars.Build(Stars), new SceneObject("Medal")
        {
            new RectNode
            {
                Anchor = new(0.5f, 1), Position = new(0, -20 - MedalSize / 2 - Border),
                SizeDelta = new(MedalSize + 2 * Border),
            },
            new RoundedImage { Radius = CornerRadius.Capsule },
            Pictures.Medal(Anchored.Middle(MedalSize, MedalSize), icon, "streak gradient"),
        });
    }

    /// <summary>The background of the left half of a wide popup.</summary>
    public static SceneObject BuildSidePicture(Diploma unit, float width)
    {
        RectNode side = new() { AnchorMin = Vector2.Zero, AnchorMax = new(0, 1) };
        side.SetOffsets(Vector2.Zero, new(width, 0));
        return new("Side")
        {
            RectNode.Fill(), new LayoutElement { Ignored = true }, new Mask { Radius = Corner },
            new SceneObject("Ground")
            {
                side, new RoundedImage { Colour = Theme.Colour("surface-" + unit.UnitId) },
            },
        };
    }

    /// <summary>The round background at the bottom of an upright popup.</summary>
    public static SceneObject BuildHill(Diploma unit, float width)
    {
        const float height = 59, sag = 27;
        // The diameter of a circle whose visible part is as wide as the popup, and as high as the sag.
        var disc = (width * width / 4 + sag * sag) / sag;
        return new("Hill")
        {
            Anchored.Bottom(height + Corner), new LayoutElement { Ignored = true }, new Mask { Radius = Corner },
            new SceneObject("Disc")
            {
                new RectNode
                {
                    Anchor = new(0.5f, 0), Pivot = new(0.5f, 1), Position = new(0, height), SizeDelta = new(disc),
                },
                new RoundedImage { Radius = CornerRadius.Capsule, Colour = Theme.Colour("surface-" + unit.UnitId) },
            },
        };
    }
}
