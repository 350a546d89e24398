using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Learn;

/// <summary>The heading of a unit, with its duration.</summary>
public sealed class LearnUnitDivider : ContentItemRenderer
{
    /// <summary>The height, with more space above the name than below it.</summary>
    public const float Height = 34;

    /// <summary>The height on a wide page, where cards stand in rows.</summary>
    public const float WideHeight = 44;

    private const float ExtraTop = 12;

    private LearnUnitDivider() { }

    public static SceneObject Build() => new("Unit") { Anchored.Top(Height), new Group(), new LearnUnitDivider() };

    public override void Render(JsonNode item, IContentRenderingContext context)
    {
        var top = Rect.Height > Height ? 0 : ExtraTop;
        var accent = item.Has("unit") ? "accent-" + item["unit"].AsText : "text-secondary";
        Object.ReplaceChildren(
            [
                new SceneObject("Words")
                {
                    Anchored.Inside(0, top, 0, 0), Parts.Icon(item["icon"].AsText, Anchored.Left(0, 28, 28), accent),
                    Parts.Line(item["content"].AsText, "Heading 2", Anchored.Inside(40, 0, 100, 0)),
                }.With(BuildDuration(item["subtitle"].AsText, accent, item["subtitle-color"].AsText)),
            ]);
    }

    /// <summary>Builds the label with the duration. Its background is white if the page sets none.</summary>
    private static IEnumerable<SceneObject> BuildDuration(string text, string colour, string background)
    {
        if (text.Length > 0)
        {
            yield return new("Duration")
            {
                Anchored.Right(0, 76, 26),
                new RoundedImage
                {
                    Radius = CornerRadius.Capsule,
                    Colour = Theme.Colour(background.Length > 0 ? background : "surface-white"),
                },
                Parts.Text(text, "Button 2", RectNode.Fill(), colour, HorizontalAlignment.Center,
                    VerticalAlignment.Middle),
            };
        }
    }
}
