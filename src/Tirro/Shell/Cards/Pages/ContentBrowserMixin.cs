using Tirro.Model;

namespace Tirro.Shell;

using Orvo.Core;

/// <summary>Renders a page's document, which is JSON with a list of items, as cards. It renders at most once per
/// frame.</summary>
public sealed class ContentBrowserMixin : ViewModelComponent<IContentData>, ISizeListener
{
    private const float ScrollToSelectedSeconds = 0.1f;

    private IContentRenderingContext? _context;

    /// <summary>The key of the page that is shown, or null.</summary>
    private string? _renderedPageKey;

    /// <summary>The learner for whom that page was rendered.</summary>
    private object? _learner;
    private JsonNode? _pendingDocument;

    /// <summary>The document rendered last, or null until the page has rendered since it was enabled.</summary>
    private JsonNode? _renderedDocument;

    /// <summary>The id of the card that was pressed last.</summary>
    private string? _pressedId;

    /// <summary>The id of the card that was the first in view before another renderer took over, and stays
    /// there.</summary>
    private string? _firstVisibleId;
    private float _width;
    private bool _isResized;

    public required CardListRenderer ContentItemRenderer { get; set; }

    /// <summary>The view that scrolls the cards. It returns to the top when another page is shown.</summary>
    public ScrollView? ScrollToTopOnReload { get; init; }

    public BrowserPageBackground? Background { get; init; }

    public BrowserScroller? Scroller { get; init; }

    /// <summary>Animates the cards of a new page.</summary>
    public BrowserWithSongsAnimator? BrowserAnimator { get; init; }

    /// <summary>Documents below this path are ignored, unless the model has exactly this URL.</summary>
    public string DontRefreshContentPaths { get; init; } = "";

    /// <summary>The object that is shown until there are cards.</summary>
    public SceneObject? Placeholder { get; init; }

    /// <summary>Raised before another page replaces the current one, whose cards still exist.</summary>
    public SceneEvent OnWillRenderNewPage { get; } = new();

    /// <summary>Raised after a page was rendered, with true if it isn't the same page as before.</summary>
    public SceneEvent<bool> Rendered { get; } = new();

    private static IMutableObservable<string> RenderedUrl =>
        CoreModelLocator.CoreModel.CursorContentVisits().CursorRenderedUrl();

    /// <summary>Starts to show the model's documents.</summary>
    public void Connect(IObservable<IContentData> model, IContentRenderingContext renderingContext)
    {
        _context = renderingContext;
        try
        {
            Observable = model;
        }
        catch (Exception error)
        {
            Log.Error($"[ContentBrowserMixin] Failed to connect to model: {error}");
        }
    }

    /// <summary>Renders the page again with another renderer, and keeps the same card in view.</summary>
    public void RenderWith(CardListRenderer renderer)
    {
        _firstVisibleId ??= ContentItemRenderer.FirstVisibleId;
        ContentItemRenderer.Clear();
        ContentItemRenderer = renderer;
        _isResized = true;
        if (HasModel)
            RenderContent(Value);
    }

    /// <summary>Clears the page and shows the placeholder until another document arrives.</summary>
    public void ShowLoading()
    {
        SaveScrollPosition();
        _renderedPageKey = null;
        _renderedDocument = _pendingDocument = null;
        ContentItemRenderer.Clear();
        Placeholder?.Active = true;
    }

    /// <summary>Scrolls to a card, so that it stands in the middle if the list is long enough.</summary>
    public void ShowCard(string id)
    {
        if (ScrollToTopOnReload is { } view && ContentItemRenderer.FindCardCentre(id) is { } middle)
            ScrollTo(middle - view.Viewport.Height / 2);
    }

    private void ScrollTo(float position)
    {
        if (ScrollToTopOnReload is not { Content: var content } view)
            return;
        content.Position = content.Position with
        {
            Y = Math.Clamp(position, 0, Math.Max(0, content.Height - view.Viewport.Height)),
        };
        ContentItemRenderer.ViewDidScroll();
    }

    /// <summary>Renders again if the width has changed, since texts then take more or fewer lines.</summary>
    public void SizeChanged()
    {
        if (_width == Rect.Width)
            return;
        _width = Rect.Width;
        if (_renderedDocument is null || !ContentItemRenderer.DependsOnWidth)
            return;
        _isResized = true;
        RenderContent(Value);
    }

    protected override void EnableStep()
    {
        _pressedId = null;
        _renderedDocument = null;
        SubscribeUntilDisable(Stage.Running.Pointers.Pressing, RememberPressedCard);
        base.EnableStep();
    }

    protected override IContentData GetDefaultValue() => new BrowserPageData();

    protected override void ModelDidUpdate(IContentData newValue)
    {
        base.ModelDidUpdate(newValue);
        if (newValue.Content != _renderedDocument)
            RenderContent(newValue);
    }

    private void RenderContent(IContentData page)
    {
        if (page.Content is not { } content)
            return;
        if (_pendingDocument is null)
            EngineLast.ExecuteInLateUpdate(CoalescedRender);
        _pendingDocument = _renderedDocument = content;
    }

    /// <summary>Remembers the card under a press. While a popup is open it stays the card that opened it.</summary>
    private void RememberPressedCard(Vector2 position)
    {
        if (PopupManager.Instance is not { IsPopupOpen: true })
        {
            _pressedId = Stage.Running.Renderer.HitTest(position) is { } hit
                ? ContentItemRenderer.FindItemId(hit.Object)
                : null;
        }
    }

    /// <summary>Moves the list by a distance. Where it is too short for that, it gets empty space at that
    /// end.</summary>
    private static void ScrollBy(ScrollView view, float distance)
    {
        var content = view.Content;
        content.Position += new Vector2(0, distance);
        content.Height = Math.Max(content.Height, content.Position.Y + view.Viewport.Height);
        view.TopInset = Math.Max(0, -content.Position.Y);
    }

    private string? FindCardToKeepInView() =>
        (Stage.Running.Keys.Focused is Component control ? ContentItemRenderer.FindItemId(control.Object) : null)
        ?? _pressedId;

    /// <summary>Renders the pending document. The same page is updated in place, and a card that was pressed or has the
    /// focus stays where it is on the screen. Another page begins at its top.</summary>
    private void CoalescedRender()
    {
        var content = _pendingDocument;
        _pendingDocument = null;
        if (!Exists || content is null || _context is null || IsIgnored(content))
            return;
        content = ContentConditions.ApplyContentFilters(content);
        Placeholder?.Active = false;
        var url = content["fetched_from"].AsText.Split('?')[0];
        // One path may serve several pages.
        var pageKey = content.Has("place") ? content["place"].AsText : url;
        // Another learner begins at the top.
        if (_learner != ScrollPosition.Learner)
            _renderedPageKey = null;
        _learner = ScrollPosition.Learner;
        var isNew = pageKey != _renderedPageKey;
        if (isNew)
        {
            OnWillRenderNewPage.Raise();
            ClearForNewPage();
        }

        _renderedPageKey = pageKey;
        var keptCardId = isNew ? null : FindCardToKeepInView();
        var previousPosition = ContentItemRenderer.FindCardPosition(keptCardId);
        _context.Animated = !isNew && !_isResized && previousPosition is null;
        _isResized = false;
        Background?.SetBackgrounds(content, _context);
        if (content.Has("scroll_offset"))
            Scroller?.Offset = content["scroll_offset"].AsFloat;
        ContentItemRenderer.Render(content, _context);
        if (ScrollToTopOnReload is { } view)
        {
            if (isNew)
                ScrollNewPage(view, content, pageKey);
            else if (_firstVisibleId is { } card && ContentItemRenderer.FindCardPosition(card) is { } top)
                ScrollTo(top);
            else if (ContentItemRenderer.FindCardPosition(keptCardId) - previousPosition is { } distance and not 0)
                ScrollBy(view, distance);
        }

        _firstVisibleId = null;
        if (isNew)
            AnimateNewPage();
        RenderedUrl.Swap(_ => url);
        Rendered.Raise(isNew);
    }

    /// <summary>Clears the list before another page is rendered.</summary>
    private void ClearForNewPage()
    {
        SaveScrollPosition();
        ContentItemRenderer.Clear();
        if (ScrollToTopOnReload is not { } view)
            return;
        view.StopMoving();
        view.Content.Position = view.Content.Position with { Y = 0 };
    }

    /// <summary>Animates a new page, except for the first one after the start.</summary>
    private void AnimateNewPage()
    {
        if (RenderedUrl.Value.Length == 0)
            BrowserAnimator?.SetAppear();
        else
            BrowserAnimator?.AppearIn();
    }

    private bool IsIgnored(JsonNode document) =>
        DontRefreshContentPaths.Length > 0
        && document["fetched_from"].AsText.StartsWith(DontRefreshContentPaths, StringComparison.OrdinalIgnoreCase)
        && !DontRefreshContentPaths.Equals(Value.Url?.Split('?')[0], StringComparison.OrdinalIgnoreCase);

    private void SaveScrollPosition()
    {
        if (_renderedPageKey is { } pageKey && ScrollToTopOnReload is { } view)
            ScrollPosition.SetPosition(pageKey, view.NormalisedPosition);
    }

    /// <summary>Scrolls a new page to where it was left, if its document turns "scroll_to_top" off, and else to the
    /// selected card.</summary>
    private void ScrollNewPage(ScrollView view, JsonNode page, string pageKey)
    {
        var keepsPosition = page.Has("scroll_to_top") && !page["scroll_to_top"].AsBool;
        // No position is stored for "", so that gives the top.
        view.NormalisedPosition = ScrollPosition.GetPosition(keepsPosition ? pageKey : "");
        ContentItemRenderer.ViewDidScroll();
        // The first module is visible without scrolling.
        if (!keepsPosition && page["content"].Items.FirstOrDefault(static item => item.Has("selected")) is { } selected
            && selected["module_number"].AsInt != 1
            && ContentItemRenderer.FindCardPosition(selected["id"].AsText) is { } top)
        {
            Scroller?.ScrollToSelection(top, ScrollToSelectedSeconds);
        }
    }
}
