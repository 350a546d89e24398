using Tirro.Browser;
using Tirro.UI;

namespace Tirro.Learning;

/// <summary>A single line, whose item is the line itself. Its frame is only there for words.</summary>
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
