namespace Tirro.Shell;

/// <summary>Keeps a bubble beside an element, on a side with enough space, or else on the one with most.</summary>
public sealed class BubblePositioner : Behaviour
{
    /// <summary>The distance between the element and the bubble.</summary>
    private const float Gap = 20;

    /// <summary>The minimum distance between the bubble and the edges of the screen.</summary>
    private const float Margin = 16;

    public required RectNode Target { get; init; }

    public required RectNode Bubble { get; init; }

    protected override void EnableStep() => UpdatePosition();

    protected override void LateStep() => UpdatePosition();

    private void UpdatePosition()
    {
        if (Object.Parent is not { } parent || !Target.Exists)
            return;
        var (min, max) = Spotlight.GetBounds(Target, parent);
        var available = parent.Rect.Size;
        var size = Bubble.Size;
        var position = (min + max - size) / 2;
        var below = min.Y;
        var above = available.Y - max.Y;
        var left = min.X;
        var right = available.X - max.X;
        var needed = size + new Vector2(Gap + Margin);
        if (Math.Max(below, above) < needed.Y && Math.Max(left, right) >= needed.X)
            position.X = left > right ? min.X - Gap - size.X : max.X + Gap;
        else
            position.Y = below >= Math.Min(needed.Y, above) ? min.Y - Gap - size.Y : max.Y + Gap;
        Rect.Anchor = Rect.Pivot = Vector2.Zero;
        Rect.SizeDelta = size;
        Rect.Position = Vector2.Clamp(
            position, new(Margin), Vector2.Max(new(Margin), available - size - new Vector2(Margin)));
    }
}
