namespace Orvo.UI.Visual;

/// <summary>Shows pages side by side, which follow a drag and stop at a whole page.</summary>
public sealed partial class PageScroll : BasicUIComponent, IPageable, ISizeListener
{
    private int _currentPage;
    private bool _isInitialized;

    public event Action<int>? OnPageChanged;

    public event Action? OnChanged;

    /// <summary>Raised with the position in pages, including fractions.</summary>
    public EngineEventWithFloat OnPositionChange { get; init; } = new();

    public EngineEventWithFloat OnPositionChangeBegin { get; init; } = new();

    public EngineEventWithFloat OnPositionChangeEnd { get; init; } = new();

    /// <summary>The rectangle that contains the pages, and is moved.</summary>
    public required RectNode PaginationRect { get; init; }

    /// <summary>The parent of new pages, by default <see cref="PaginationRect"/>.</summary>
    public SceneObject? PaginatedViewContent { get; init; }

    /// <summary>The distance between pages, relative to the width of <see cref="PaginationRect"/>.</summary>
    public float PositionScaler { get; init; } = 1;

    /// <summary>The visible area. If several pages fit into it, the last ones aren't scrolled to its start.</summary>
    public RectNode? PagesContainerInView { get; init; }

    public IReadOnlyList<RectNode> Pages { get; set; } = [];

    /// <summary>Covers everything to block all touches.</summary>
    public SceneObject? GestureBlocker { get; init; }

    /// <summary>Covers the pages to block their touches.</summary>
    public SceneObject? SelfGestureBlocker { get; init; }

    public int TotalPages => Pages.Count;

    public int CurrentPageIndex => CurrentPage;

    /// <summary>The current page. Setting it doesn't move the pages.</summary>
    public int CurrentPage
    {
        get => _currentPage;
        set
        {
            if (_currentPage == value)
                return;
            _currentPage = value;
            OnPageChanged?.Invoke(value);
        }
    }

    /// <summary>The first position at which a movement can end.</summary>
    public int MinPosition { get; set; }
    public int MaxPosition { get; set; }

    public bool BlockGestures
    {
        get;
        set
        {
            field = value;
            GestureBlocker?.Active = value;
        }
    }

    public bool BlockSelfGestures
    {
        get;
        set
        {
            field = value;
            SelfGestureBlocker?.Active = value;
        }
    }

    /// <summary>The width of a page in surface pixels.</summary>
    public float ContentWidth => WidthOnScreen(Rect);

    /// <summary>Shows the pages that exist in the scene. Runs in the first frame, unless it was called
    /// before.</summary>
    public void InitializePremade() => Initialize([]);

    public void RenderPages(IEnumerable<Component> components) =>
        Initialize([.. components.Select(static component => component.Rect)]);

    /// <summary>Shows new pages, or the existing ones if the list is empty.</summary>
    public void Initialize(IReadOnlyList<RectNode> newPages)
    {
        if (newPages.Count > 0)
        {
            Pages = newPages;
            foreach (var page in newPages)
            {
                page.Object.SetParent(PaginatedViewContent ?? PaginationRect.Object, keepWorldTransform: true);
                page.Scale = Vector2.One;
            }
        }

        foreach (var page in Pages)
            page.Object.Active = true;
        LayOutPages();
        CurrentPage = 0;
        // There may be fewer pages than before.
        ActivePosition = Math.Clamp(ActivePosition, MinPosition, Math.Max(MinPosition, MaxPosition));
        UpdatePositions();
        MovementOver = _isInitialized = true;
        OnChanged?.Invoke();
    }

    void ISizeListener.SizeChanged()
    {
        LayOutPages();
        ApplyActivePosition();
    }

    protected override void WakeStep()
    {
        base.WakeStep();
        GestureBlocker?.Active = BlockGestures;
        SelfGestureBlocker?.Active = BlockSelfGestures;
    }

    protected override void StartStep()
    {
        if (!_isInitialized)
            InitializePremade();
    }

    private static float WidthOnScreen(RectNode rect) => rect.Width * Math.Abs(rect.ToWorld.M11);

    private void LayOutPages()
    {
        for (var i = 0; i < Pages.Count; i++)
            Pages[i].Position = new(PositionScaler * PaginationRect.Width * i, 0);
        MinPosition = 0;
        MaxPosition = Pages.Count - 1;
        if (PagesContainerInView is not { } view || Pages is not [{ Width: > 0 } first, ..])
            return;
        // At least one page fits, however narrow the window is.
        var fitting = Math.Max(1, (int)MathF.Floor(view.Width / first.Width));
        MaxPosition = Math.Max(0, Pages.Count - fitting);
    }
}
