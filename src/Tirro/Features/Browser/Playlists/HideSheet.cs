/*
 * Asks in a sheet whether one song or all songs of its artist are meant, then updates the stored
 * hidden songs and reports the choice.
 */
using Modules.Content.Music;
using Orvo.Remoting.Analytics;
using Tirro.Model;
using Tirro.UI;

namespace Tirro.Browser;

using Orvo.Core;

/// Keeps songs out of the learner's lists, one of them or all of an artist, and brings them back.
internal static class HideSheet
{
    private const string ThisSong = "this";
    private const string AllSongs = "all";

    public static async Task HideOrUnhideSong(IMusicContentService content, ISong song)
    {
        var hidden = CoreModelLocator.CoreModel.CursorMySongs().CursorHiddenSongs();
        // Settled before the sheet opens, and by this song alone: if it is hidden, the choice for
        // the artist also shows all of that artist's songs.
        var isHidden = hidden.Value.Contains(song.Id);
        var (icon, verb) = isHidden ? ("eye", "Show") : ("eye-off", "Hide");
        var result = await SheetFrame.Show("Hide", sheet =>
        [
            Sections.Heading(song.Title),
            Menus.Card("Ways",
                Menus.Action(icon, $"{verb} this song", () => sheet.Dismiss(ThisSong)),
                Menus.Action(icon, $"{verb} all songs by {song.Artist}", () => sheet.Dismiss(AllSongs))),
        ]);
        // Any other result, as from a sheet closed without a choice, changes and reports nothing.
        if (result is not (ThisSong or AllSongs))
            return;
        var all = content.SongCatalog?.Songs ?? [];
        string[] songs = result == ThisSong
            ? [song.Id]
            : [.. all.Where(other => other.Artist == song.Artist).Select(static other => other.Id)];
        // Works on the value at the time of the swap. Songs already hidden aren't doubled: [b]
        // joined with [a, b] gives [b, a].
        hidden.Swap(before => isHidden ? [.. before.Except(songs)] : [.. before.Union(songs)]);
        Analytics.Track(new SongHiddenEvent
        {
            Action = (result == ThisSong ? "Song_" : "Artist_") + (isHidden ? "Unhide" : "Hide"),
            SongId = result == ThisSong ? $"{song.Id} : {song.Artist} - {song.Title}" : song.Artist,
        });
    }
}

internal sealed class SongHiddenEvent : ITypedEvent
{
    public string Action = "";
    public string SongId = "";
}
