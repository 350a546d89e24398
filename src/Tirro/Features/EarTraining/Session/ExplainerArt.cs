using Tirro.UI;

namespace Tirro.EarTraining;

/// <summary>Stands above an explanation that has no picture of its own: an ear, and the waves that reach it.</summary>
internal static class ExplainerArt
{
    private const float Height = 150, DiscSize = 76, Faint = 0.14f;

    public static SceneObject Build(Colour colour) => new("Art")
    {
        new LayoutElement { Preferred = new(-1, Height) }, new Mask { Radius = Cards.Radius },
        new RoundedImage { Radius = Cards.Radius, Colour = colour.WithAlpha(Faint) },
        new SceneObject("Waves") { Place.Middle(0, 0) }.With(Parts.Waves(34, 1.6f, 6, 0.5f)),
        new SceneObject("Disc")
        {
            Place.Middle(DiscSize, DiscSize),
            new RoundedImage { Radius = Radii.Capsule, Shadow = Looks.Elevation("2") },
            new SceneObject("Ear") { Place.Middle(40, 40), new Icon { Shape = Looks.Icon("ear"), Colour = colour } },
        },
    };
}
