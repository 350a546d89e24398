using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Learn;

/// <param name="Subtitle">The unit's duration.</param>
/// <param name="SubtitleColor">The colour behind the duration.</param>
[GenerateJson("learn_unit_header")]
internal sealed partial record UnitHeaderItem(
    string Content = "", string? Unit = null, string Icon = "", string Subtitle = "",
    [JsonName("subtitle-color")] string SubtitleColor = "surface-white") : CardItem;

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

    public override void Render(JsonNode json, IContentRenderingContext context)
    {
        UnitHeaderItem item = new(json);
        var top = Rect.Height > Height ? 0 : ExtraTop;
        var accent = item.Unit is not null ? "accent-" + item.Unit : "text-secondary";
        Object.ReplaceChildren(
            [
                new SceneObject("Words")
                {
                    Anchored.Inside(0, top, 0, 0), Parts.Icon(item.Icon, Anchored.Left(0, 28, 28), accent),
                    Parts.Line(item.Content, "Heading 2", Anchored.Inside(40, 0, 100, 0)),
                }.With(BuildDuration(item.Subtitle, accent, item.SubtitleColor)),
            ]);
    }

    /// <summary>Builds the label with the duration.</summary>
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
                    Colour = Theme.Colour(background),
                },
                Parts.Text(text, "Button 2", RectNode.Fill(), colour, HorizontalAlignment.Center,
                    VerticalAlignment.Middle),
            };
        }
    }
}
