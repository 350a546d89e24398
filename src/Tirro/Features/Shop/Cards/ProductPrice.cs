using System.Globalization;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Shopify;

/// <summary>The item of a product, whose card shows the price.</summary>
internal abstract record PricedItem : CardItem
{
    public string Price { get; init; } = "";

    [JsonName("priceCurrency")]
    public string PriceCurrency { get; init; } = "";

    /// <summary>The price before it was reduced.</summary>
    [JsonName("normalPrice")]
    public string NormalPrice { get; init; } = "";

    [JsonName("normalPriceCurrency")]
    public string NormalPriceCurrency { get; init; } = "";

    /// <summary>The list of variants as the store sends it, within another list.</summary>
    public JsonNode Variants { get; init; } = JsonNode.Missing;
}

/// <summary>The price of a product, as formatted text.</summary>
/// <param name="Current">What the product costs now.</param>
/// <param name="Former">What it cost before; empty if that wasn't more.</param>
internal readonly record struct ProductPrice(string Current, string Former)
{
    /// <summary>Reads the price from the first available variant if that is reduced, otherwise from the
    /// product.</summary>
    /// <param name="item">The product.</param>
    /// <param name="format">The text around each price.</param>
    public static ProductPrice Of(PricedItem item, string format = "{0}")
    {
        var variant = item.Variants[0].Items.FirstOrDefault(static variant => variant["availableForSale"].AsBool);
        var (currentAmount, formerAmount) = variant is not null && variant.Has("compareAtPriceV2")
            && variant.Has("priceV2")
            ? (variant["priceV2"]["amount"].AsText, variant["compareAtPriceV2"]["amount"].AsText)
            : (item.Price, item.NormalPrice);
        ProductPrice price = new(
            Format(currentAmount, item.PriceCurrency), Format(formerAmount, item.NormalPriceCurrency));
        var isReduced = price.Former != price.Current && ValueOf(currentAmount) < ValueOf(formerAmount);
        return isReduced ? price : price with { Former = "" };

        string Format(string amount, string currency) =>
            Price.FormatPriceString(amount, currency) is { Length: > 0 } price
                ? string.Format(CultureInfo.CurrentCulture, format, price)
                : "";

        static decimal ValueOf(string amount) =>
            decimal.TryParse(amount, NumberStyles.Number, CultureInfo.InvariantCulture, out var value)
                ? value : 0;
    }

    /// <summary>Builds a label with the price, and the former one struck through.</summary>
    public SceneObject Build(string style)
    {
        SceneObject tag = new("Price")
        {
            new HorizontalGroup { Spacing = 8, Alignment = new(0, 0.5f) },
            new SceneObject("Now") { Parts.Label(Current, style) },
        };
        return Former.Length == 0 ? tag : tag.With(new SceneObject("Before")
        {
            Parts.Label(Former, "Caption 1"),
            new SceneObject("Line")
            {
                new RectNode { AnchorMin = new(0, 0.5f), AnchorMax = new(1, 0.5f), SizeDelta = new(2, 1.2f) },
                new LayoutElement { Ignored = true },
                new RoundedImage { Colour = Theme.Colour("text-secondary"), IsHitTestVisible = false },
            },
        });
    }
}
