namespace Tirro.UI;

/// <summary>The sign of the application: a sound hole with its ring, and four strings.</summary>
internal static class Brand
{
    public static SceneObject Sign(RectNode place)
    {
        var size = place.SizeDelta.X;
        return new SceneObject("Sign")
        {
            place, new RoundedImage { Radius = Radii.Capsule, Colour = Looks.Colour("action-primary") },
            new Mask { Radius = size / 2 },
            new SceneObject("Ring")
            {
                Place.Middle(size * 0.78f, size * 0.78f),
                new Ring { Thickness = size * 0.055f, Colour = Looks.Colour("accent1") },
            },
            new SceneObject("Hole")
            {
                Place.Middle(size * 0.5f, size * 0.5f),
                new RoundedImage { Radius = Radii.Capsule, Colour = Looks.Colour("wood/900") },
            },
        }.With(Enumerable.Range(0, 4).Select(i => new SceneObject("String")
        {
            Place.Middle(size * 0.035f, size, size * (0.12f * i - 0.18f)),
            new RoundedImage { Colour = Looks.Colour("surface-page") },
        }));
    }
}
