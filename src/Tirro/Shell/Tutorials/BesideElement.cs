namespace Tirro.Shell;

/// <summary>Keeps a bubble beside an element, on a side where there is room. The bubble may move a little in its
/// place.</summary>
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
        var (room, size) = (parent.Rect.Size, Bubble.Size);
        var place = (min + max - size) / 2;
        if (min.Y >= size.Y + Gap + Margin)
            place.Y = min.Y - Gap - size.Y;
        else if (room.Y - max.Y >= size.Y + Gap + Margin)
            place.Y = max.Y + Gap;
        else
            place.X = min.X > room.X - max.X ? min.X - Gap - size.X : max.X + Gap;
        Rect.Anchor = Rect.Pivot = Vector2.Zero;
        Rect.SizeDelta = size;
        Rect.Position = Vector2.Clamp(place, new(Margin), Vector2.Max(new(Margin), room - size - new Vector2(Margin)));
    }
}
