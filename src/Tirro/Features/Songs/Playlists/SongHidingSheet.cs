/*
 * Hides or shows again one song or all songs by its artist, with an undo. HideOrUnhideSong takes
 * the direction from the song's current state, asks for the scope if there is a choice, and
 * changes the list of hidden ids in the model. Its local function Change does both the change and
 * the undo, and reports each of them.
 */
using Modules.Content.Music;
using Tirro.Model;
using Tirro.UI;

namespace Tirro.Songs;

/// <summary>Lets the learner hide a song or all songs of an artist, or show them again.</summary>
internal static class SongHidingSheet
{
    private const string ThisSong = "this";
    private const string AllSongs = "all";

    /// <summary>The artist of traditional songs, who isn't one person.</summary>
    private const string TraditionalArtist = "Traditional";

    private static IMutableObservable<List<string>> Hidden =>
        CoreModelLocator.CoreModel.CursorMySongs().CursorHiddenSongs();

    /// <summary>Returns whether all songs of the artist can be hidden as well.</summary>
    public static bool CanHideArtist(ISong song) => song.Artist != TraditionalArtist;

    public static async Task HideOrUnhideSong(IMusicContentService content, ISong song)
    {
        var isHidden = Hidden.Value.Contains(song.Id);
        var result = CanHideArtist(song) ? await HideSongsSheet(song, isHidden) : ThisSong;
        if (result is not (ThisSong or AllSongs))
            return;
        var all = content.SongCatalog?.Songs ?? [];
        string[] songs = result == ThisSong
            ? [song.Id]
            : [.. all.Where(other => other.Artist == song.Artist).Select(static other => other.Id)];
        // Keeps only songs whose state will change, so that the undo restores what was there: of
        // five songs with two hidden before, hiding all touches three, and the undo leaves the two
        // hidden. The array must be filled before Change alters Hidden.
        songs = [.. songs.Where(id => Hidden.Value.Contains(id) == isHidden)];
        Change(!isHidden);
        var hiddenName = songs.Length == 1 ? song.Title : $"{songs.Length} songs by {song.Artist}";
        var (done, icon) = isHidden ? ("Back in your lists", "eye") : ("Hidden", "eye-off");
        UndoToast.Show($"{done}: {hiddenName}", icon, () => Change(isHidden));

        void Change(bool hide)
        {
            SetHidden(songs, hide);
            // The undo calls this with the opposite value, so it sends the opposite event rather
            // than none.
            Action<string> report = (result, hide) switch
            {
                (ThisSong, true) => SongContextMenuAnalytics.OnSongHidden,
                (ThisSong, false) => SongContextMenuAnalytics.OnSongUnhidden,
                (_, true) => SongContextMenuAnalytics.OnArtistHidden,
                _ => SongContextMenuAnalytics.OnArtistUnhidden,
            };
            report(result == ThisSong ? $"{song.Id} : {song.Artist} - {song.Title}" : song.Artist);
        }
    }

    private static Promise<string> HideSongsSheet(ISong song, bool isHidden)
    {
        var (icon, verb) = isHidden ? ("eye", "Show") : ("eye-off", "Hide");
        return SheetFrame.Show("Hide", sheet =>
        [
            Sections.Heading(song.Title),
            Menus.Card("Ways",
                Menus.Action(icon, $"{verb} this song", () => sheet.Dismiss(ThisSong)),
                Menus.Action(icon, $"{verb} all songs by {song.Artist}", () => sheet.Dismiss(AllSongs))),
        ]);
    }

    /// <summary>
    /// Builds a new list instead of altering the old one. Union adds no duplicates: [a, b] with [b,
    /// c] gives [a, b, c], and Except with [b] then gives [a, c].
    /// </summary>
    private static void SetHidden(IEnumerable<string> songs, bool isHidden) =>
        Hidden.Swap(before => isHidden ? [.. before.Union(songs)] : [.. before.Except(songs)]);
}
