/*
 * Shows a sheet with what can be done with one song, and carries out the choice. OpenContextMenu
 * waits for the music service, lets ChooseSongAction show the rows from BuildActions, and then
 * runs the matching case. A row closes the sheet with the name of its SongActions value, and
 * ChooseSongAction parses that name back. Changes to playlists and hidden songs are left to
 * PlaylistChooser and SongHidingSheet.
 */
using System.Web;
using Modules.Content.Music;
using Modules.Init;
using Tirro.Model;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Songs;

/// <summary>The menu of a song, on a sheet over the page.</summary>
internal static class SongContextMenu
{
    /// <summary>
    /// {0} is the artist and {1} the title, in the order in which ShareSong passes them.
    /// </summary>
    private static readonly Share.Metadata SongShare = new(
        shareType: ShareType.Song, title: "Share {1}", subject: "{1} on the ukulele",
        text: "Play {1} by {0} with me in Tirro:");

    /// <summary>The actions that the menu can offer for a song.</summary>
    private enum SongActions
    {
        RemoveFromPlaylist,
        AddToPlaylist,
        ViewSongsByArtist,
        ShareSong,
        HideSong,
        UnhideSong,
    }

    /// <summary>Opens the menu if a card asks for it.</summary>
    public static void TriggerCardAction(string id, object parameter, string? currentPlaylistId)
    {
        // Other card actions are ignored. The menu isn't awaited here, so LogErrors has to pick up
        // its failures.
        if (parameter is SongCardActions.ContextMenu)
            OpenContextMenu(id, currentPlaylistId).LogErrors();
    }

    /// <summary>Opens the menu of a song. If it is opened from a playlist, the song can be removed from it.</summary>
    public static async Task OpenContextMenu(string songId, string? playlistId)
    {
        // Remembered before the first await, to be compared with the URL after the service has
        // arrived.
        var url = RouterSingleton.CurrentUrl;
        var content = await ServiceManager.DependOn<IMusicContentService>(typeof(SongContextMenu));
        // Does nothing if the learner has left the page meanwhile.
        if (!content.IsOffered(songId) || RouterSingleton.CurrentUrl != url)
            return;
        var song = content.SongForId(songId);
        switch (await ChooseSongAction(content, song, playlistId))
        {
            case SongActions.RemoveFromPlaylist when playlistId is not null:
                PlaylistChooser.RemoveFromPlaylist(playlistId, song);
                break;
            case SongActions.AddToPlaylist:
                await PlaylistChooser.AddSongToPlaylistOrCreatePlaylist(songId);
                break;
            case SongActions.ViewSongsByArtist:
                // Encoding keeps the artist in one parameter: "A & B" becomes A+%26+B, whereas a
                // bare & would start the next parameter.
                _ = RouterSingleton.PushUrl("play/?q=" + HttpUtility.UrlEncode(song.Artist));
                break;
            case SongActions.ShareSong:
                await ShareSong(song);
                break;
            // One call serves both, since HideOrUnhideSong looks up the current state itself.
            case SongActions.HideSong or SongActions.UnhideSong:
                await SongHidingSheet.HideOrUnhideSong(content, song);
                break;
        }
    }

    /// <summary>Shows the menu. It returns null if the learner closes it.</summary>
    private static async Task<SongActions?> ChooseSongAction(
        IMusicContentService content, ISong song, string? playlistId)
    {
        var (title, details) = SongCardText.Split(song.Title, song.Artist);
        var result = await SheetFrame.Show("Song actions", sheet =>
        [
            SheetFrame.Header(
                SongAvatar3.Build(
                    Anchored.Left(0, 60, 60), song.Categories.FirstOrDefault(""),
                    [.. content.MusicAttributesForSong(song).ChordsByCount().Select(static chord => chord.Key)]),
                title, details, sheet.Dismiss),
            Menus.Card("Actions", BuildActions(sheet, song, playlistId)),
        ]);
        // A result that doesn't parse as a SongActions value, as when the sheet is closed, becomes
        // null, which matches no case in OpenContextMenu.
        return Enum.TryParse<SongActions>(result, out var action) ? action : null;
    }

    private static IEnumerable<SceneObject> BuildActions(Dismissible sheet, ISong song, string? playlistId)
    {
        var songs = CoreModelLocator.CoreModel.Value.MySongs;
        yield return Row("playlist-add", "Add to a playlist", SongActions.AddToPlaylist, leadsOn: true);
        yield return Row("user", $"More songs by {song.Artist}", SongActions.ViewSongsByArtist);
        yield return Row("share", "Share this song", SongActions.ShareSong);
        // The empty string replaces null because a dictionary lookup doesn't accept a null key.
        // Without a playlist, or if it was deleted, the row is left out.
        if (songs.Playlists.TryGetValue(playlistId ?? "", out var playlist))
            yield return Row("trash", $"Remove from {playlist.name}", SongActions.RemoveFromPlaylist);
        // The last argument says whether another sheet follows: HideOrUnhideSong asks only when
        // the artist can be hidden too.
        yield return songs.HiddenSongs.Contains(song.Id)
            ? Row("eye", "Show this song again", SongActions.UnhideSong, SongHidingSheet.CanHideArtist(song))
            : Row("eye-off", "Hide this song", SongActions.HideSong, SongHidingSheet.CanHideArtist(song));

        SceneObject Row(string icon, string text, SongActions action, bool leadsOn = false) =>
            Menus.Action(icon, text, () => sheet.Dismiss(action.ToString()), leadsOn);
    }

    public static Task ShareSong(ISong song)
    {
        // Artist and title are encoded together as one search text, so an & in either stays inside
        // the query.
        var query = HttpUtility.UrlEncode($"{song.Artist} {song.Title}");
        return Share.ShowSheet(
            "play/?q=" + query, SongShare.FormatWithParameters(song.Artist, song.Title) with { shareId = song.Id });
    }
}
