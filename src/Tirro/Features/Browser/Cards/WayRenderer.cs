/*
 * Draws a row whose icon and title are settled when Hidden or Rated builds it, while its link and
 * the value beside the title come from the item at each Render.
 */
using Tirro.UI;

namespace Tirro.Browser;

/// A row that leads to songs which are not shown by themselves.
public sealed class WayRenderer : ContentItemRenderer
{
    public const float Height = Rows.Height + 3;

    private readonly string _icon;
    private readonly string _title;

    private WayRenderer(string icon, string title) => (_icon, _title) = (icon, title);

    public static SceneObject Hidden() => Build("eye-off", "Hidden songs");

    public static SceneObject Rated() => Build("star", "Songs you rated");

    public override void Render(JsonNode item, IContentRenderingContext context)
    {
        // The handler captures this local, so it keeps the link of its own Render; the next Render
        // replaces the card together with its handler.
        var link = item["link"].AsText;
        var card = Rows.Card(_title, Rows.Leading(
            _icon, _title, () => RouterSingleton.PushUrl(link), Rows.Value(item["subtitle"].AsText)));
        card.Add(RectNode.Fill());
        Object.Refill(card);
    }

    private static SceneObject Build(string icon, string title) =>
        new(title) { Place.Top(Height), new Group(), new WayRenderer(icon, title) };
}
