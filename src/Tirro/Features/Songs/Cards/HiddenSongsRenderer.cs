using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Songs;

/// <summary>The row that opens the list of songs that the learner has hidden.</summary>
public sealed class HiddenSongsRenderer : ContentItemRenderer
{
    public const float Height = Rows.Height + 3;

    private const string Title = "Hidden songs";

    private HiddenSongsRenderer() { }

    public static SceneObject Build() => new(Title) { Anchored.Top(Height), new Group(), new HiddenSongsRenderer() };

    public override void Render(JsonNode item, IContentRenderingContext context)
    {
        var link = item["link"].AsText;
        var card = Rows.Card(Title, Rows.Link(
            "eye-off", Title, () => RouterSingleton.PushUrl(link), Rows.Value(item["subtitle"].AsText)));
        card.Add(RectNode.Fill());
        Object.ReplaceChildren(card);
    }
}
