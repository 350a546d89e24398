namespace Spare;

/// <summary>Slides its object in from one side by its own size, and back.</summary>
public sealed class SlideFromDirection : Behaviour
{
    /// <summary>The hidden position, from which the object slides in.</summary>
    private Vector2 _hiddenPosition;

    private bool _isPresented;

    /// <summary>A side of the object.</summary>
    public enum Direction
    {
        Up,
        Down,
        Left,
        Right,
    }

    public SceneEvent OnAppear { get; init; } = new();

    public SceneEvent OnDisappear { get; init; } = new();

    /// <summary>The duration of a movement in seconds.</summary>
    public float SwitchDuration { get; init; } = 0.3f;

    /// <summary>The distance of the slide, relative to the object's size.</summary>
    public Vector2 SlidePositionMultiplier { get; init; } = Vector2.One;

    /// <summary>The side from which the object comes.</summary>
    public Direction SlideFrom { get; init; } = Direction.Right;

    public Ease AppearEase { get; init; } = Ease.OutQuint;

    public Ease DisappearEase { get; init; } = Ease.OutQuint;

    public bool StartsPresented { get; init; }

    public void Appear()
    {
        if (!_isPresented)
            Move(_hiddenPosition + SlideDirection * Rect.Size * SlidePositionMultiplier, AppearEase, true, OnAppear);
    }

    public void Disappear()
    {
        if (_isPresented)
            Move(_hiddenPosition, DisappearEase, false, OnDisappear);
    }

    protected override void StartStep()
    {
        _hiddenPosition = Rect.LocalPosition;
        _isPresented = StartsPresented;
    }

    private Vector2 SlideDirection => SlideFrom switch
    {
        Direction.Up => -Vector2.UnitY,
        Direction.Down => Vector2.UnitY,
        Direction.Left => Vector2.UnitX,
        _ => -Vector2.UnitX,
    };

    private void Move(Vector2 to, Ease ease, bool isPresented, SceneEvent done) =>
        Rect.TweenLocalPosition(to, SwitchDuration).Ease(ease).Completed(() =>
        {
            _isPresented = isPresented;
            done.Raise();
        });
}
