using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Shopify;

/// <summary>A picture of a gallery, which may have a title, a price and a link.</summary>
internal sealed class StorePicture : ContentItemRenderer
{
    private const float Width = 372;
    private const float Radius = 24;

    private readonly TileImage _image = new() { IsHitTestVisible = false };
    private readonly Button _button;
    private readonly SceneObject _text = new("Words")
    {
        Anchored.Inside(20, 0, 192, 0),
        new VerticalGroup { Spacing = 6, Alignment = new(0, 0.5f), ForceExpand = (true, false) },
    };

    private string _link = "";

    private StorePicture() => _button = new() { Clicked = { () => RouterSingleton.PushUrl(_link) } };

    public static SceneObject Build()
    {
        StorePicture picture = new();
        return new("Store picture")
        {
            new RectNode { SizeDelta = new(Width, 0) }, new Group(), picture,
            new RoundedImage
            {
                Radius = Radius, Colour = Theme.Colour("surface-sunken"), Shadow = Theme.Elevation("2"),
            },
            picture._button, new FocusRing { Radius = Radius },
            new SceneObject("Picture")
            {
                RectNode.Fill(), new Mask { Radius = Radius },
                new SceneObject("Image") { RectNode.Fill(), picture._image },
            },
            picture._text,
        };
    }

    public override void Render(JsonNode item, IContentRenderingContext context)
    {
        _link = item["link"].AsText;
        _button.Enabled = _link.Length > 0;
        FetchImage(_image, context.Assets.Sprite(item["image"].AsText));
        _text.DestroyChildren();
        if (item.Has("title"))
        {
            _text.With(
                new SceneObject("Header")
                {
                    Parts.Label(item["header"].AsText.ToUpperInvariant(), "Overline", "text-primary"),
                },
                new SceneObject("Title") { Parts.Label(item["title"].AsText, "Heading 2") },
                new SceneObject("Room") { new LayoutElement { Preferred = new(-1, 2) } },
                ProductPrice.Of(item).Build("Heading 3"));
        }
    }
}
