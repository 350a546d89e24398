namespace Orvo.UI.Visual;

/// <summary>Pictures as wide as its object, side by side. They go on by themselves while nobody swipes.</summary>
public sealed class ImageCarousel : Behaviour, IDragBegin, IAxisDrag, IDragEnd
{
    private const float IndicatorTime = 0.3f;

    private readonly List<RoundedImage> _indicators = [];
    private Routine? _autoScroll;
    private float _indicatorWidth;
    private float _pressed;
    private float _contentBefore;
    private bool _isDragging;

    /// <summary>Laid out in the content.</summary>
    public required IReadOnlyList<RectNode> Images { get; init; }

    /// <summary>Is moved; its left edge is its anchor and its pivot.</summary>
    public required RectNode Content { get; init; }

    /// <summary>One for each picture, which shows it when tapped if there is a button on it.</summary>
    public Template<RoundedImage>? IndicatorTemplate { get; init; }

    public SceneObject? IndicatorContainer { get; init; }

    public Colour IndicatorActiveColor { get; init; }

    public Colour IndicatorInactiveColor { get; init; }

    /// <summary>So much wider is the mark of the picture that is shown.</summary>
    public float IndicatorSizeIncrease { get; init; } = 8;

    /// <summary>How far a finger pulls the pictures along, as a part of their width.</summary>
    public float RubberBand { get; init; } = 0.1f;

    /// <summary>In seconds; with 0 nothing moves by itself.</summary>
    public float AutoScrollInterval { get; init; } = 4;

    /// <summary>A finger that has gone further turns to another picture.</summary>
    public float DragThreshold { get; init; } = 22;

    public float SnapDuration { get; init; } = 0.2f;

    /// <summary>The last picture has been there for its time.</summary>
    public SceneEvent OnCarouselFinished { get; init; } = [];

    public int ActiveIndex { get; private set; }

    private float ScrollXDirect
    {
        get => Content.Position.X;
        set => Content.Position = Content.Position with { X = value };
    }

    public bool AcceptsDrag(int axis) => axis == 0;

    public void Selected(int index)
    {
        ActiveIndex = index;
        SnapTo(PlaceOf(index));
        MarkIndicators();
        StartAutoScroll();
    }

    public void SnapTo(float place) =>
        Content.TweenPosition(Content.Position with { X = -place }, SnapDuration).OwnedBy(this);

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
        _pressed = LocalX(pointer);
        _contentBefore = ScrollXDirect;
    }

    public void Drag(PointerEvent pointer)
    {
        _isDragging = true;
        var way = (_pressed - LocalX(pointer)) / Rect.Width;
        ScrollXDirect = _contentBefore - Rect.Width * RubberBand * MathF.Tanh(way / RubberBand);
    }

    /// <summary>After the last picture comes the first, and the other way round.</summary>
    public void DragEnd(PointerEvent pointer)
    {
        _isDragging = false;
        var way = LocalX(pointer) - _pressed;
        var turn = way < -DragThreshold ? 1 : way > DragThreshold ? -1 : 0;
        Selected((ActiveIndex + turn + Images.Count) % Images.Count);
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

        MarkIndicators();
        StartAutoScroll();
    }

    protected override void DisableStep()
    {
        Stage.Running.Tweens.Kill(this, complete: true);
        StopAutoScroll();
        base.DisableStep();
    }

    private float LocalX(PointerEvent pointer) => Rect.ToLocal(pointer.Position)?.X ?? 0;

    private float PlaceOf(int index) => Images[index].Position.X - Images[0].Position.X;

    private void MarkIndicators()
    {
        for (var i = 0; i < _indicators.Count; i++)
        {
            var (indicator, isActive) = (_indicators[i], i == ActiveIndex);
            var colour = isActive ? IndicatorActiveColor : IndicatorInactiveColor;
            indicator.TweenColour(colour, IndicatorTime).OwnedBy(this);
            var width = _indicatorWidth + (isActive ? IndicatorSizeIncrease : 0);
            indicator.Rect.TweenFloat(
                () => indicator.Rect.Width, value => indicator.Rect.Width = value, width, IndicatorTime).OwnedBy(this);
        }
    }

    public void StopAutoScroll() => _autoScroll?.Stop();

    public void StartAutoScroll()
    {
        StopAutoScroll();
        if (AutoScrollInterval > 0 && ActiveAndEnabled)
            _autoScroll = StartRoutine(GoOn());
    }

    private IEnumerator<Wait> GoOn()
    {
        do
            yield return Wait.Seconds(AutoScrollInterval);
        while (_isDragging);
        NextSlide();
    }
}
