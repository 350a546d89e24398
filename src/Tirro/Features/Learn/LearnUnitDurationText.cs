using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Learn;

/// <summary>A line that says how long a unit takes.</summary>
public sealed class LearnUnitDurationText : ContentItemRenderer
{
    public const float Height = 22;

    private readonly TextLabel _text = Parts.Label("", "Caption 1", align: HorizontalAlignment.Center);

    private LearnUnitDurationText() { }

    public static SceneObject Build()
    {
        LearnUnitDurationText card = new();
        return new("Duration") { Anchored.Top(Height), new Group(), card, card._text };
    }

    public override void Render(JsonNode item, IContentRenderingContext context)
    {
        _text.Text = item["text"].AsText;
        _text.Align = context is IPathLayout { HasColumns: true }
            ? HorizontalAlignment.Left : HorizontalAlignment.Center;
    }
}
