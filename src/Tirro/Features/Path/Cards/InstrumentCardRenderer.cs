/*
 * Builds a card that opens the instrument question when it is tapped, and fills it from a content
 * item. The ground is built once around an empty body, and each render refills only that body, so
 * the ground and its tap action stay.
 */
using Tirro.Browser;
using Tirro.UI;

namespace Tirro.Learning;

/// <summary>Leads whoever has another ukulele to its lessons.</summary>
public sealed class InstrumentCardRenderer : ContentItemRenderer
{
    public const float Height = 88;

    private readonly SceneObject _body = new("Body") { RectNode.Fill() };

    private InstrumentCardRenderer() { }

    public static SceneObject Build()
    {
        InstrumentCardRenderer card = new();
        return CardGround.Build(
            "Instrument card", Place.Top(Height), Cards.Radius, card, InstrumentQuestion.Open, card._body);
    }

    /// <summary>
    /// The medal ends at 16 + 56 = 72, so the texts, which start at 88, keep a gap of 16.
    /// </summary>
    public override void Render(JsonNode item, IContentRenderingContext context) => _body.Refill(
        Pictures.Medal(Place.Left(16, 56, 56), "ukulele", "diploma-baritone"),
        Parts.Text(item["title"].AsText, "Title 2", Place.Inside(88, 20, 40, 44)),
        Parts.Text(item["subtitle"].AsText, "Caption 1", Place.Inside(88, 46, 40, 20)),
        Parts.Icon("forward", Place.Right(14, 20, 20), "grey/500"));
}
