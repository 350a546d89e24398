/*
 * Draws the target at a fixed size and scales the whole drawing to the caller's rectangle, so that
 * rings and picks keep their places relative to each other. The rings are added first and the
 * picks after them, on top.
 */
using Tirro.UI;

namespace Tirro.Streak;

/// <summary>Builds a picture of a target, in which a ukulele pick is stuck for each activity of the daily
/// goal.</summary>
internal static class GoalTargetPicture
{
    private const float Size = 152;
    private const float PickSize = 46;

    /// <summary>
    /// Ordered from the largest to the smallest, since each ring is a filled disc that covers the
    /// middle of those before it. The disc of 0.76 stays visible only outside the one of 0.58.
    /// </summary>
    private static readonly (float SizeShare, string Colour)[] Rings =
    [
        (1, "blue/100"), (0.8f, "white/default"), (0.76f, "blue/200"), (0.58f, "white/default"), (0.54f, "blue/500"),
        (0.33f, "white/default"), (0.29f, "blue/700"),
    ];

    /// <summary>
    /// Offsets from the centre at the unscaled size. Picks are taken from the start, so a goal of 2
    /// shows the first two, and a number above four adds none.
    /// </summary>
    private static readonly (float X, float Y, float Degrees, string Colour)[] Picks =
    [
        (3, 27, 28, "yellow/300"), (42, -10, -18, "action-primary"), (-32, -22, -40, "g-chord"),
        (-34, 34, 62, "f-chord"),
    ];

    public static SceneObject Build(RectNode rect, int activities)
    {
        RectNode drawing = Anchored.Middle(Size, Size);
        // Only the height counts: 128 gives 128 / 152, about 0.84, which makes a pick of 46 about
        // 39 wide.
        drawing.Scale = new(rect.SizeDelta.Y / Size);
        return new("Target")
        {
            rect, new LayoutElement { Preferred = rect.SizeDelta },
            new SceneObject("Drawing") { drawing }.With(Rings.Select(static ring => new SceneObject("Ring")
            {
                Anchored.Middle(Size * ring.SizeShare, Size * ring.SizeShare),
                new RoundedImage { Radius = CornerRadius.Capsule, Colour = Theme.Colour(ring.Colour) },
            })).With(Picks.Take(activities).Select(BuildPick)),
        };
    }

    private static SceneObject BuildPick((float X, float Y, float Degrees, string Colour) pick)
    {
        var rect = Anchored.Middle(PickSize, PickSize, pick.X, pick.Y);
        rect.Rotation = pick.Degrees;
        return new("Pick")
        {
            rect, new Icon
            {
                Shape = Theme.Icon("practice"), Colour = Theme.Colour("text-primary"),
                FillColour = Theme.Colour(pick.Colour),
            },
        };
    }
}
