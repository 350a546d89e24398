/*
 * Draws a chest from rounded boxes, and makes one tremble. Build lays out all parts in fixed
 * drawing units inside an inner object, and scales that object to the width of the given place.
 * Parts that are added later lie in front, so the order is lid, coins, body, lock. Trembling is a
 * separate behaviour that turns the object it sits on.
 */
using Tirro.Model;
using Tirro.UI;

namespace Tirro.Learning;

/// <summary>A wooden chest with fittings of its metal, closed or full of coins. Drawn for 64 by 56, in any
/// size.</summary>
internal static class Chest
{
    private const float Width = 64;
    private const float Height = 56;
    private const float Line = 3;

    public static SceneObject Build(RectNode place, ChallengeTier tier, bool isOpen)
    {
        var metal = DailyChallengeTemplateConfig.GetChestColourForTier(tier);
        RectNode drawing = Place.Middle(Width, Height);
        // Only the width decides the scale: a place 128 wide doubles the drawing. The width must
        // therefore be set before this call.
        drawing.Scale = new(place.SizeDelta.X / Width);
        SceneObject chest = new("Chest") { drawing };
        if (isOpen)
            chest.With(Box(3, 0, 58, 34, new(14, 14, 4, 4), "wood/900"), Box(4, 22, 56, 12, new(4), "accent1"),
                Coin(17, 20), Coin(27, 16), Coin(38, 17), Coin(48, 21));
        else
            chest.With(
                Box(2, 6, 60, 26, new(14, 14, 4, 4), "wood/400"), Band(10, 6, 22, metal), Band(48, 6, 22, metal));
        // The body starts at 28 and hides the lower edge of the lid, which reaches down to 32 when
        // closed. The lock spans 24 to 38 on a closed chest, across that seam, and 30 to 44 on an
        // open one, on the body alone.
        chest.With(Box(0, 28, Width, 28, new(4, 4, 7, 7), "wood/400"), Band(8, 31, 22, metal), Band(50, 31, 22, metal),
            Lock(25, isOpen ? 30 : 24, metal));
        return new SceneObject("Chest") { place }.With(chest);
    }

    private static SceneObject Box(
        float x, float y, float width, float height, Radii radius, string colour, float line = Line) => new("Part")
    {
        Place.At(x, y, width, height), new RoundedImage
        {
            Radius = radius, Colour = Looks.Colour(colour), Border = line, BorderColour = Looks.Colour("text-primary"),
        },
    };

    private static SceneObject Lock(float x, float y, string metal)
    {
        var plate = Box(x, y, 14, 14, new(4), metal);
        plate.Require<RoundedImage>().Gradient = Looks.Gradient(metal);
        return plate;
    }

    /// <summary>
    /// The band starts one line width lower than y but still ends at y + height, which keeps the
    /// outline above it visible: the lid's bands run from 9 to 28.
    /// </summary>
    private static SceneObject Band(float x, float y, float height, string metal) => new("Fitting")
    {
        Place.At(x, y + Line, 6, height - Line), new RoundedImage { Gradient = Looks.Gradient(metal) },
    };

    /// <summary>
    /// Takes the centre of the coin, not its corner: Coin(17, 20) covers 11 to 23 across and 14 to
    /// 26 down.
    /// </summary>
    private static SceneObject Coin(float x, float y) => Box(x - 6, y - 6, 12, 12, Radii.Capsule, "accent1", 2);
}

/// <summary>A full chest can't wait: it trembles now and then, until it is opened.</summary>
internal sealed class Trembling : Behaviour
{
    private const float Rest = 2, Length = 0.6f;
    private const float Strength = 10;

    protected override void EnableStep() => StartRoutine(Tremble());

    /// <summary>
    /// The loop has no exit, so it lasts as long as its routine. The rest comes first, and the
    /// second wait lets the shake finish, which makes a round 2.6 seconds long.
    /// </summary>
    private IEnumerator<Wait> Tremble()
    {
        while (true)
        {
            yield return Wait.Seconds(Rest);
            Rect.ShakeRotation(Strength, Length);
            yield return Wait.Seconds(Length);
        }
    }
}
