namespace Orvo.UI;

/// <summary>Glides to the place and the size of another rectangle.</summary>
public sealed class TransfromFollower : Behaviour
{
    /// <summary>In seconds.</summary>
    public float Duration { get; init; } = 0.2f;

    public void Follow(RectNode target)
    {
        Rect.TweenPosition(target.Position, Duration);
        Rect.TweenSizeDelta(target.SizeDelta, Duration);
    }
}
