using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Songs;

/// <summary>The heading of a section of cards, with a link to all of its content. The section of new songs also has a
/// button that marks them as seen.</summary>
public sealed class HeadingRenderer : ContentItemRenderer
{
    public const float Height = 34;

    private const float SeeAllWidth = 76;

    private HeadingRenderer() { }

    public static SceneObject Build() => new("Heading") { Anchored.Top(Height), new Group(), new HeadingRenderer() };

    public override void Render(JsonNode item, IContentRenderingContext context)
    {
        var link = item["link"].AsText;
        var more = item["linkText"].AsText is { Length: > 0 } linkText ? linkText : "See all";
        var title = Sections.Title(
            (item.Kind == JsonKind.Text ? item : item["content"]).AsText, link.Length > 0 ? more : null,
            () => RouterSingleton.PushUrl(link),
            item["textstyle"].AsText is { Length: > 0 } style ? style : "Heading 3");
        title.Add(RectNode.Fill());
        if (item.Has("new"))
        {
            title.Add(Buttons.Link(
                "Mark as seen", static () => PlayPageView.MarkNewSongsAsVisited().LogErrors(),
                Anchored.Right(SeeAllWidth, 120, Height)));
        }

        Object.ReplaceChildren(title);
    }
}
