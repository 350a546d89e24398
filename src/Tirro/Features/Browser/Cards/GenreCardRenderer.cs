/*
 * Draws a genre as a card with its picture and title, and opens its songs when pressed: Build
 * makes the card once, and Render fills its body and sets the link.
 */
using System.Web;
using Orvo.UI;
using Tirro.UI;

namespace Tirro.Browser;

/// Leads to the songs of a genre.
public sealed class GenreCardRenderer : ContentItemRenderer
{
    public const float Width = 112;

    private readonly SceneObject _body = new("Body") { RectNode.Fill() };
    private string _link = "";

    private GenreCardRenderer() { }

    public static SceneObject Build()
    {
        GenreCardRenderer card = new();
        // The handler reads _link at the press, so it follows whatever Render set last.
        return CardGround.Build(
            "Genre card", Place.At(0, 0, Width, 96), 16, card, () => RouterSingleton.PushUrl(card._link), card._body);
    }

    public override void Render(JsonNode item, IContentRenderingContext context)
    {
        // An item's own link wins. Otherwise its tag is encoded, so that "Rock & Roll" gives
        // tag=Rock+%26+Roll and its ampersand doesn't end the parameter.
        _link = item.Has("link")
            ? item["link"].AsText
            : $"play/?tag={HttpUtility.UrlEncode(item["tag"].AsText)}&m=minimized";
        _body.Refill(
            Pictures.Tile(Place.At(8, 8, Width - 16, 48), item["icon"].AsText, item["gradient"].AsText),
            Parts.Line(
                item["title"].AsText, "Title 2", Place.At(8, 60, Width - 16, 24), HorizontalAlignment.Center));
    }
}
