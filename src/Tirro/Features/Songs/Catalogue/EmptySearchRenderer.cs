using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Songs;

[GenerateJson("empty_search")]
internal sealed partial record EmptySearchItem(string Content = "") : CardItem;

/// <summary>The message in place of the results when a song search finds nothing, with the reason and advice.</summary>
internal sealed class EmptySearchRenderer : ContentItemRenderer
{
    public const float Height = 260;

    private EmptySearchRenderer() { }

    public static SceneObject Build() =>
        new("Nothing found") { Anchored.Top(Height), new Group(), new EmptySearchRenderer() };

    public override void Render(JsonNode json, IContentRenderingContext context)
    {
        var (found, advice) = SplitMessage(new EmptySearchItem(json).Content);
        Object.ReplaceChildren(
            Pictures.Empty("search"),
            BuildPlainTextLabel(found, "Heading 3", Anchored.Top(52, 120, 20), VerticalAlignment.Middle),
            BuildPlainTextLabel(advice, "Body 1", Anchored.Top(72, 178, 20), VerticalAlignment.Top));
    }

    /// <summary>Splits the message into a title and advice. A semicolon in the search text stays there.</summary>
    private static (string Title, string Advice) SplitMessage(string message)
    {
        var lines = message.Split("\n\n", 2);
        var title = lines[0].TrimEnd('.');
        var advice = lines.Length < 2 ? "" : lines[1];
        var end = title.IndexOf("; ", title.LastIndexOf('\'') + 1, StringComparison.Ordinal);
        return end < 0 ? (title, advice)
            : (title[..end], $"{char.ToUpperInvariant(title[end + 2])}{title[(end + 3)..]}.\n{advice}");
    }

    /// <summary>Builds a label for text that contains the learner's input, with tags as plain text.</summary>
    private static SceneObject BuildPlainTextLabel(string text, string style, RectNode rect, VerticalAlignment vertical)
    {
        var label = Parts.Label(text, style, align: HorizontalAlignment.Center, vertical: vertical);
        label.WithTags = false;
        label.OverflowMode = TextOverflow.Ellipsis;
        return new(text) { rect, label };
    }
}
