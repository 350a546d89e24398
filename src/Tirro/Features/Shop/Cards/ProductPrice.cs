using System.Globalization;
using Tirro.UI;

namespace Tirro.Shopify;

/// <summary>The price of a product, as formatted text.</summary>
/// <param name="Current">What the product costs now.</param>
/// <param name="Former">What it cost before; empty if that wasn't more.</param>
internal readonly record struct ProductPrice(string Current, string Former)
{
    /// <summary>Reads the price from the first available variant if that is reduced, otherwise from the
    /// product.</summary>
    /// <param name="item">The product.</param>
    /// <param name="format">The text around each price.</param>
    public static ProductPrice Of(JsonNode item, string format = "{0}")
    {
        // The page's template puts the list of variants into another list.
        var variant = item["variants"][0].Items.FirstOrDefault(static variant => variant["availableForSale"].AsBool);
        var (currentAmount, formerAmount) = variant is not null && variant.Has("compareAtPriceV2")
            && variant.Has("priceV2")
            ? (variant["priceV2"]["amount"], variant["compareAtPriceV2"]["amount"])
            : (item["price"], item["normalPrice"]);
        ProductPrice price = new(
            Format(currentAmount, item["priceCurrency"]), Format(formerAmount, item["normalPriceCurrency"]));
        var isReduced = price.Former != price.Current && ValueOf(currentAmount) < ValueOf(formerAmount);
        return isReduced ? price : price with { Former = "" };

        string Format(JsonNode amount, JsonNode currency) =>
            Price.FormatPriceString(amount.AsText, currency.AsText) is { Length: > 0 } price
                ? string.Format(CultureInfo.CurrentCulture, format, price)
                : "";

        static decimal ValueOf(JsonNode amount) =>
            decimal.TryParse(amount.AsText, NumberStyles.Number, CultureInfo.InvariantCulture, out var value)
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
