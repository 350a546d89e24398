using Tirro.Browser;
using Tirro.UI;

namespace Tirro.Learning;

/// <summary>Shows a single line of text, which is the item itself. The frame is only shown for text.</summary>
public sealed class StringRenderer : ContentItemRenderer
{
    public required TextLabel Text { get; init; }

    public SceneObject? TextFrame { get; init; }

    public override void Render(JsonNode item, IContentRenderingContext context)
    {
        Text.Text = item.AsText;
        TextFrame?.Active = item.Kind == JsonKind.Text;
    }
}
