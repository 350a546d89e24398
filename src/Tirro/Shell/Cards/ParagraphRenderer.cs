/*
 * Turns a "paragraph" item of a page's JSON into a centred text. Build makes the object with an
 * empty label, and Render later puts the item's words into it.
 */
using Tirro.UI;

namespace Tirro.Shell;

[GenerateJson("paragraph")]
internal sealed partial record ParagraphItem(string Content = "", string Color = "") : CardItem;

/// <summary>A centred text between cards, as high as it needs.</summary>
public sealed class ParagraphRenderer : ContentItemRenderer
{
    private readonly TextLabel _text = Parts.Label("", "Body 1", "text-secondary", HorizontalAlignment.Center);

    private ParagraphRenderer() { }

    public static SceneObject Build()
    {
        ParagraphRenderer paragraph = new();
        // The height of 0 is only a start: SizeToContent takes the preferred height, which comes
        // from the words and the padding.
        return new("Paragraph")
        {
            Anchored.Top(0), new Group(), paragraph, new SizeToContent { Vertical = Fit.Preferred },
            new VerticalGroup { Padding = new(16, 24), ForceExpand = (true, false) },
            new SceneObject("Words") { paragraph._text },
        };
    }

    public override void Render(JsonNode json, IContentRenderingContext context) =>
        _text.Text = new ParagraphItem(json).Content;
}
