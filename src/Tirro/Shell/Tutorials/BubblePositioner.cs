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
        var spaceBelow = min.Y;
        var spaceAbove = available.Y - max.Y;
        var spaceOnLeft = min.X;
        var spaceOnRight = available.X - max.X;
        var needed = size + new Vector2(Gap + Margin);
        // If it has to cover a part of a high element, it covers the lower end, since that is read last.
        var coversLowerEnd = spaceAbove < size.Y + Margin && max.Y - min.Y > size.Y;
        if (Math.Max(spaceBelow, spaceAbove) < needed.Y && Math.Max(spaceOnLeft, spaceOnRight) >= needed.X)
            position.X = spaceOnLeft > spaceOnRight ? min.X - Gap - size.X : max.X + Gap;
        else if (spaceBelow >= Math.Min(needed.Y, spaceAbove) || coversLowerEnd)
            position.Y = min.Y - Gap - size.Y;
        else
            position.Y = max.Y + Gap;
        Rect.Anchor = Rect.Pivot = Vector2.Zero;
        Rect.SizeDelta = size;
        Rect.Position = Vector2.Clamp(
            position, new(Margin), Vector2.Max(new(Margin), available - size - new Vector2(Margin)));
    }
}
