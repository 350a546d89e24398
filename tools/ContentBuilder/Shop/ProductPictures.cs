/*
 * Paints five PNG files for each product: a card, three wide views and a banner. Write goes
 * through the products and hands each View to Paint, which draws a shaded ground with rings, then
 * moves, turns and scales the canvas and lets the product draw itself. Colours come by name from
 * the style tokens.
 */
using System.Text.Json.Nodes;
using ContentBuilder.Videos;
using SkiaSharp;

namespace ContentBuilder.Shop;

/// <summary>Draws the pictures of the shop's products: one for the card, three for the product's page, and a banner
/// with space for words.</summary>
internal sealed class ProductPictures
{
    /// <summary>
    /// X and Y are where the product's own origin lands, in units before the density is applied;
    /// Turn is in degrees.
    /// </summary>
    private readonly record struct View(string Suffix, int Width, int Height, float X, float Y, float Size, float Turn);

    /// <summary>
    /// Pixels for each unit: a card of 160 × 100 becomes 480 × 300, a wide view of 372 × 180
    /// becomes 744 × 360.
    /// </summary>
    private const int CardDensity = 3, WideDensity = 2;

    private const string Banner = "-banner";

    private static readonly View Card = new("", 160, 100, 80, 50, 0.74f, 0);

    /// <summary>
    /// The suffix ends the file name and also chooses the product's size and turn in Paint. The
    /// banner puts the product at 284 of 372, which leaves the left side free.
    /// </summary>
    private static readonly View[] Wide =
    [
        new("-1", 372, 180, 186, 90, 1.25f, 0), new(Banner, 372, 180, 284, 96, 1.45f, 0),
        new("-2", 372, 180, 170, 60, 2.7f, -14), new("-3", 372, 180, 196, 96, 1.1f, 38),
    ];

    private static readonly (string First, string Last)[] Grounds =
    [
        ("blue/100", "blue/300"), ("yellow/100", "yellow/300"), ("violet/100", "coral/100"), ("green/50", "green/100"),
    ];

    private readonly Palette _palette;
    private readonly JsonNode _colours;

    private ProductPictures(string tokens)
    {
        _palette = new(tokens);
        _colours = JsonNode.Parse(tokens)?["colors"] ?? throw new FormatException("No colours.");
    }

    public static void Write(string tokens, Func<string, string> pathOf)
    {
        ProductPictures pictures = new(tokens);
        // Shifts the grounds from product to product. The wide views count on from it, so the four
        // of one product all differ, while the card shares the ground of the first.
        var place = 0;
        foreach (var (name, product) in Products.All)
        {
            pictures.Paint(Card, place, CardDensity, product, pathOf($"shop/{name}.png"));
            for (var i = 0; i < Wide.Length; i++)
                pictures.Paint(Wide[i], place + i, WideDensity, product, pathOf($"shop/{name}{Wide[i].Suffix}.png"));
            place++;
        }
    }

    private void Paint(View view, int ground, int density, Products.Product product, string path)
    {
        using SKBitmap bitmap = new(view.Width * density, view.Height * density);
        using SKCanvas canvas = new(bitmap);
        // From here on everything is measured in the view's units, not in pixels.
        canvas.Scale(density);
        Brush brush = new(canvas, _palette);
        var (first, last) = Grounds[ground % Grounds.Length];
        using var whole = SKPath.ParseSvgPathData($"M0 0H{view.Width}V{view.Height}H0Z");
        brush.Shade(whole, Colour(first), Colour(last), isSlanted: true);
        // Radii and widths are shares of half the view's height, so the rings keep their
        // proportion to it in both formats.
        foreach (var (radius, width) in new[] { (1.83f, 0.057f), (1.48f, 0.144f), (1.06f, 0.057f), (0.71f, 0.144f) })
        {
            brush.Ring(
                view.Width, view.Height, view.Height * (radius - width) / 2 * 1.2f, SKColors.White.WithAlpha(90),
                view.Height * width / 2);
        }

        // The order matters: moved first, the product then turns and grows around its own origin.
        // The ground is already painted and stays as it is.
        canvas.Translate(view.X, view.Y);
        // A product without banner settings of its own gets its normal size and 12 degrees more.
        var (size, turn) = view.Suffix switch
        {
            "" => (product.OnCard, 0),
            Banner => product.OnBanner ?? (1, 12),
            _ => (1, 0),
        };
        canvas.RotateDegrees(view.Turn + product.Turn + turn);
        canvas.Scale(view.Size * size);
        product.Paint(brush, Colour);
        using var data = bitmap.Encode(SKEncodedImageFormat.Png, 100);
        using var file = File.Create(path);
        data.SaveTo(file);
    }

    /// <summary>Reads a colour whose last two digits are its opacity.</summary>
    private SKColor Colour(string name)
    {
        // The tokens put the opacity last, but SkiaSharp reads it first: #11223380 becomes
        // #80112233.
        var colour = $"{_colours[name]}";
        return SKColor.Parse($"#{colour[7..9]}{colour[1..7]}");
    }
}
