/*
 * Draws one picture card from JSON. `Build` assembles the card with a private instance inside it,
 * and `Render` then fills that instance's image, button and words from a `StorePictureItem`.
 * `Render` can run again on the same card: it overwrites the link and the image and builds the
 * words anew.
 */
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Shopify;

/// <param name="Header">The words above the title.</param>
/// <param name="Title">The name of the product in the picture; null if it shows none.</param>
/// <param name="ShopifyUrl">The picture's address, if it comes from the store's own server.</param>
[GenerateJson]
internal sealed partial record StorePictureItem(
    string Image = "", string Header = "", string? Title = null, string Link = "", string? ShopifyUrl = null)
    : PricedItem;

/// <summary>A picture of a gallery, which may have a title, a price and a link.</summary>
internal sealed class StorePicture : ContentItemRenderer
{
    private const float Width = 372;
    private const float Radius = 24;

    /// <summary>
    /// The image is added after the button and takes no pointer hits, so that clicks on the picture
    /// can reach the button.
    /// </summary>
    private readonly TileImage _image = new() { IsHitTestVisible = false };
    private readonly Button _button;
    private readonly SceneObject _text = new("Words")
    {
        Anchored.Inside(20, 0, 192, 0),
        new VerticalGroup { Spacing = 6, Alignment = new(0, 0.5f), ForceExpand = (true, false) },
    };

    private string _link = "";

    /// <summary>
    /// The handler reads `_link` at the click, not here, so one handler serves whichever item was
    /// rendered last.
    /// </summary>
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

    public override void Render(JsonNode json, IContentRenderingContext context)
    {
        StorePictureItem item = new(json);
        _link = item.Link;
        // An item without a link has "" here, which disables the button, so a click never pushes
        // an empty URL.
        _button.Enabled = _link.Length > 0;
        FetchImage(_image, context.Assets.Sprite(item.Image));
        // The old words go before the title is checked; otherwise a card that changes to an item
        // without a title would keep the previous product's name and price.
        _text.DestroyChildren();
        // Only null means a picture without words. A title of "" still gets the header, the gap
        // and the price.
        if (item.Title is not null)
        {
            _text.With(
                new SceneObject("Header")
                {
                    Parts.Label(item.Header.ToUpperInvariant(), "Overline", "text-primary"),
                },
                new SceneObject("Title") { Parts.Label(item.Title, "Heading 2") },
                new SceneObject("Room") { new LayoutElement { Preferred = new(-1, 2) } },
                ProductPrice.Of(item).Build("Heading 3"));
        }
    }
}
