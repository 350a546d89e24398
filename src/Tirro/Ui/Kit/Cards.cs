namespace Tirro.UI;

/// White ground for what belongs together.
public static class Cards
{
    public const float Padding = 16;
    public const float Radius = 20;

    /// As large as its place.
    public static SceneObject Card(string name, RectNode place) => new(name)
    {
        place, new RoundedImage { Radius = Radius, Shadow = Looks.Elevation("1") },
    };

    /// As high as what stands in it, one below the other.
    public static SceneObject Column(string name, float spacing, params IEnumerable<SceneObject> content) =>
        new SceneObject(name)
        {
            new RoundedImage { Radius = Radius, Shadow = Looks.Elevation("1") },
            new VerticalGroup { Padding = new(Padding), Spacing = spacing, ForceExpand = (true, false) },
        }.With(content);

    /// The small capitals above a card.
    public static SceneObject Caption(string text) => new(text)
    {
        new LayoutElement { Preferred = new(-1, 20) },
        Parts.Text(text, "Overline", Place.Inside(4, 0, 0, 0), vertical: VerticalAlignment.Bottom),
    };
}
