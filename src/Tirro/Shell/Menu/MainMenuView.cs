namespace Tirro.Shell;

/// <summary>A panel that slides in from the side over the current page. The learner can drag it back out.</summary>
public sealed class MainMenuView : MainMenuViewViewLink.SceneView, ISimpleAnimator, IAxisDrag, IDragBegin, IDragEnd
{
    /// <summary>The pointer's x coordinate at which the drag began.</summary>
    private float _originDrag;

    /// <summary>While the panel slides out, drags are ignored: it would never arrive, and stay over the page.</summary>
    private bool _isLeaving;

    /// <summary>The rectangle that moves.</summary>
    public required RectNode ViewAnchor { get; init; }

    public float SlideDuration { get; init; } = 0.3f;

    /// <summary>Drags shorter than this hardly move the panel. In logical pixels.</summary>
    public float DragHysteresis { get; init; } = 33;

    /// <summary>Where the panel is while it is out of sight.</summary>
    public Vector2 OriginalPositionPortrait { get; set; }

    public Vector2 OriginalPositionLandscape { get; set; }

    public MainMenuViewContent? Content => ContentViewObject?.Get<MainMenuViewContent>();

    private Vector2 OriginalPosition
    {
        get => LayoutManager.IsPortrait ? OriginalPositionPortrait : OriginalPositionLandscape;
        set
        {
            if (LayoutManager.IsPortrait)
                OriginalPositionPortrait = value;
            else
                OriginalPositionLandscape = value;
        }
    }

    private Vector2 ShownPosition => OriginalPosition + new Vector2(Rect.Width, 0);

    /// <summary>The number of screen pixels in a logical one.</summary>
    private float WorldScale => new Vector2(Rect.ToWorld.M11, Rect.ToWorld.M12).Length();

    public void Appear(Action? onComplete = null)
    {
        _isLeaving = false;
        Slide(ShownPosition, onComplete);
    }

    public void Disappear(Action? onComplete = null)
    {
        _isLeaving = true;
        Slide(OriginalPosition, onComplete);
    }

    public void AppearImmediate() => SetPosition(ShownPosition);

    public void DisappearImmediate() => SetPosition(OriginalPosition);

    public bool AcceptsDrag(int axis) => axis == 0;

    public void DragBegin(PointerEvent pointer)
    {
        if (!ActiveAndEnabled)
            return;
        Content?.IsDragged = true;
        _originDrag = pointer.Position.X;
    }

    public void Drag(PointerEvent pointer)
    {
        if (_isLeaving)
            return;
        var distance = (pointer.Position.X - _originDrag) / WorldScale;
        var damping = Math.Min(Math.Abs(distance), DragHysteresis) / DragHysteresis;
        // To the power of three, so that the panel starts to move gradually.
        distance *= damping * damping * damping;
        SetPosition(OriginalPosition + new Vector2(Math.Clamp(Rect.Width + distance, 0, Rect.Width), 0));
    }

    public void DragEnd(PointerEvent pointer)
    {
        Content?.IsDragged = false;
        if (_isLeaving)
            return;
        // The learner has dragged it to the left, where it came from.
        if (_originDrag - pointer.Position.X > DragHysteresis * WorldScale)
            SceneData.OnDismiss.Raise();
        else
            Appear();
    }

    protected override void EnableStep()
    {
        OriginalPosition = ViewAnchor.Position;
        base.EnableStep();
    }

    protected override void DisableStep()
    {
        DisappearImmediate();
        base.DisableStep();
    }

    private void Slide(Vector2 to, Action? onComplete)
    {
        Stage.Running.Tweens.Kill(ViewAnchor);
        ViewAnchor.TweenPosition(to, SlideDuration).Completed(onComplete);
    }

    private void SetPosition(Vector2 position)
    {
        Stage.Running.Tweens.Kill(ViewAnchor);
        ViewAnchor.Position = position;
    }
}
