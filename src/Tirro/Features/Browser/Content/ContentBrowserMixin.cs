namespace Tirro.Browser;

using Orvo.Core;

/// Shows the document of a page model as cards, at most once a frame.
public sealed class ContentBrowserMixin : ViewModelComponent<IContentData>
{
    private IContentRenderingContext? _context;
    private string? _renderedUrl;
    private JsonNode? _pendingRender;
    private string? _pressedCard;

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

    protected override void EnableStep()
    {
        _pressedCard = null;
        SubscribeUntilDisable(Stage.Running.Pointers.Pressing, NotePress);
        base.EnableStep();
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

    /// What is pressed on a sheet is still about the card that has opened it.
    private void NotePress(Vector2 place)
    {
        if (PopupManager.Instance is not { IsPopupOpen: true })
            _pressedCard = Stage.Running.Painter.Hit(place) is { } hit ? ContentItemRenderer.IdOf(hit.Object) : null;
    }

    /// A list that is too short for that gets room at its end, until it changes again.
    private static void Scroll(ScrollView view, float way)
    {
        var content = view.Content;
        content.Position += new Vector2(0, way);
        content.Height = Math.Max(content.Height, content.Position.Y + view.Viewport.Height);
    }

    private string? FindCardInHand() =>
        (Stage.Running.Keys.Focused is Component control ? ContentItemRenderer.IdOf(control.Object) : null)
        ?? _pressedCard;

    /// The same page again changes in place; another one begins anew, at its top. A card that was pressed stays where
    /// it is seen, whatever comes or goes above it.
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
        var held = isNew ? null : FindCardInHand();
        var before = ContentItemRenderer.PlaceOf(held);
        _context.Animated = !isNew && before is null;
        ContentItemRenderer.Render(content, _context);
        if (ScrollToTopOnReload is not { } view)
            return;
        if (isNew)
            view.NormalisedPosition = Vector2.One;
        else if (ContentItemRenderer.PlaceOf(held) - before is { } way and not 0)
            Scroll(view, way);
    }
}
