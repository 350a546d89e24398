using System.Globalization;
using Tirro.UI;

namespace Tirro.Shopify;

/// <summary>What a product costs, and what it cost before where that was more.</summary>
internal readonly record struct ProductPrice(string Now, string Before)
{
    /// <summary>The first variant that can be had decides, if the store has reduced it; otherwise the product
    /// itself.</summary>
    /// <param name="format">What is said around each price.</param>
    public static ProductPrice Of(JsonNode item, string format = "{0}")
    {
        var variant = item["variants"][0].Items.FirstOrDefault(static variant => variant["availableForSale"].AsBool);
        var (now, before) = variant is not null && variant.Has("compareAtPriceV2") && variant.Has("priceV2")
            ? (variant["priceV2"]["amount"], variant["compareAtPriceV2"]["amount"])
            : (item["price"], item["normalPrice"]);
        ProductPrice price = new(
            Say(now, item["priceCurrency"]), Say(before, item["normalPriceCurrency"]));
        var isReduced = price.Before != price.Now && ValueOf(now) < ValueOf(before);
        return isReduced ? price : price with { Before = "" };

        string Say(JsonNode amount, JsonNode currency) =>
            Price.FormatPriceString(amount.AsText, currency.AsText) is { Length: > 0 } price
                ? string.Format(CultureInfo.CurrentCulture, format, price)
                : "";

        static decimal ValueOf(JsonNode amount) =>
            decimal.TryParse(amount.AsText, NumberStyles.Number, CultureInfo.InvariantCulture, out var value)
                ? value : 0;
    }

    /// <summary>The price, and the former one struck through beside it.</summary>
    public SceneObject Build(string style)
    {
        SceneObject tag = new("Price")
        {
            new HorizontalGroup { Spacing = 8, Alignment = new(0, 0.5f) },
            new SceneObject("Now") { Parts.Label(Now, style) },
        };
        return Before.Length == 0 ? tag : tag.With(new SceneObject("Before")
        {
            Parts.Label(Before, "Caption 1"),
            new SceneObject("Line")
            {
                new RectNode { AnchorMin = new(0, 0.5f), AnchorMax = new(1, 0.5f), SizeDelta = new(2, 1.2f) },
                new LayoutElement { Ignored = true },
                new RoundedImage { Colour = Theme.Colour("text-secondary"), IsHitTestVisible = false },
            },
        });
    }
}
