/*
 * Shows rounded shapes in three rows of five, each under a caption, and then three masks over
 * stripes. Build chains With calls, and Row and Masked turn plain images and masks into placed
 * objects. The y values are set by hand, so a change in one row's height means moving what comes
 * below.
 */
using static Gallery.Parts;

namespace Gallery;

/// <summary>Rounded shapes with corners, borders, gradients, shadows and masks.</summary>
public static class ShapesScene
{
    public static SceneObject Build() => new SceneObject("Shapes")
    {
        new Canvas(), new RoundedImage { Colour = Theme.Colour("surface-page") },
        Text("Corners and borders", "Caption 1", 20, 16),
    }
        .With(Row(40, 64, new() { Colour = Blue }, new() { Colour = Blue, Radius = 16 },
            new() { Colour = Blue, Radius = new(28, 0, 28, 8) }, new() { Colour = Blue, Radius = CornerRadius.Capsule },
            new() { Radius = 16, Border = 4, BorderColour = Blue }))
        .With(Text("Gradients: 0, 45, 90 degrees, many colours, fading out", "Caption 1", 20, 120, width: 380))
        .With(Row(144, 64, Running(0), Running(45), Running(90), new() { Radius = 16, Gradient = Rainbow() },
            new() { Radius = 16, Gradient = new(Blue, Blue.WithAlpha(0)) }))
        .With(Text("Elevation 1, 2, 3, half transparent, soft edge", "Caption 1", 20, 224, width: 380))
        .With(Row(256, 64, Raised("1"), Raised("2"), Raised("3"), Raised("3", 0.5f),
            new() { Colour = Blue, Softness = 12 }))
        .With(Text("Masks: round, and soft towards the edges", "Caption 1", 20, 360, width: 380))
        .With(
            Masked(20, new Mask { Radius = 40 }), Masked(148, new Mask { Softness = new(30, 0) }),
            Masked(276, new Mask { Softness = new(20) }));

    private static Colour Blue => Theme.Colour("blue/400");

    /// <summary>
    /// Shapes are 66 wide and start every 76, which leaves gaps of 10. The fifth runs from 324 to
    /// 390.
    /// </summary>
    private static IEnumerable<SceneObject> Row(float y, float height, params IEnumerable<RoundedImage> shapes) =>
        shapes.Select((shape, i) => new SceneObject("Shape") { At(20 + i * 76, y, 66, height), shape });

    private static RoundedImage Running(float angle) =>
        new() { Radius = 16, Gradient = new(Theme.Colour("c-chord"), Theme.Colour("a-chord"), angle) };

    /// <summary>
    /// The alpha applies to the white fill, so the fourth shape shows how the shadow looks with a
    /// half-transparent one.
    /// </summary>
    private static RoundedImage Raised(string elevation, float alpha = 1) =>
        new() { Radius = 16, Colour = Colour.White.WithAlpha(alpha), Shadow = Theme.Elevation(elevation) };

    /// <summary>
    /// Seven stops run from 0 to 6 / 6 = 1, while the hues end at 6 / 7, because a hue of 1 would
    /// be the first red again.
    /// </summary>
    private static Gradient Rainbow() =>
        new(0, [.. Enumerable.Range(0, 7).Select(i => new Gradient.Stop(i / 6f, Colour.FromHsv(i / 7f, 0.6f, 1)))]);

    /// <summary>
    /// Six stripes of 20 make 120 in a frame of 116, so the mask cuts 4 off the last one.
    /// </summary>
    private static SceneObject Masked(float x, Mask mask) => new SceneObject("Masked") { At(x, 384, 116, 80), mask }
        .With(Enumerable.Range(0, 6).Select(i => new SceneObject("Stripe")
        {
            At(i * 20, 0, 20, 80), new Image { Colour = Theme.Colour(i % 2 == 0 ? "g-chord" : "f-chord") },
        }));
}
