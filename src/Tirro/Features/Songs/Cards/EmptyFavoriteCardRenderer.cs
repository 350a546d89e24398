using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Songs;

/// <param name="IconVisible">Whether a gap in the body is filled by a heart.</param>
[GenerateJson("empty_fav", "none")]
internal sealed partial record EmptyListItem(
    string Topic = "", string Body = "", string Button = "", string Link = "", string Icon = "heart-filled",
    [JsonName("iconVisible")] bool IconVisible = false) : CardItem;

/// <summary>Takes the place of an empty list of favourites, songs or playlists, with a hint and a button.</summary>
public sealed class EmptyFavoriteCardRenderer : ContentItemRenderer
{
    public const float Height = 300;

    /// <summary>The spaces in a text that leave room for the heart icon.</summary>
    private const string HeartGap = "      ";

    private readonly Action? _begin;

    private EmptyFavoriteCardRenderer(Action? begin) => _begin = begin;

    public static SceneObject Build() => Build(null);

    /// <summary>Builds the card.</summary>
    /// <param name="begin">The button's action; if null, it opens the item's link.</param>
    public static SceneObject Build(Action? begin) =>
        new("Nothing yet") { Anchored.Top(Height), new Group(), new EmptyFavoriteCardRenderer(begin) };

    public override void Render(JsonNode json, IContentRenderingContext context)
    {
        EmptyListItem item = new(json);
        Object.ReplaceChildren(
            Pictures.Empty(item.Icon),
            Parts.Text(item.Topic, "Heading 3", Anchored.Top(26, 122), align: HorizontalAlignment.Center),
            Parts.Text(item.Body, "Body 1", Anchored.Top(52, 154, 20), align: HorizontalAlignment.Center)
                .With(item.IconVisible ? BuildHeart(item.Body) : []),
            Buttons.Secondary(
                item.Button, _begin ?? (() => RouterSingleton.PushUrl(item.Link)),
                Anchored.Middle(260, 48, 0, -96)));
    }

    /// <summary>Builds the heart icon, which fills a gap of spaces in the text's first line.</summary>
    private static IEnumerable<SceneObject> BuildHeart(string body)
    {
        var line = body.Split('\n')[0];
        if (line.IndexOf(HeartGap, StringComparison.Ordinal) is var gap and >= 0)
        {
            yield return Parts.Icon("heart", new()
            {
                Anchor = new(0.5f, 1), SizeDelta = new(20),
                // The line is centred, so the gap is off the middle by half of the difference between its two sides.
                Position = new((WidthOf(line[..gap]) - WidthOf(line[(gap + HeartGap.Length)..])) / 2, -12),
            }, "icon-primary");
        }

        static float WidthOf(string text) => Parts.Label(text, "Body 1").PreferredWidth;
    }
}
