/*
 * Shows a "learn_unit_info" item as an icon and a text on a rounded background. Build puts the
 * parts together with a height that follows the content, and Render then sets the text and
 * recolours those same parts. A unit in the item takes precedence over its background colour.
 */
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Learn;

/// <param name="BackgroundColor">The colour of a box without a unit.</param>
[GenerateJson("learn_unit_info")]
internal sealed partial record UnitInfoItem(
    string Text = "", string? Unit = null, string BackgroundColor = "") : CardItem;

/// <summary>A short text about the following cards, in the colours of their unit.</summary>
public sealed class LearnUnitInfoBox : ContentItemRenderer
{
    private readonly TextLabel _text = Parts.Label("", "Body 1", "text-primary");
    private readonly Icon _titleIcon = new() { Shape = Theme.Icon("info"), Colour = Theme.Colour("icon-secondary") };
    private readonly RoundedImage _background = new() { Radius = 16 };

    private LearnUnitInfoBox() { }

    public static SceneObject Build()
    {
        LearnUnitInfoBox box = new();
        return new("Unit info")
        {
            Anchored.Top(0), new Group(), box, box._background, new SizeToContent { Vertical = Fit.Preferred },
            new HorizontalGroup { Padding = new(14, 12), Spacing = 12, Alignment = new(0, 0.5f) },
            new SceneObject("Icon") { new LayoutElement { Preferred = new(22), Min = new(22) }, box._titleIcon },
            new SceneObject("Text") { new LayoutElement { Flexible = new(1, 0) }, box._text },
        };
    }

    public override void Render(JsonNode json, IContentRenderingContext context)
    {
        UnitInfoItem item = new(json);
        _text.Text = item.Text;
        // An empty unit still takes this branch, as the test is only for null. With neither a unit
        // nor a background colour, both colours stay as they are.
        if (item.Unit is not null)
        {
            var unit = PathColours.ShortUnitName(item.Unit);
            // Without a short name the background turns white, and the icon keeps its colour.
            _background.Colour = unit is null ? Colour.White : Theme.Colour("surface-" + unit);
            if (unit is not null)
                _titleIcon.Colour = Theme.Colour("accent-" + unit);
        }
        else if (item.BackgroundColor is { Length: > 0 } background)
        {
            _background.Colour = Theme.Colour(background);
            // For these names "surface-unit1" gives the icon "icon-unit1"; with another background
            // the icon keeps its colour.
            if (background is "surface-unit1" or "surface-unit2" or "surface-unit3-4" or "surface-secondary")
                _titleIcon.Colour = Theme.Colour(background.Replace("surface", "icon"));
        }
    }
}
