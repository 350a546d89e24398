using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Home;

/// <summary>A card that leads to another page.</summary>
public sealed class HomeLinkRenderer : ContentItemRenderer
{
    public const float Height = 96;

    private readonly SceneObject _body = new("Body") { RectNode.Fill() };
    private string _link = "";

    private HomeLinkRenderer() { }

    public static SceneObject Build()
    {
        HomeLinkRenderer card = new();
        return Cards.Link("Way", () => RouterSingleton.PushUrl(card._link), Height).With(card).With(card._body);
    }

    public override void Render(JsonNode item, IContentRenderingContext context)
    {
        _link = item["link"].AsText;
        _body.ReplaceChildren(
            new SceneObject("Tile")
            {
                Anchored.Left(16, 64, 64),
                new RoundedImage { Radius = 16, Colour = Theme.Colour(item["ground"].AsText) },
                Parts.Icon(item["icon"].AsText, Anchored.Middle(32, 32), item["colour"].AsText),
            },
            Cards.TitleAndText(96, 44, Parts.Label(item["title"].AsText, "Title 1"),
                Parts.Label(item["subtitle"].AsText, "Caption 1")));
    }
}
