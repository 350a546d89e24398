/*
 * Draws the header of a playlist's page from the page's JSON document. Render clears the old
 * children and, if the context is a playlist page with a document, UpdatePanel lays out picture,
 * name, song count, chords and buttons anew. The buttons call back into the page, which also
 * receives the count label so that it can show the total duration there.
 */
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Songs;

[GenerateJson("playlist_header", "empty_header")]
internal sealed partial record PlaylistHeaderItem() : CardItem;

/// <summary>The top of a playlist's page: its name, its chords, and buttons to play, share and edit it.</summary>
public sealed class PlaylistHeaderRenderer : ContentItemRenderer
{
    public const float Height = 188;

    /// <summary>The height without buttons, for an empty list.</summary>
    public const float EmptyHeight = 112;

    private const int MaxChords = 6;

    /// <summary>The minimum font size of a long name, which takes two lines.</summary>
    private const float MinTitleSize = 13;

    private const float TextLeft = 128;

    private PlaylistHeaderRenderer() { }

    public static SceneObject Build() =>
        new("Header") { Anchored.Top(Height), new Group(), new PlaylistHeaderRenderer() };

    public override void Render(JsonNode json, IContentRenderingContext context)
    {
        Object.ReplaceChildren();
        if (context is PlaylistViewContent { Value.Content: { } document } page)
            UpdatePanel(document, page);
    }

    private void UpdatePanel(JsonNode document, PlaylistViewContent page)
    {
        // Without chords the text is empty, and dropping empty entries gives an empty array
        // instead of one blank chord.
        var chords = document[PlaylistViewContent.PlaylistChordsKey].AsText.Split(
            ' ', StringSplitOptions.RemoveEmptyEntries);
        var type = document[PlaylistViewContent.PlaylistTypeKey].AsText;
        var isFavourites = type == PlaylistViewContent.PlaylistTypeFavorites;
        string[] songs =
        [
            .. document["content"].Items.Where(static item => item["type"].AsText == "song")
                .Select(static card => card["id"].AsText),
        ];
        var count = Parts.Label(PlaylistCardRenderer.FormatSongCount(songs.Length), "Caption 1");
        var title = Parts.Label(
            document[PlaylistViewContent.PlaylistTitleKey].AsText, "Heading 2", vertical: VerticalAlignment.Middle);
        // Learners type these names, so tags in them are shown as plain text.
        title.WithTags = false;
        title.OverflowMode = TextOverflow.Ellipsis;
        title.MinSize = MinTitleSize;
        // In a header 360 wide, a name may take 232 before it counts as long. Its box then ends at
        // 70 instead of 56, which makes it 46 high instead of 32, and the count and chords move
        // down.
        var isLong = title.PreferredWidth > Rect.Width - TextLeft;
        var countTop = isLong ? 70 : 56;
        Object.With(
            PlaylistPicture.Build(Anchored.TopLeft(0, 0, 112, 112), isFavourites, chords, 24),
            Parts.Text(isFavourites ? "Your list" : "Playlist", "Overline", Anchored.Inside(TextLeft, 8, 0, 0)),
            new SceneObject("Title") { Anchored.Inside(TextLeft, 24, 0, Rect.Height - countTop), title },
            new SceneObject("Count") { Anchored.Inside(TextLeft, countTop, 0, 0), count },
            ChordTagRenderer.Render(Anchored.TopLeft(TextLeft, isLong ? 92 : 84, 244, 20), chords, MaxChords));
        page.CalculateAndDisplayTotalDuration(count, songs).LogErrors();
        var isEmpty = document[PlaylistViewContent.PlaylistEmptyKey].AsBool;
        // The play button is 256 wide, so the share button starts 10 after it at 266, and the edit
        // button at 324. Without the play button they move to 0 and 58.
        var buttonsLeft = isEmpty ? 0 : 266;
        if (!isEmpty)
            Object.Add(Buttons.Primary("Play all", page.OnPlayAll, Anchored.TopLeft(0, 130, 256, 48), "play"));
        // Sharing and editing need a stored playlist, so a list whose id isn't in the model gets
        // neither button.
        if (PlaylistChooser.PlaylistModel.Value.ContainsKey(document[PlaylistViewContent.PlaylistIdKey].AsText))
        {
            Object.With(
                Buttons.Round("share", page.OnShare, Anchored.TopLeft(buttonsLeft, 130, 48, 48)),
                Buttons.Round("edit", page.OnEdit, Anchored.TopLeft(buttonsLeft + 58, 130, 48, 48)));
        }
    }
}
