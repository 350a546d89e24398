/*
 * Shows a "way" item as a card with an icon tile, a title and a subtitle, which leads to another
 * page. Build makes the card with an empty link, and Render then fills its body and stores the
 * link that a later click pushes.
 */
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Home;

/// <param name="Ground">The colour behind the icon.</param>
/// <param name="Colour">The colour of the icon.</param>
[GenerateJson("way")]
internal sealed partial record HomeLinkItem(
    string Title = "", string Subtitle = "", string Icon = "", string Ground = "", string Colour = "",
    string Link = "") : CardItem;

/// <summary>A card that leads to another page.</summary>
public sealed class HomeLinkRenderer : ContentItemRenderer
{
    public const float Height = 96;

    private string _link = "";

    private HomeLinkRenderer() { }

    public static SceneObject Build()
    {
        HomeLinkRenderer card = new();
        // The lambda reads the field at the time of the click, so a card that is rendered again
        // opens the link of its newest item.
        return Cards.Link("Way", () => RouterSingleton.PushUrl(card._link), Height).With(card).With(card.Body);
    }

    public override void Render(JsonNode json, IContentRenderingContext context)
    {
        HomeLinkItem item = new(json);
        _link = item.Link;
        Body.ReplaceChildren(
            new SceneObject("Tile")
            {
                Anchored.Left(16, 64, 64),
                new RoundedImage { Radius = 16, Colour = Theme.Colour(item.Ground) },
                Parts.Icon(item.Icon, Anchored.Middle(32, 32), item.Colour),
            },
            Cards.TitleAndText(96, 44, Parts.Label(item.Title, "Title 1"), Parts.Label(item.Subtitle, "Caption 1")));
    }
}
