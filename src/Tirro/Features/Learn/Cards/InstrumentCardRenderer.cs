using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Learn;

/// <summary>A card that asks which instrument the learner plays, and so switches to its lessons.</summary>
public sealed class InstrumentCardRenderer : ContentItemRenderer
{
    public const float Height = 88;

    private readonly SceneObject _body = new("Body") { RectNode.Fill() };

    private InstrumentCardRenderer() { }

    public static SceneObject Build()
    {
        InstrumentCardRenderer card = new();
        return CardBackground.Build(
            "Instrument card", Anchored.Top(Height), Cards.Radius, card, InstrumentQuestion.Open, card._body);
    }

    public override void Render(JsonNode item, IContentRenderingContext context) => _body.ReplaceChildren(
        Pictures.Medal(Anchored.Left(16, 56, 56), "ukulele", "diploma-baritone"),
        Cards.TitleAndText(88, 40, Parts.Label(item["title"].AsText, "Title 2"),
            Parts.Label(item["subtitle"].AsText, "Caption 1")),
        Parts.Icon("forward", Anchored.Right(14, 20, 20), "grey/500"));
}
