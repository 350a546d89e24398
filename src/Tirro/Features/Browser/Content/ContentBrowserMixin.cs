using Orvo.UI;

namespace Tirro.Browser;

using Orvo.Core;

/// Shows the document of a page model as cards, at most once a frame.
public sealed class ContentBrowserMixin : ViewModelComponent<IContentData>
{
    private IContentRenderingContext? _context;
    private string? _renderedUrl;
    private JsonNode? _pendingRender;

    public required CardListRenderer ContentItemRenderer { get; set; }

    public ScrollView? ScrollToTopOnReload { get; init; }

    /// Shown until there are cards.
    public SceneObject? Placeholder { get; init; }

    /// From now on the model's pages are shown.
    public void Connect(IObservable<IContentData> model, IContentRenderingContext renderingContext)
    {
        _context = renderingContext;
        Observable = model;
    }

    /// The same page with other cards, or in another size.
    public void RenderAgain()
    {
        if (HasModel)
            RenderContent(Value);
    }

    protected override IContentData GetDefaultValue() => new BrowserPageData();

    protected override void ModelDidUpdate(IContentData newValue)
    {
        base.ModelDidUpdate(newValue);
        RenderContent(newValue);
    }

    private void RenderContent(IContentData page)
    {
        if (page.Content is not { } content)
            return;
        if (_pendingRender is null)
            EngineLast.ExecuteInLateUpdate(Render);
        _pendingRender = content;
    }

    /// The same page again changes in place; another one begins anew, at its top.
    private void Render()
    {
        var content = _pendingRender;
        _pendingRender = null;
        if (!Exists || content is null || _context is null)
            return;
        Placeholder?.Active = false;
        var url = content["fetched_from"].AsText.Split('?')[0];
        var isNew = url != _renderedUrl;
        _renderedUrl = url;
        if (isNew)
            ContentItemRenderer.Clear();
        _context.Animated = !isNew;
        ContentItemRenderer.Render(content, _context);
        if (isNew && ScrollToTopOnReload is { } view)
            view.NormalisedPosition = Vector2.One;
    }
}
