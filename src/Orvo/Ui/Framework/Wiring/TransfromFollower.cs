namespace Orvo.UI;

/// Glides to the place and the size of another rectangle.
public sealed class TransfromFollower : Behaviour
{
    /// In seconds.
    public float Duration { get; init; } = 0.2f;

    public void Follow(RectNode target)
    {
        Rect.TweenPosition(target.Position, Duration);
        Rect.TweenSizeDelta(target.SizeDelta, Duration);
    }
}
