namespace Tirro.Shell;

/// <summary>The picture or colour behind a page's cards, if its JSON names one. It is as long as the list, and scrolls
/// with it.</summary>
public sealed class BrowserPageBackground : LifecycleBehaviour
{
    private readonly Image _colour = new() { IsHitTestVisible = false };
    private readonly SceneObject _picture = PageBackground.Build();
    private readonly ScrollView _view;

    private BrowserPageBackground(ScrollView view)
    {
        _view = view;
        _picture.Add(RectNode.Fill());
    }

    /// <summary>How far the background reaches above the cards, as a fraction of their height.</summary>
    public float OffsetTop { get; set; }

    /// <summary>Where the background ends, as a fraction of the cards' height. Negative values lie below
    /// them.</summary>
    public float OffsetBottom { get; set; }

    public static SceneObject Build(ScrollView view, out BrowserPageBackground background)
    {
        background = new(view);
        return new("Background", active: false) { new RectNode(), background, background._colour, background._picture };
    }

    /// <summary>Shows the picture or colour that the page names, or nothing.</summary>
    public void SetBackgrounds(JsonNode page, IContentRenderingContext context)
    {
        var picture = page.Has("background") ? page["background"].AsText : page["background_image"].AsText;
        Object.Active = picture.Length > 0 || page.Has("background_color");
        if (!Object.Active)
            return;
        _picture.Active = picture.Length > 0;
        _colour.Colour = _picture.Active ? Colour.White : Theme.Colour(page["background_color"].AsText);
        if (_picture.Active)
            _picture.Get<PageBackground>()?.Render(new PictureItem(picture).ToJson(), context);
        SetupOffsets(picture.Length > 0 ? page["background_offsets"] : JsonNode.Missing);
        FollowList();
    }

    protected override void EnableStep()
    {
        base.EnableStep();
        SubscribeUntilDisable(_view.Moved, _ => FollowList());
    }

    private void SetupOffsets(JsonNode offsets)
    {
        OffsetBottom = offsets["bottom"].AsFloat;
        OffsetTop = offsets["top"].AsFloat;
    }

    /// <summary>Keeps the background at the position and size of the list. On a wide screen it reaches past the cards
    /// on both sides.</summary>
    private void FollowList()
    {
        var content = _view.Content;
        var extraWidth = LayoutManager.IsLandscape ? 1 : 0;
        Rect.AnchorMin = content.AnchorMin + new Vector2(-extraWidth, OffsetBottom);
        Rect.AnchorMax = content.AnchorMax + new Vector2(extraWidth, OffsetTop);
        Rect.Pivot = content.Pivot;
        Rect.SizeDelta = content.SizeDelta;
        Rect.Position = content.Position;
    }
}
