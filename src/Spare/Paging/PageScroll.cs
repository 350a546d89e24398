namespace Orvo.UI.Visual;

/// <summary>Shows pages side by side on a strip that follows the finger and comes to rest on a whole page.</summary>
public sealed partial class PageScroll : BasicUIComponent, IPageable, ISizeChanged
{
    private int _currentPage;
    private bool _isInitialized;

    public event Action<int>? OnPageChanged;

    public event Action? OnChanged;

    /// <summary>Each of the three hears the position, which counts pages and fractions of them.</summary>
    public EngineEventWithFloat OnPositionChange { get; init; } = new();

    public EngineEventWithFloat OnPositionChangeBegin { get; init; } = new();

    public EngineEventWithFloat OnPositionChangeEnd { get; init; } = new();

    /// <summary>The strip that carries the pages.</summary>
    public required RectNode PaginationRect { get; init; }

    /// <summary>Gets the pages that are handed in; without one, the strip does.</summary>
    public SceneObject? PaginatedViewContent { get; init; }

    /// <summary>From one page to the next, in widths of the strip.</summary>
    public float PositionScaler { get; init; } = 1;

    /// <summary>The visible part. Where several pages fit into it, the last ones are never scrolled to its
    /// beginning.</summary>
    public RectNode? PagesContainerInView { get; init; }

    public IReadOnlyList<RectNode> Pages { get; set; } = [];

    /// <summary>Lies over everything, to stop all touches.</summary>
    public SceneObject? GestureBlocker { get; init; }

    /// <summary>Lies over this, to stop only its own touches.</summary>
    public SceneObject? SelfGestureBlocker { get; init; }

    public int TotalPages => Pages.Count;

    public int CurrentPageIndex => CurrentPage;

    /// <summary>Writing it moves nothing.</summary>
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

    /// <summary>The positions where a movement may end.</summary>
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

    /// <summary>In surface pixels.</summary>
    public float ContentWidth => WidthOnScreen(Rect);

    /// <summary>Shows the pages that the scene has brought. Runs by itself in the first frame, unless somebody was
    /// quicker.</summary>
    public void InitializePremade() => Initialize([]);

    public void RenderPages(IEnumerable<Component> components) =>
        Initialize([.. components.Select(static component => component.Rect)]);

    /// <summary>Without new pages it shows those that it has.</summary>
    public void Initialize(IReadOnlyList<RectNode> newPages)
    {
        if (newPages.Count > 0)
        {
            Pages = newPages;
            foreach (var page in newPages)
            {
                page.Object.SetParent(PaginatedViewContent ?? PaginationRect.Object, keepPlace: true);
                page.Scale = Vector2.One;
            }
        }

        foreach (var page in Pages)
            page.Object.Active = true;
        PlacePages();
        CurrentPage = 0;
        // There may be fewer pages than before.
        ActivePosition = Math.Clamp(ActivePosition, MinPosition, Math.Max(MinPosition, MaxPosition));
        UpdatePositions();
        MovementOver = _isInitialized = true;
        OnChanged?.Invoke();
    }

    void ISizeChanged.SizeChanged()
    {
        PlacePages();
        PlaceStrip();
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

    private void PlacePages()
    {
        for (var i = 0; i < Pages.Count; i++)
            Pages[i].Position = new(PositionScaler * PaginationRect.Width * i, 0);
        MinPosition = 0;
        MaxPosition = Pages.Count - 1;
        if (PagesContainerInView is not { } view || Pages is not [{ Width: > 0 } first, ..])
            return;
        // A page always fits, however narrow the window is.
        var fitting = Math.Max(1, (int)MathF.Floor(view.Width / first.Width));
        MaxPosition = Math.Max(0, Pages.Count - fitting);
    }
}
