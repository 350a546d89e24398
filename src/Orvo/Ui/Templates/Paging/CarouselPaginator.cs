namespace Orvo.UI.Visual;

/// <summary>Arranges pages side by side, each as large as this object, and scrolls to one of them.</summary>
public sealed class CarouselPaginator : BasicBehaviour, ISizeListener
{
    private Vector2 _initialPosition;
    private float _scrollX;
    private bool _isAwake;

    /// <summary>The pages, by default the object's children.</summary>
    public IReadOnlyList<RectNode> CarouselPages { get; set; } = [];

    /// <summary>The background, which is stretched behind all pages.</summary>
    public RectNode? Background { get; init; }

    /// <summary>The default duration of scrolling to a page, in seconds.</summary>
    public float ScrollDuration { get; init; } = 0.25f;

    /// <summary>Whether each page is above the previous one instead of to its right.</summary>
    public bool IsVertical { get; set; }

    /// <summary>Whether invisible pages are deactivated.</summary>
    public bool DeactivateOtherPages { get; init; }

    /// <summary>The position in pages: 1.5 is half-way between the second and the third.</summary>
    public float ScrollX
    {
        get => _scrollX;
        set
        {
            _scrollX = value;
            if (!_isAwake)
                return;
            Rect.Position = _initialPosition - PagePosition(value);
            if (!DeactivateOtherPages)
                return;
            for (var i = 0; i < CarouselPages.Count; i++)
                CarouselPages[i].Object.Active = Math.Abs(i - value) < 1;
        }
    }

    public Tween ScrollTo(float x, float? seconds = null)
    {
        Stage.Running.Tweens.Kill(this);
        return this.TweenFloat(() => ScrollX, value => ScrollX = value, x, seconds ?? ScrollDuration);
    }

    void ISizeListener.SizeChanged() => PlacePages();

    protected override void WakeStep()
    {
        _initialPosition = Rect.Position;
        _isAwake = true;
        if (CarouselPages.Count == 0)
            CarouselPages = [.. Object.Children.Where(c => c != Background?.Object).Select(static child => child.Rect)];
    }

    protected override void EnableStep() => PlacePages();

    private Vector2 PagePosition(float page) => IsVertical ? new(0, Rect.Height * page) : new(Rect.Width * page, 0);

    private void PlacePages()
    {
        if (CarouselPages.Count == 0)
            return;
        var size = Rect.Size;
        for (var i = 0; i < CarouselPages.Count; i++)
            SetRect(CarouselPages[i], PagePosition(i), size);
        if (Background is not null)
            SetRect(Background, Vector2.Zero, size + PagePosition(CarouselPages.Count - 1));
        ScrollX = _scrollX;
    }

    private static void SetRect(RectNode rect, Vector2 position, Vector2 size)
    {
        rect.Anchor = rect.Pivot = Vector2.Zero;
        rect.Position = position;
        rect.SizeDelta = size;
    }
}
