/*
 * Shows text items by writing into two labels that each renderer creates for itself. The static
 * Build methods place these labels in a scene object, and Render later fills them from the item's
 * JSON. The bulleted list shares all of this and changes only the content string, through
 * GetDisplayString.
 */
using Tirro.UI;

namespace Tirro.Shell;

/// <param name="Halign">The name of a <see cref="HorizontalAlignment"/>.</param>
/// <param name="Valign">The name of a <see cref="VerticalAlignment"/>.</param>
[GenerateJson("text", "list")]
internal sealed partial record TextItem(
    string Title = "", string Content = "", string Halign = "", string Valign = "") : CardItem;

/// <summary>A text between cards, with an optional title, as high as it needs. The item may be a plain
/// string.</summary>
public class ContentTextRenderer : ContentItemRenderer
{
    private readonly TextLabel _title = Parts.Label("", "Heading 3");
    private readonly TextLabel _content = Parts.Label("", "Body 1", "text-secondary");

    private protected ContentTextRenderer() { }

    public static SceneObject Build() => Build(new ContentTextRenderer());

    public override void Render(JsonNode json, IContentRenderingContext context)
    {
        // A plain string becomes the content and leaves the title empty, so the title's object is
        // deactivated below.
        var item = json.Kind == JsonKind.Text ? new(Content: json.AsText) : new TextItem(json);
        // An empty or unknown name doesn't parse. The label then keeps the alignment it has, which
        // may come from an earlier render.
        if (Enum.TryParse(item.Halign, out HorizontalAlignment horizontal))
            _content.Align = horizontal;
        if (Enum.TryParse(item.Valign, out VerticalAlignment vertical))
            _content.VerticalAlign = vertical;
        _title.Text = item.Title;
        _title.Object.Active = _title.Text.Length > 0;
        _content.Text = GetDisplayString(item.Content);
    }

    protected virtual string GetDisplayString(string text) => text;

    private protected static SceneObject Build(ContentTextRenderer card) => new("Text")
    {
        Anchored.Top(0), new Group(), card, new SizeToContent { Vertical = Fit.Preferred },
        new VerticalGroup { Padding = new(0, 6), Spacing = 8, ForceExpand = (true, false) },
        new SceneObject("Title") { card._title }, new SceneObject("Words") { card._content },
    };
}

/// <summary>A list with a bullet before each line.</summary>
public sealed class ContentTextLineRenderer : ContentTextRenderer
{
    private ContentTextLineRenderer() { }

    public string LineFormatString { get; init; } = "- <indent=0%>{0}</indent>";

    public static new SceneObject Build() =>
        Build(new ContentTextLineRenderer { LineFormatString = "• <indent=1em>{0}</indent>" });

    /// <summary>
    /// Empty lines get no bullet: "a\n\nb" gives two lines, not three. Replace is used instead of
    /// string.Format, so braces in the text do no harm.
    /// </summary>
    protected override string GetDisplayString(string text) => string.Join('\n',
        text.Split('\n', StringSplitOptions.RemoveEmptyEntries).Select(line => LineFormatString.Replace("{0}", line)));
}
