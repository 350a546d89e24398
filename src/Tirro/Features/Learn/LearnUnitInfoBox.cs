using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Learn;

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

    public override void Render(JsonNode item, IContentRenderingContext context)
    {
        _text.Text = item["text"].AsText;
        if (item.Has("unit"))
        {
            var unit = PathColours.ShortUnitName(item["unit"].AsText);
            _background.Colour = unit is null ? Colour.White : Theme.Colour("surface-" + unit);
            if (unit is not null)
                _titleIcon.Colour = Theme.Colour("accent-" + unit);
        }
        else if (item["background_color"].AsText is { Length: > 0 } background)
        {
            _background.Colour = Theme.Colour(background);
            if (background is "surface-unit1" or "surface-unit2" or "surface-unit3-4" or "surface-secondary")
                _titleIcon.Colour = Theme.Colour(background.Replace("surface", "icon"));
        }
    }
}
