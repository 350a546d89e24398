using Tirro.Shell;

namespace Tirro.DailyPractice;

/// <summary>Shows a single line of text. Its JSON item is that text itself, not an object.</summary>
public sealed class StringRenderer : ContentItemRenderer
{
    public required TextLabel Text { get; init; }

    /// <summary>The object around the text. Hidden if the item isn't a text.</summary>
    public SceneObject? TextFrame { get; init; }

    public override void Render(JsonNode json, IContentRenderingContext context)
    {
        Text.Text = json.AsText;
        TextFrame?.Active = json.Kind == JsonKind.Text;
    }
}
