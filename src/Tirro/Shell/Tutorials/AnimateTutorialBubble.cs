namespace Tirro.Shell;

/// <summary>Moves a bubble gently back and forth for a while to draw attention to it.</summary>
public sealed class AnimateTutorialBubble : Behaviour
{
    private const int SwingCount = 8;

    private Vector2 _startPosition;
    private Sequence? _hoverSequence;

    public float Distance { get; init; } = 5;

    public bool Horizontal { get; init; }

    /// <summary>The seconds for a movement in one direction.</summary>
    public float Speed { get; init; } = 1;

    protected override void EnableStep()
    {
        // Cached, so that it moves by whole pixels, and what lies below is redrawn less often.
        Object.IsCachedLayer = true;
        _startPosition = Rect.Position;
        var away = _startPosition - (Horizontal ? new Vector2(Distance, 0) : new(0, Distance));
        _hoverSequence = new(Rect);
        _hoverSequence.Append(Rect.TweenPosition(away, Speed))
            .Append(Rect.TweenPosition(_startPosition, Speed)).Repeat(SwingCount);
    }

    protected override void DisableStep()
    {
        _hoverSequence?.Kill();
        Rect.Position = _startPosition;
    }
}
