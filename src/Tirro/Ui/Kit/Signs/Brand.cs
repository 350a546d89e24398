/*
 * Composes the logo from shapes whose measures are fractions of one width, so that it scales as a
 * whole. The strings are as long as the sign is wide, and the round mask trims their ends.
 */
namespace Tirro.UI;

/// <summary>Draws the application's logo: a sound hole with a ring and four strings.</summary>
internal static class Brand
{
    public static SceneObject Logo(RectNode rect)
    {
        // Only the width counts, so the rectangle should be square. The strings' centres lie at
        // -0.18, -0.06, 0.06 and 0.18 of it, evenly about the middle.
        var size = rect.SizeDelta.X;
        return new SceneObject("Sign")
        {
            rect, new RoundedImage { Radius = CornerRadius.Capsule, Colour = Theme.Colour("action-primary") },
            new Mask { Radius = size / 2 },
            new SceneObject("Ring")
            {
                Anchored.Middle(size * 0.78f, size * 0.78f),
                new Ring { Thickness = size * 0.055f, Colour = Theme.Colour("accent1") },
            },
            new SceneObject("Hole")
            {
                Anchored.Middle(size * 0.5f, size * 0.5f),
                new RoundedImage { Radius = CornerRadius.Capsule, Colour = Theme.Colour("wood/900") },
            },
        }.With(Enumerable.Range(0, 4).Select(i => new SceneObject("String")
        {
            Anchored.Middle(size * 0.035f, size, size * (0.12f * i - 0.18f)),
            new RoundedImage { Colour = Theme.Colour("surface-page") },
        }));
    }
}
