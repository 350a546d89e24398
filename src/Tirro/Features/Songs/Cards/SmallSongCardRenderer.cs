/*
 * Shows a song as a picture above its title and chords, in one of two widths that share all the
 * code. Build creates the frame, and Render fills its body and sets the link that a click opens.
 */
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Songs;

/// <summary>The card of a song in a horizontal row. Its picture is above its text.</summary>
public sealed class SmallSongCardRenderer : ContentItemRenderer
{
    public const float Width = 148;

    public const float LargeWidth = 184;

    private const int MaxTags = 3;
    /// <summary>
    /// The space below the picture: a gap of 9, 44 for the text, 4, 20 for the chords, and 10 at
    /// the bottom.
    /// </summary>
    private const float TextHeight = 87;

    private string _link = "";

    private SmallSongCardRenderer() { }

    public static SceneObject Build() => Build(Width);

    public static SceneObject BuildLarge() => Build(LargeWidth);

    private static SceneObject Build(float width)
    {
        SmallSongCardRenderer card = new();
        return CardBackground.Build(
            "Small song card", Anchored.TopLeft(0, 0, width, 160), Cards.Radius, card,
            () => RouterSingleton.PushUrl(card._link));
    }

    public override void Render(JsonNode json, IContentRenderingContext context)
    {
        SongItem item = new(json);
        _link = item.Link.TrimStart('/');
        var chords = item.ChordNames;
        // The layout follows the card's actual size. At 148 by 160, the width is 128 and top is
        // 73, so the picture covers 10 to 73 and the text starts at 82.
        var (width, top) = (Rect.Width - 20, Rect.Height - TextHeight);
        Body.ReplaceChildren(
            SongAvatar3.Build(Anchored.TopLeft(10, 10, width, top - 10), item.Genre, chords),
            BuildText(item, Anchored.TopLeft(10, top + 9, width, 44)),
            ChordTagRenderer.Render(Anchored.TopLeft(10, top + 57, width, 20), chords, MaxTags));
    }

    /// <summary>Builds the title and the line below it. A long title takes both lines.</summary>
    private static SceneObject BuildText(SongItem item, RectNode rect)
    {
        var (title, details) = SongCardText.Split(item.Title, item.Subtitle);
        var label = Parts.Label(title, "Title 2");
        label.WithTags = false;
        label.OverflowMode = TextOverflow.Ellipsis;
        // A title wider than the line fills the whole rectangle, and the details are left out.
        SceneObject[] lines = label.PreferredWidth > rect.SizeDelta.X
            ? [new(title) { RectNode.Fill(), label }]
            : [Parts.Line(title, "Title 2", Anchored.Top(22)), Parts.Line(details, "Caption 2", Anchored.Top(16, 22))];
        return new SceneObject(item.Title) { rect }.With(lines);
    }
}
