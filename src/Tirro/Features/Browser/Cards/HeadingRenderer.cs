using Tirro.UI;

namespace Tirro.Browser;

/// Stands above what belongs together, and leads to more of it if there is more.
public sealed class HeadingRenderer : ContentItemRenderer
{
    public const float Height = 34;

    private HeadingRenderer() { }

    public static SceneObject Build() => new("Heading") { Place.Top(Height), new Group(), new HeadingRenderer() };

    public override void Render(JsonNode item, IContentRenderingContext context)
    {
        var link = item["link"].AsText;
        var title = Sections.Title(
            item["content"].AsText, link.Length > 0 ? "See all" : null, () => RouterSingleton.PushUrl(link));
        title.Add(RectNode.Fill());
        Object.Refill(title);
    }
}
