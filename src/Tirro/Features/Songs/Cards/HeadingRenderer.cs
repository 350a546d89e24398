using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Songs;

/// <param name="New">Whether new songs follow, which can be marked as seen.</param>
[GenerateJson("heading")]
internal sealed partial record HeadingItem(
    string Content = "", string Link = "", [JsonName("linkText")] string LinkText = "See all",
    [JsonName("textstyle")] string TextStyle = "Heading 3", bool New = false) : CardItem;

/// <summary>The heading of a section of cards, with a link to all of its content. The section of new songs also has a
/// button that marks them as seen.</summary>
public sealed class HeadingRenderer : ContentItemRenderer
{
    public const float Height = 34;

    private const float SeeAllWidth = 76;

    private HeadingRenderer() { }

    public static SceneObject Build() => new("Heading") { Anchored.Top(Height), new Group(), new HeadingRenderer() };

    public override void Render(JsonNode json, IContentRenderingContext context)
    {
        var item = json.Kind == JsonKind.Text ? new(json.AsText) : new HeadingItem(json);
        var title = Sections.Title(
            item.Content, item.Link.Length > 0 ? item.LinkText : null, () => RouterSingleton.PushUrl(item.Link),
            item.TextStyle);
        title.Add(RectNode.Fill());
        if (item.New)
        {
            title.Add(Buttons.Link(
                "Mark as seen", static () => PlayPageView.MarkNewSongsAsVisited().LogErrors(),
                Anchored.Right(SeeAllWidth, 120, Height)));
        }

        Object.ReplaceChildren(title);
    }
}
