using Tirro.Model;

namespace Tirro.Shell;

using Orvo.Core;

/// <summary>Renders a page's document, which is JSON with a list of items, as cards. It renders at most once per
/// frame.</summary>
public sealed class ContentBrowserMixin : ViewModelComponent<IContentData>, ISizeListener
{
    private const float ScrollToSelectedSeconds = 0.1f;

    private readonly ScrollAnchor _anchor = new();
    private IContentRenderingContext? _context;

    /// <summary>The key of the page that is shown, or null.</summary>
    private string? _renderedPageKey;

    /// <summary>The learner for whom that page was rendered.</summary>
    private object? _learner;
    private JsonNode? _pendingDocument;

    /// <summary>The document rendered last, or null until the page has rendered since it was enabled.</summary>
    private JsonNode? _renderedDocument;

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
        _anchor.KeepFirstVisible(ContentItemRenderer);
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
            ScrollAnchor.ScrollTo(view, ContentItemRenderer, middle - view.Viewport.Height / 2);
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
        _anchor.ForgetPressed();
        _renderedDocument = null;
        SubscribeUntilDisable(
            Stage.Running.Pointers.Pressing, position => _anchor.OnPressed(position, ContentItemRenderer));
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
        var isAnchored = !isNew && _anchor.Save(ContentItemRenderer);
        _context.Animated = !isNew && !_isResized && !isAnchored;
        _isResized = false;
        Background?.SetBackgrounds(content, _context);
        if (content.Has("scroll_offset"))
            Scroller?.Offset = content["scroll_offset"].AsFloat;
        ContentItemRenderer.Render(content, _context);
        if (ScrollToTopOnReload is { } view)
        {
            if (isNew)
                ScrollNewPage(view, content, pageKey);
            else
                _anchor.Restore(view, ContentItemRenderer);
        }

        if (isNew)
            AnimateNewPage();
        RenderedUrl.Swap(_ => url);
        Rendered.Raise(isNew);
    }

    /// <summary>Clears the list before another page is rendered.</summary>
    private void ClearForNewPage()
    {
        SaveScrollPosition();
        _anchor.ForgetFirstVisible();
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
