/*
 * Renders a product in two forms that share one Render method: a card to press, from Build, and
 * the description on the product's page, from BuildDetails. Both create the frame once, and each
 * Render replaces the words, stores the link and updates the sold-out label. A missing picture
 * marks the description, which gets larger text styles and a height that follows its content.
 * Prices come from ProductPrice.
 */
using System.Globalization;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Shopify;

/// <param name="Stock">How many there are.</param>
/// <param name="NoStock">Whether it is sold out; null if that isn't known.</param>
[GenerateJson("shop_product", "shop_whole_product")]
internal sealed partial record ProductItem(
    string Title = "", string Model = "", string Image = "", string Link = "", string Stock = "",
    bool? NoStock = null) : PricedItem;

/// <summary>The card of a product, with its picture, price and stock.</summary>
public sealed class ShopifyProductRenderer : ContentItemRenderer
{
    /// <summary>The height of a card whose title fits into one line.</summary>
    private const float OneLineHeight = 224;
    private const float PictureHeight = 100;

    /// <summary>Titles with more characters take two lines.</summary>
    private const int MaxLineLength = 17;

    /// <summary>
    /// Added once to the height of a card with a long title.
    /// </summary>
    private const float SecondLineHeight = 22;
    private const float SoldOutAlpha = 0.6f;

    private readonly SceneObject _text;
    /// <summary>
    /// Kept outside _text, so that neither replacing the words nor fading them touches it.
    /// </summary>
    private readonly SceneObject _outOfStock;

    /// <summary>Fades the text of a product that is sold out, but not the label that says so.</summary>
    private readonly Group _textGroup = new();
    /// <summary>
    /// Sits on the image alone, beside the sold-out label, so the label stays opaque while the
    /// picture fades. BuildDetails doesn't place it, since it has no picture.
    /// </summary>
    private readonly Group _pictureGroup = new();

    /// <summary>
    /// Null in the description built by BuildDetails; Render tells the two forms apart by it.
    /// </summary>
    private readonly TileImage? _image;
    private string _link = "";

    private ShopifyProductRenderer(TileImage? image, RectNode soldOutRect)
    {
        _image = image;
        _outOfStock = BuildSoldOutLabel(soldOutRect);
        _text = new("Words") { _textGroup };
    }

    /// <summary>
    /// Wraps each formatted price, the former one too, so it needs the placeholder {0}.
    /// </summary>
    public string PriceFormatString { get; init; } = "{0}";

    public string StockFormatString { get; init; } = "{0} in stock";

    /// <summary>Builds a card that opens the product's page.</summary>
    public static SceneObject Build()
    {
        TileImage image = new() { IsHitTestVisible = false };
        ShopifyProductRenderer card = new(image, Anchored.TopLeft(8, 8, 72, 24));
        // The words start 120 from the top, below the picture, which leaves them 104 of the 224 of
        // a one-line card.
        card._text.Add(Anchored.Inside(12, PictureHeight + 20, 8, 0));
        card._text.Add(new VerticalGroup { Spacing = 6, ForceExpand = (true, false) });
        return new("Product card")
        {
            Anchored.Top(OneLineHeight), card,
            new RoundedImage { Radius = Cards.Radius, Shadow = Theme.Elevation("1") },
            new Button { Clicked = { card.Select } }, new FocusRing { Radius = Cards.Radius },
            new HoverShade { Radius = Cards.Radius },
            new SceneObject("Picture")
            {
                Anchored.Top(PictureHeight, 10, 10), new Mask { Radius = 12 },
                new RoundedImage { Radius = 12, Colour = Theme.Colour("surface-sunken") },
                new SceneObject("Image") { RectNode.Fill(), card._pictureGroup, image }, card._outOfStock,
            },
            card._text,
        };
    }

    /// <summary>Builds the description on the product's own page.</summary>
    public static SceneObject BuildDetails()
    {
        ShopifyProductRenderer card = new(null, Anchored.TopRight(4, 10, 72, 24));
        card._text.Add(new VerticalGroup { Spacing = 4, ForceExpand = (true, false) });
        // Takes the label out of the vertical layout, so it keeps its place in the top right
        // corner instead of becoming a row below the words.
        card._outOfStock.Add(new LayoutElement { Ignored = true });
        return new("Product")
        {
            Anchored.Top(0), card, new SizeToContent { Vertical = Fit.Preferred },
            new VerticalGroup { Padding = new(4, 6), ForceExpand = (true, false) }, card._text, card._outOfStock,
        };
    }

    public override void Render(JsonNode json, IContentRenderingContext context)
    {
        ProductItem item = new(json);
        _link = item.Link;
        if (_image is not null)
            FetchImage(_image, context.Assets.Sprite(item.Image));
        _text.ReplaceChildren(
            new SceneObject("Names")
            {
                new VerticalGroup { ForceExpand = (true, false) },
                new SceneObject("Title") { Parts.Label(item.Title, _image is null ? "Heading 2" : "Title 2") },
                new SceneObject("Model") { Parts.Label(item.Model, _image is null ? "Body 1" : "Caption 1") },
            },
            ProductPrice.Of(item, PriceFormatString).Build(_image is null ? "Heading 3" : "Title 1"),
            new SceneObject("Stock")
            {
                Parts.Label(
                    string.Format(CultureInfo.CurrentCulture, StockFormatString, item.Stock), "Caption 2"),
            });
        // Unknown stock (null) hides the label just as false does.
        _outOfStock.Active = item.NoStock == true;
        // Text and picture fade together, to 0.6 when sold out and back to 1 when in stock. With
        // unknown stock both keep the alpha they have.
        if (item.NoStock is not null)
            _textGroup.Alpha = _pictureGroup.Alpha = _outOfStock.Active ? SoldOutAlpha : 1;
        // The number of characters stands in for a measurement: a title of 17 gives a height of
        // 224, one of 18 gives 246. The description is left out, since SizeToContent sets its
        // height.
        if (_image is not null)
            Rect.Height = OneLineHeight + (item.Title.Length > MaxLineLength ? SecondLineHeight : 0);
    }

    /// <summary>Opens the product's page.</summary>
    public void Select()
    {
        // The button is wired up before any product is rendered, so the link is read at the press.
        // While it is empty, a press does nothing.
        if (_link.Length > 0)
            RouterSingleton.PushUrl(_link);
    }

    /// <summary>
    /// Starts inactive, so nothing claims to be sold out before Render has read the stock.
    /// </summary>
    private static SceneObject BuildSoldOutLabel(RectNode rect) => new("Sold out", active: false)
    {
        rect, new RoundedImage { Radius = 8, Colour = Theme.Colour("grey/600"), IsHitTestVisible = false },
        Parts.Text(
            "Sold out", "Caption 1", RectNode.Fill(), "white/default", HorizontalAlignment.Center,
            VerticalAlignment.Middle),
    };
}
