/*
 * Composes a chest from flat shapes, and shakes one for a limited time. Build picks the lid for
 * the open or closed state, then adds the front and the lock over it, and fits the result into the
 * given rectangle. The helpers place parts by their top left corner in drawing units, except for
 * coins, which are placed by their centre. ShakeAnimation is independent of the drawing and turns
 * the object it is attached to.
 */
using Tirro.UI;

namespace Tirro.Challenge;

/// <summary>Builds the picture of a wooden chest with corners of its tier's metal, closed or open and full of coins.
/// Its coordinates are for a size of 60 x 60, and are scaled.</summary>
internal static class ChestPicture
{
    private const float Size = 60;
    private const float LineWidth = 3;
    private const string OutlineColour = "text-primary";
    private const string WoodGradient = "tonewood";

    /// <param name="metal">The gradient token of the corners.</param>
    public static SceneObject Build(RectNode rect, bool isOpen, string metal)
    {
        RectNode drawing = Anchored.Middle(Size, Size);
        // The scale comes from the width alone, so 120 gives a factor of 2. A rectangle that isn't
        // square doesn't distort the chest, but its height has no influence.
        drawing.Scale = new(rect.SizeDelta.X / Size);
        SceneObject chest = new("Chest") { drawing };
        if (isOpen)
        {
            // The order matters: the coins lie over the gold strip, and the front, added later
            // from 29 down, covers the strip's last 3 units and the lowest edges of some coins.
            chest.With(
                BuildPart(6, 5, 48, 24, new(11, 11, 1, 1), "wood/700"),
                BuildPart(5, 24, 50, 8, new(2, 2, 0, 0), "accent1"),
                BuildCoin(17.5f, 24.5f), BuildCoin(26.3f, 21.3f), BuildCoin(35, 22.6f), BuildCoin(42.6f, 25.1f));
        }
        else
        {
            // The closed lid reaches from 11 to 33 and the front starts at 30, so they overlap by
            // one line width and share a single outline. The shine must come after the lid to be
            // seen on its wood.
            chest.With(BuildFramedPart(11, 22, new(15, 15, 0, 0), metal)).With(BuildShine());
        }

        chest.With(BuildFramedPart(isOpen ? 29 : 30, 26, new(0, 0, 8, 8), metal)).With(BuildLock(metal, isOpen));
        return new SceneObject("Chest") { rect }.With(chest);
    }

    /// <summary>
    /// Both plates end at 40.5. The closed one starts at 24, above the seam at 30, and so holds lid
    /// and front together; the open one starts at 29, where the front begins, and has no keyhole.
    /// </summary>
    private static SceneObject[] BuildLock(string metal, bool isOpen) => isOpen
        ? [BuildPart(23, 29, 14, 11.5f, new(0, 0, 5, 5), metal)]
        : [BuildPart(22.5f, 24, 15, 16.5f, new(5), metal), BuildKeyhole(28.2f, 29, 3.6f, 3.6f),
            BuildKeyhole(29.2f, 31, 1.6f, 4.5f)];

    /// <summary>A plank of wood between two metal corners.</summary>
    private static SceneObject[] BuildFramedPart(float y, float height, CornerRadius radius, string metal) =>
    [
        BuildPart(3.5f, y, 53, height, radius, metal),
        BuildRectangle(13, y + 1.5f, 34, height - 3, Theme.Colour(OutlineColour)),
        BuildRectangle(14.7f, y + LineWidth, 30.6f, height - 2 * LineWidth, Colour.White, Theme.Gradient(WoodGradient)),
    ];

    private static SceneObject BuildPart(
        float x, float y, float width, float height, CornerRadius radius, string fill, float line = LineWidth)
    {
        RoundedImage image = new() { Radius = radius, Border = line, BorderColour = Theme.Colour(OutlineColour) };
        // The token's prefix decides how it is looked up. Metals must start with "chest", in lower
        // case, to be painted as gradients; other tokens, such as "wood/700", are plain colours.
        if (fill.StartsWith("chest", StringComparison.Ordinal))
            image.Gradient = Theme.Gradient(fill);
        else
            image.Colour = Theme.Colour(fill);
        return new("Part") { Anchored.TopLeft(x, y, width, height), image };
    }

    /// <summary>
    /// Unlike BuildPart, this draws no outline, which suits details that lie inside an outlined
    /// part.
    /// </summary>
    private static SceneObject BuildRectangle(
        float x, float y, float width, float height, Colour colour, Gradient? gradient = null, float radius = 0) =>
        new("Part")
        {
            Anchored.TopLeft(x, y, width, height),
            new RoundedImage { Colour = colour, Gradient = gradient, Radius = radius },
        };

    private static SceneObject BuildShine() => BuildRectangle(17, 15, 26, 3, Colour.White.WithAlpha(0.45f), radius: 1);

    private static SceneObject BuildKeyhole(float x, float y, float width, float height) =>
        BuildRectangle(x, y, width, height, Theme.Colour(OutlineColour), radius: 1.8f);

    /// <summary>
    /// The centre is moved by half the width of 10.6: BuildCoin(17.5, 24.5) starts at 12.2 and
    /// 19.2. Coins have a thinner outline than the larger parts.
    /// </summary>
    private static SceneObject BuildCoin(float x, float y) =>
        BuildPart(x - 5.3f, y - 5.3f, 10.6f, 10.6f, CornerRadius.Capsule, "accent1", 1.8f);
}

/// <summary>Shakes a full chest a few times whenever it comes into view.</summary>
internal sealed class ShakeAnimation : Behaviour
{
    private const int ShakeCount = 6;
    private const float ShakePauseSeconds = 2;
    private const float ShakeSeconds = 0.6f;
    private const float ShakeDegrees = 10;

    protected override void EnableStep() => StartRoutine(Shake());

    /// <summary>
    /// Six rounds of 2 + 0.6 seconds end after 15.6 seconds. Each enabling starts the count again,
    /// and the first shake comes only after a pause.
    /// </summary>
    private IEnumerator<Wait> Shake()
    {
        for (var i = 0; i < ShakeCount; i++)
        {
            yield return Wait.Seconds(ShakePauseSeconds);
            Rect.ShakeRotation(ShakeDegrees, ShakeSeconds);
            // Without this wait, the next pause would begin while the chest is still shaking.
            yield return Wait.Seconds(ShakeSeconds);
        }
    }
}
