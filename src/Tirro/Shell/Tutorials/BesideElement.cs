/*
 * Places the bubble when enabled and again in each late step, so that it follows a target that
 * moves or a bubble that changes size.
 */
namespace Tirro.Shell;

/// <summary>Keeps a bubble beside an element, on a side with enough space, or else on the one with most.</summary>
public sealed class BesideElement : Behaviour
{
    private const float Gap = 20;
    private const float Margin = 16;

    public required RectNode Target { get; init; }

    public required RectNode Bubble { get; init; }

    protected override void EnableStep() => Follow();

    protected override void LateStep() => Follow();

    private void Follow()
    {
        if (Object.Parent is not { } parent || !Target.Exists)
            return;
        var (min, max) = Spotlight.BoxOf(Target, parent);
        var room = parent.Rect.Size;
        var size = Bubble.Size;
        var place = (min + max - size) / 2;
        var below = min.Y;
        var above = room.Y - max.Y;
        var left = min.X;
        var right = room.X - max.X;
        // A bubble of 340 by 200 wants 376 by 236. It goes to the left or right only if neither
        // below nor above has 236 and one side has 376. Otherwise it goes below if there is 236,
        // or no less than above.
        var wanted = size + new Vector2(Gap + Margin);
        if (Math.Max(below, above) < wanted.Y && Math.Max(left, right) >= wanted.X)
            place.X = left > right ? min.X - Gap - size.X : max.X + Gap;
        else
            place.Y = below >= Math.Min(wanted.Y, above) ? min.Y - Gap - size.Y : max.Y + Gap;
        Rect.Anchor = Rect.Pivot = Vector2.Zero;
        Rect.SizeDelta = size;
        // The inner Max keeps the upper limit from falling under Margin when the bubble is larger
        // than its parent.
        Rect.Position = Vector2.Clamp(place, new(Margin), Vector2.Max(new(Margin), room - size - new Vector2(Margin)));
    }
}
