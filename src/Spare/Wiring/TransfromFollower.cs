namespace Orvo.UI;

/// <summary>Moves its object to the position and size of another rectangle.</summary>
public sealed class TransfromFollower : Behaviour
{
    /// <summary>The duration in seconds.</summary>
    public float Duration { get; init; } = 0.2f;

    public void Follow(RectNode target)
    {
        Rect.TweenPosition(target.Position, Duration);
        Rect.TweenSizeDelta(target.SizeDelta, Duration);
    }
}
