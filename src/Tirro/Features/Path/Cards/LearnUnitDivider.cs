/*
 * Draws the heading of a unit from a content item: an icon, a title and, if the item has a
 * subtitle, a capsule with that text at the right. The object starts without content, and each
 * render refills it.
 */
using Tirro.Browser;
using Tirro.UI;

namespace Tirro.Learning;

/// <summary>Where a unit begins: its name, and how long it takes.</summary>
public sealed class LearnUnitDivider : ContentItemRenderer
{
    public const float Height = 52;

    private LearnUnitDivider() { }

    public static SceneObject Build() => new("Unit") { Place.Top(Height), new Group(), new LearnUnitDivider() };

    public override void Render(JsonNode item, IContentRenderingContext context)
    {
        // The icon and the duration share this colour. A unit of "2" gives "accent-2", and an item
        // without a unit gets the secondary text colour.
        var accent = item.Has("unit") ? "accent-" + item["unit"].AsText : "text-secondary";
        Object.Refill(
            [
                Parts.Icon(item["icon"].AsText, Place.Left(0, 28, 28), accent),
                Parts.Line(item["content"].AsText, "Heading 2", Place.Inside(40, 0, 100, 0)),
                .. Duration(item["subtitle"].AsText, accent, item["subtitle-color"].AsText),
            ]);
    }

    /// <summary>On white, unless the page says otherwise.</summary>
    private static IEnumerable<SceneObject> Duration(string text, string colour, string ground)
    {
        // An empty text yields nothing, so the spread in the render adds no capsule. The title's
        // right inset of 100 leaves 16 beside the capsule's width of 84.
        if (text.Length > 0)
            yield return new("Duration")
            {
                Place.Right(0, 84, 26),
                new RoundedImage
                {
                    Radius = Radii.Capsule, Colour = Looks.Colour(ground.Length > 0 ? ground : "surface-white"),
                },
                Parts.Text(text, "Caption 2", RectNode.Fill(), colour, HorizontalAlignment.Center,
                    VerticalAlignment.Middle),
            };
    }
}
