using static Gallery.Parts;

namespace Gallery;

/// <summary>Lines through points, dotted paths, and shapes from path data.</summary>
public static class LinesScene
{
    private static readonly OutlineShape Head = new(
        "M8 12 C20 0 44 14 60 4 C76 14 100 0 112 12 C124 40 112 110 104 150 L84 200 L36 200 L16 150 C8 110 -4 40 8 12 Z",
        120, 200);

    public static SceneObject Build() => new SceneObject("Lines")
    {
        new Canvas(), new RoundedImage { Colour = Theme.Colour("surface-page") },
        Text("A chord over the weeks", "Caption 1", 20, 16),
        new SceneObject("Chart")
        {
            At(20, 44, 372, 110), new RoundedImage { Radius = 20, Shadow = Theme.Elevation("1") },
            new SceneObject("Weeks") { RectNode.Fill(24), Chart("a-chord", 10, 12, 26, 34, 52) },
        },
        Text("A path with dots", "Caption 1", 20, 176),
        Path(18, 0, Colour.White), Path(6, 14, Theme.Colour("coral/200")),
        Text("A shape, stretched", "Caption 1", 20, 376),
        Headstock(40, 404, 120, 200), Headstock(200, 430, 160, 120),
    };

    private static Line Chart(string colour, params float[] values) => new()
    {
        Points = [.. values.Select((v, i) => new Vector2(i * 81, v))], Thickness = 2.5f,
        Colour = Theme.Colour("text-primary"), FillColour = Theme.Colour(colour).WithAlpha(0.3f),
    };

    private static SceneObject Path(float thickness, float gap, Colour colour) => new("Path")
    {
        At(20, 204, 372, 150),
        new Line
        {
            Points = [new(20, 130), new(110, 40), new(190, 110), new(280, 20), new(350, 90)], IsSmooth = true,
            Thickness = thickness, DotSpacing = gap, Colour = colour,
        },
    };

    private static SceneObject Headstock(float x, float y, float width, float height) => new("Headstock")
    {
        At(x, y, width, height),
        new Outline
        {
            Shape = Head, Gradient = Theme.Gradient("tonewood"), Border = 3, BorderColour = Theme.Colour("wood/600"),
        },
    };
}
