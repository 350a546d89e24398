using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Shopify;

/// <summary>A page with a gallery. It keeps the index of the visible picture, because the gallery is rebuilt when the
/// page refreshes.</summary>
internal interface IGalleryContext
{
    int ShownPictureIndex { get; set; }
}

[GenerateJson("shop_gallery")]
internal sealed partial record GalleryItem() : CardItem
{
    public IReadOnlyList<StorePictureItem> Images { get; init; } = [];
}

/// <summary>A gallery of pictures, with a dot for each.</summary>
public sealed class ShopifyImageBrowserRenderer : ContentItemRenderer, ISizeListener
{
    public const float Height = PictureHeight + 24;

    private const float PictureHeight = 180;
    private const float Gap = 12;
    private const float ScrollSeconds = 0.25f;

    /// <summary>How far the neighbours of the current picture are visible beyond the products below it. On a wide page
    /// that is up to the window's edge.</summary>
    private const float VisibleBeyondProducts = PageFrame.WideMargin;

    /// <summary>How long a flick moves the pictures on, at its speed.</summary>
    private const float FlickSeconds = 0.15f;

    private readonly List<RoundedImage> _dots = [];
    private readonly SceneObject _dotRow = new("Dots")
    {
        Anchored.Bottom(24), new HorizontalGroup { Alignment = new(0.5f, 0.5f) }, new FocusRow(),
    };

    private readonly Mask _mask = new() { Outset = VisibleBeyondProducts };
    private readonly PictureView _view;
    private readonly ContentBrowserRenderer _pictures;
    private IGalleryContext? _page;
    private int _activeIndex;

    private ShopifyImageBrowserRenderer()
    {
        RectNode content = new() { AnchorMin = Vector2.Zero, AnchorMax = new(0, 1), Pivot = new(0, 0.5f) };
        _view = new(SnapToPicture) { Content = content, Horizontal = true, Vertical = false };
        _pictures = new()
        {
            Content = new("Pictures") { content }, VirtualizeScrollRect = _view, Layout = ContentLayout.Horizontal,
            JsonContentString = "images", Spacing = Gap,
            // The list ends with its last picture centred.
            Padding = new(PageFrame.Margin, 0, -Gap, 0),
            FallbackTemplate = StorePicture.Build,
        };
    }

    private int LastIndex => _dots.Count - 1;

    public static SceneObject Build()
    {
        ShopifyImageBrowserRenderer gallery = new();
        return new("Gallery")
        {
            Anchored.Top(Height), new Group(), gallery, gallery._mask,
            new SceneObject("View")
            {
                Anchored.Top(PictureHeight, 0, -PageFrame.Margin), gallery._view, gallery._pictures, new FocusRow(),
                gallery._pictures.Content,
            },
            gallery._dotRow,
        };
    }

    /// <summary>Shows the pictures. Those that come from the store's own server have to be registered first.</summary>
    public override void Render(JsonNode json, IContentRenderingContext context)
    {
        GalleryItem item = new(json);
        if (context.Assets is ShopifyAssetProvider store)
        {
            foreach (var url in item.Images.Select(static picture => picture.ShopifyUrl).OfType<string>())
                store.AddShopifyUrl(url);
        }

        _page = context as IGalleryContext;
        var shown = _page?.ShownPictureIndex ?? _activeIndex;
        _pictures.Render(json, context);
        ShowDots(item.Images.Count);
        if (LastIndex > 0)
            _view.NormalisedPosition = new(Math.Min(1, (float)shown / LastIndex), 1);
    }

    /// <summary>Lets the row of pictures fade out before the edges of a very wide window.</summary>
    public void SizeChanged() =>
        _mask.Softness = Rect.Width < PageFrame.MaxListWidth ? Vector2.Zero : new(VisibleBeyondProducts, 0);

    public void Clear()
    {
        _pictures.Clear();
        ShowDots(0);
    }

    /// <summary>Scrolls to the picture at an index.</summary>
    public void Selected(int index)
    {
        _view.StopMoving();
        _view.TweenFloat(
            () => _view.NormalisedPosition.X, MoveTo, LastIndex > 0 ? (float)index / LastIndex : 0, ScrollSeconds)
            .OwnedBy(this);

        void MoveTo(float position) => _view.NormalisedPosition = new(position, 1);
    }

    protected override void EnableStep()
    {
        base.EnableStep();
        SubscribeUntilDisable(_view.Moved, UpdateElementVisibility);
    }

    protected override void DisableStep()
    {
        Stage.Running.Tweens.Kill(this, complete: true);
        base.DisableStep();
    }

    private void ShowDots(int count)
    {
        if (count == _dots.Count)
            return;
        _dotRow.DestroyChildren();
        _dots.Clear();
        for (var i = 0; i < count; i++)
        {
            var index = i;
            RoundedImage dot = new() { Radius = CornerRadius.Capsule };
            _dots.Add(dot);
            _dotRow.Add(new SceneObject("Dot")
            {
                new LayoutElement { Preferred = new(16, 24) }, new Touchable(),
                new Button { Clicked = { () => Selected(index) } }, new FocusRing(),
                new SceneObject("Look") { Anchored.Middle(8, 8), dot },
            });
        }

        _dotRow.Active = count > 1;
        HighlightDot(Math.Clamp(_activeIndex, 0, Math.Max(0, LastIndex)));
    }

    private void UpdateElementVisibility(Vector2 position)
    {
        var count = _dots.Count;
        var index = Math.Clamp((int)(position.X * count), 0, Math.Max(0, count - 1));
        if (index != _activeIndex)
            HighlightDot(index);
    }

    private void HighlightDot(int index)
    {
        _activeIndex = index;
        _page?.ShownPictureIndex = index;
        for (var i = 0; i < _dots.Count; i++)
            _dots[i].Colour = Theme.Colour(i == index ? "blue/700" : "grey/300");
    }

    /// <summary>Scrolls to the nearest picture, considering the speed of a flick.</summary>
    private void SnapToPicture(float speed)
    {
        var scrollWidth = _view.Content.Width - _view.Viewport.Width;
        if (LastIndex > 0 && scrollWidth > 0)
        {
            Selected(Math.Clamp(
                (int)MathF.Round((_view.NormalisedPosition.X - speed * FlickSeconds / scrollWidth) * LastIndex),
                0, LastIndex));
        }
    }

    /// <summary>A scroll view that reports its speed when it is released.</summary>
    private sealed class PictureView(Action<float> released) : ScrollView
    {
        public override void DragEnd(PointerEvent pointer)
        {
            base.DragEnd(pointer);
            released(Velocity.X);
        }
    }
}
