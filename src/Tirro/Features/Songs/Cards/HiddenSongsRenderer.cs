/*
 * Shows one row whose title is fixed, while the song count and the link come from the JSON item,
 * and opens that link through the router when selected.
 */
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Songs;

/// <param name="Subtitle">The number of songs.</param>
[GenerateJson("hidden_songs")]
internal sealed partial record HiddenSongsItem(string Subtitle = "", string Link = "") : CardItem;

/// <summary>The row that opens the list of songs that the learner has hidden.</summary>
public sealed class HiddenSongsRenderer : ContentItemRenderer
{
    public const float Height = Rows.Height + 3;

    private const string Title = "Hidden songs";

    private HiddenSongsRenderer() { }

    public static SceneObject Build() => new(Title) { Anchored.Top(Height), new Group(), new HiddenSongsRenderer() };

    public override void Render(JsonNode json, IContentRenderingContext context)
    {
        HiddenSongsItem item = new(json);
        var card = Rows.Card(Title, Rows.Link(
            "eye-off", Title, () => RouterSingleton.PushUrl(item.Link), Rows.Value(item.Subtitle)));
        card.Add(RectNode.Fill());
        // Each render builds a new card and replaces the old one, so rows don't pile up and the
        // click action uses the latest link.
        Object.ReplaceChildren(card);
    }
}
