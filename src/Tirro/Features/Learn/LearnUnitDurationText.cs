/*
 * Draws a "learn_unit_duration" item as one caption line: Build assembles the object around an
 * empty label, and Render fills in the text from the JSON and picks the alignment.
 */
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Learn;

[GenerateJson("learn_unit_duration")]
internal sealed partial record UnitDurationItem(string Text = "") : CardItem;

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

    public override void Render(JsonNode json, IContentRenderingContext context)
    {
        _text.Text = new UnitDurationItem(json).Text;
        // A context that isn't an IPathLayout fails the pattern too, so it gets the centre.
        _text.Align = context is IPathLayout { HasColumns: true }
            ? HorizontalAlignment.Left : HorizontalAlignment.Center;
    }
}
