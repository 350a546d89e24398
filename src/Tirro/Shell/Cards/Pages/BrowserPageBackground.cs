namespace Tirro.Browser;

using Orvo.Core;

/// <summary>The picture or the colour behind the cards of a page, if its document wants one. It is as long as the list,
/// and moves along with it.</summary>
public sealed class BrowserPageBackground : LifecycleBehaviour
{
    private readonly Image _look = new() { IsHitTestVisible = false };
    private readonly SceneObject _picture = PageBackground.Build();
    private readonly ScrollView _view;

    private BrowserPageBackground(ScrollView view)
    {
        _view = view;
        _picture.Add(RectNode.Fill());
    }

    /// <summary>So far above the cards it reaches, as a part of the view.</summary>
    public float OffsetTop { get; set; }

    /// <summary>Below 0 it reaches below them.</summary>
    public float OffsetBottom { get; set; }

    public static SceneObject Build(ScrollView view, out BrowserPageBackground background)
    {
        background = new(view);
        return new("Background", active: false) { new RectNode(), background, background._look, background._picture };
    }

    public void SetBackgrounds(JsonNode page, IContentRenderingContext context)
    {
        var picture = page.Has("background") ? page["background"].AsText : page["background_image"].AsText;
        Object.Active = picture.Length > 0 || page.Has("background_color");
        if (!Object.Active)
            return;
        _picture.Active = picture.Length > 0;
        _look.Colour = _picture.Active ? Colour.White : Theme.Colour(page["background_color"].AsText);
        if (_picture.Active)
            _picture.Get<PageBackground>()?.Render(JsonNode.Object(("image", picture)), context);
        SetupOffsets(picture.Length > 0 ? page["background_offsets"] : JsonNode.Missing);
        Follow();
    }

    protected override void EnableStep()
    {
        base.EnableStep();
        SubscribeUntilDisable(_view.Moved, _ => Follow());
    }

    private void SetupOffsets(JsonNode offsets)
    {
        OffsetBottom = offsets["bottom"].AsFloat;
        OffsetTop = offsets["top"].AsFloat;
    }

    /// <summary>On a wide screen the background reaches past the cards on both sides.</summary>
    private void Follow()
    {
        var (content, aside) = (_view.Content, LayoutManager.IsLandscape ? 1 : 0);
        Rect.AnchorMin = content.AnchorMin + new Vector2(-aside, OffsetBottom);
        Rect.AnchorMax = content.AnchorMax + new Vector2(aside, OffsetTop);
        Rect.Pivot = content.Pivot;
        Rect.SizeDelta = content.SizeDelta;
        Rect.Position = content.Position;
    }
}
