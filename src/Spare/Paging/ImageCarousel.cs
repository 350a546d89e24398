namespace Orvo.UI.Visual;

/// <summary>A row of images as wide as its object. It advances automatically while nobody swipes.</summary>
public sealed class ImageCarousel : Behaviour, IDragBegin, IAxisDrag, IDragEnd
{
    private const float IndicatorSeconds = 0.3f;

    private readonly List<RoundedImage> _indicators = [];
    private Routine? _autoScroll;
    private float _indicatorWidth;
    private float _pressX;
    private float _contentXAtPress;
    private bool _isDragging;

    /// <summary>The images, which are laid out in the content.</summary>
    public required IReadOnlyList<RectNode> Images { get; init; }

    /// <summary>The rectangle that is moved. Its anchor and pivot have to be at its left edge.</summary>
    public required RectNode Content { get; init; }

    /// <summary>The template of an image's indicator. A button on it moves to the image.</summary>
    public Template<RoundedImage>? IndicatorTemplate { get; init; }

    public SceneObject? IndicatorContainer { get; init; }

    public Colour IndicatorActiveColor { get; init; }

    public Colour IndicatorInactiveColor { get; init; }

    /// <summary>The additional width of the current image's indicator.</summary>
    public float IndicatorSizeIncrease { get; init; } = 8;

    /// <summary>How far the images can be dragged, relative to their width.</summary>
    public float RubberBand { get; init; } = 0.1f;

    /// <summary>The time per image in seconds, or 0 to not advance automatically.</summary>
    public float AutoScrollInterval { get; init; } = 4;

    /// <summary>The distance in units after which a drag changes the image.</summary>
    public float DragThreshold { get; init; } = 22;

    /// <summary>The duration of the movement to another image, in seconds.</summary>
    public float SnapDuration { get; init; } = 0.2f;

    /// <summary>Raised when the last image was shown for its time.</summary>
    public SceneEvent OnCarouselFinished { get; init; } = [];

    public int ActiveIndex { get; private set; }

    private float ScrollXDirect
    {
        get => Content.Position.X;
        set => Content.Position = Content.Position with { X = value };
    }

    public bool AcceptsDrag(int axis) => axis == 0;

    /// <summary>Moves to an image, and restarts its time.</summary>
    public void Selected(int index)
    {
        ActiveIndex = index;
        SnapTo(GetPosition(index));
        UpdateIndicators();
        StartAutoScroll();
    }

    /// <summary>Scrolls until this position of the row, in units from its start, is at the left edge.</summary>
    public void SnapTo(float position) =>
        Content.TweenPosition(Content.Position with { X = -position }, SnapDuration).OwnedBy(this);

    public void NextSlide()
    {
        if (ActiveIndex == Images.Count - 1)
            OnCarouselFinished.Raise();
        else
            Selected(ActiveIndex + 1);
    }

    public void DragBegin(PointerEvent pointer)
    {
        Stage.Running.Tweens.Kill(this);
        StopAutoScroll();
        _pressX = LocalX(pointer);
        _contentXAtPress = ScrollXDirect;
    }

    public void Drag(PointerEvent pointer)
    {
        _isDragging = true;
        var distance = (_pressX - LocalX(pointer)) / Rect.Width;
        ScrollXDirect = _contentXAtPress - Rect.Width * RubberBand * MathF.Tanh(distance / RubberBand);
    }

    /// <summary>Ends the drag. The first image follows the last one, and the other way round.</summary>
    public void DragEnd(PointerEvent pointer)
    {
        _isDragging = false;
        var distance = LocalX(pointer) - _pressX;
        var step = distance < -DragThreshold ? 1 : distance > DragThreshold ? -1 : 0;
        Selected((ActiveIndex + step + Images.Count) % Images.Count);
    }

    protected override void StartStep()
    {
        for (var i = 0; i < Images.Count; i++)
        {
            Images[i].Width = Rect.Width;
            if (IndicatorContainer is not { } container || IndicatorTemplate?.Make(container) is not { } indicator)
                continue;
            var slide = i;
            indicator.Object.Get<Button>()?.Clicked.AddListener(() => Selected(slide));
            _indicators.Add(indicator);
            _indicatorWidth = indicator.Rect.Width;
        }

        UpdateIndicators();
        StartAutoScroll();
    }

    protected override void DisableStep()
    {
        Stage.Running.Tweens.Kill(this, complete: true);
        StopAutoScroll();
        base.DisableStep();
    }

    private float LocalX(PointerEvent pointer) => Rect.ToLocal(pointer.Position)?.X ?? 0;

    private float GetPosition(int index) => Images[index].Position.X - Images[0].Position.X;

    private void UpdateIndicators()
    {
        for (var i = 0; i < _indicators.Count; i++)
        {
            var indicator = _indicators[i];
            var isActive = i == ActiveIndex;
            var colour = isActive ? IndicatorActiveColor : IndicatorInactiveColor;
            indicator.TweenColour(colour, IndicatorSeconds).OwnedBy(this);
            var width = _indicatorWidth + (isActive ? IndicatorSizeIncrease : 0);
            indicator.Rect.TweenFloat(
                () => indicator.Rect.Width, value => indicator.Rect.Width = value, width, IndicatorSeconds)
                .OwnedBy(this);
        }
    }

    public void StopAutoScroll() => _autoScroll?.Stop();

    public void StartAutoScroll()
    {
        StopAutoScroll();
        if (AutoScrollInterval > 0 && ActiveAndEnabled)
            _autoScroll = StartRoutine(AdvanceAfterInterval());
    }

    private IEnumerator<Wait> AdvanceAfterInterval()
    {
        do
            yield return Wait.Seconds(AutoScrollInterval);
        while (_isDragging);
        NextSlide();
    }
}
