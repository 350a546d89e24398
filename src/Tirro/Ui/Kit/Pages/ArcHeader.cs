namespace Tirro.UI;

/// <summary>The coloured head of a page, which ends in an arc, with rings around its centre.</summary>
internal static class ArcHeader
{
    /// <summary>Builds the head.</summary>
    /// <param name="sag">How far the arc rises from its middle to the sides.</param>
    public static SceneObject Build(string gradient, float width, float height, float sag)
    {
        // The diameter of the circle whose arc rises by this much over the width.
        var disc = (width * width / 4 + sag * sag) / sag;
        RectNode colours = new() { Anchor = new(0.5f, 0), Pivot = new(0.5f, 0), SizeDelta = new(width, height) };
        return new("Head")
        {
            new RectNode { Anchor = new(0.5f, 1), Pivot = new(0.5f, 1), SizeDelta = new(width, height) }, new Mask(),
            new SceneObject("Disc")
            {
                new RectNode { Anchor = new(0.5f, 0), Pivot = new(0.5f, 0), SizeDelta = new(disc) },
                new Mask { Radius = disc / 2 },
                new SceneObject("Colours")
                {
                    colours, new RoundedImage { Gradient = Theme.Gradient(gradient) },
                    new SceneObject("Middle")
                    {
                        new RectNode { Anchor = new(0.5f, 0), Position = new(0, 40), SizeDelta = Vector2.Zero },
                    }.With(Parts.Waves(70, 2, 4, 0.18f)),
                },
            },
        };
    }
}
