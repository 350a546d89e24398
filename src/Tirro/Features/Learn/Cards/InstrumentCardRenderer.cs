/*
 * Shows a title and subtitle from the item's JSON beside a fixed medal, and opens the instrument
 * question when selected.
 */
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Learn;

[GenerateJson("instrument")]
internal sealed partial record InstrumentItem(string Title = "", string Subtitle = "") : CardItem;

/// <summary>A card that asks which instrument the learner plays, and so switches to its lessons.</summary>
public sealed class InstrumentCardRenderer : ContentItemRenderer
{
    public const float Height = 88;

    private InstrumentCardRenderer() { }

    public static SceneObject Build()
    {
        InstrumentCardRenderer card = new();
        // The action is the same for every item, so it is bound here and Render stores nothing.
        return CardBackground.Build(
            "Instrument card", Anchored.Top(Height), Cards.Radius, card, InstrumentQuestion.Open);
    }

    public override void Render(JsonNode json, IContentRenderingContext context)
    {
        InstrumentItem item = new(json);
        // Replaces the earlier children, so rendering again doesn't stack a second set on the
        // card.
        Body.ReplaceChildren(
            Pictures.Medal(Anchored.Left(16, 56, 56), "ukulele", "diploma-baritone"),
            Cards.TitleAndText(88, 40, Parts.Label(item.Title, "Title 2"), Parts.Label(item.Subtitle, "Caption 1")),
            Parts.Icon("forward", Anchored.Right(14, 20, 20), "grey/500"));
    }
}
