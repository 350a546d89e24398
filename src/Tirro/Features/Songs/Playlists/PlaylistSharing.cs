/*
 * Turns a playlist into a link that carries its name, id and songs, and turns such a link back
 * into a playlist in the learner's collection. SharePlaylist builds the link and hands it to the
 * share sheet. ReceiveSharedPlaylist checks and reads it, looks for a playlist with the same
 * origin, then adds, updates or just opens one and redirects to its page. Both directions compute
 * the checksum with the same method, so the format must change on both sides together.
 */
using System.Globalization;
using System.Security.Cryptography;
using System.Text;
using Orvo.Core.Extensions;
using Tirro.Model;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Songs;

/// <summary>Shares playlists as links that contain all songs, and reads such links.</summary>
internal static class PlaylistSharing
{
    /// <summary>The parameter with the playlist's name. Only links to shared playlists have it.</summary>
    public const string UrlParameterName = "share";

    /// <summary>
    /// These names are part of the links already sent to others, so renaming one makes those links
    /// unreadable.
    /// </summary>
    private const string UrlParameterUid = "uid";
    private const string UrlParameterSongList = "songs";
    private const string UrlParameterChecksum = "c";

    /// <summary>Not a secret: it only recognises links that this application has created. All versions share
    /// it.</summary>
    private const string Salt = "fourstrings-sing";

    /// <summary>
    /// Six Base62 characters allow 62^6, about 57 billion, values. Another length would make the
    /// comparison in ReadPlaylistSharingLink fail for existing links.
    /// </summary>
    private const int ChecksumLength = 6;

    /// <summary>The maximum length of a name, since a link may contain any text.</summary>
    private const int MaxNameLength = 100;

    private static readonly Share.Metadata PlaylistShare = new(
        shareType: ShareType.Playlist, title: "Share {0}", subject: "{0}: songs for the ukulele",
        text: "Play my list {0} in Tirro. Songs in it: {1}");

    public static async Task SharePlaylist(string id)
    {
        if (!PlaylistChooser.PlaylistModel.Value.TryGetValue(id, out var playlist))
            return;
        await Share.ShowSheet(
            BuildPlaylistSharingLink(id, playlist).ToString(),
            PlaylistShare.FormatWithParameters(playlist.name, playlist.Songs.Count()) with
            {
                shareId = $"{id}:{playlist.name}",
            });
    }

    /// <summary>Opens the playlist that a link contains, after the learner has agreed to add or update it. The link
    /// itself doesn't stay in the history.</summary>
    public static async Task ReceiveSharedPlaylist(Url link)
    {
        // GoBack and Redirect below change the history, so a navigation that is still running has
        // to end first.
        await RouterSingleton.LatestNavigation;
        PlaylistData received;
        try
        {
            received = ReadPlaylistSharingLink(link);
        }
        catch (FormatException error)
        {
            Log.Error(
                $"Invalid sharing link parameters: {string.Join(", ", link.GetQueryParameters())}. {error.Message}");
            RouterSingleton.GoBack();
            await ModalPopup.Show(
                PopupFrame.Medal("playlist"), "Oops!",
                "Looks like you tried to receive a playlist, but we could not read the link. Maybe it was truncated?");
            return;
        }

        // Key is null when nothing matches, as FirstOrDefault then returns an empty pair. A match
        // by key is the learner's own playlist and is opened unchanged; a match by origin is an
        // earlier import and may be updated. The id stays null only if the learner declines to add
        // the playlist.
        var existing = FindExisting(received);
        // The learner's own playlist may be newer than the link.
        var id = existing.Key is null ? await AddSharedPlaylist(received)
            : existing.Key == received.origin ? existing.Key : await UpdatePlaylist(existing, received);
        if (id is not null)
            _ = RouterSingleton.Redirect("play/playlist?id=" + id);
        else
            RouterSingleton.GoBack();
    }

    public static Url BuildPlaylistSharingLink(string id, PlaylistData playlist)
    {
        var link = Url.Parse("play/playlist");
        link.AddQueryParameter(UrlParameterName, playlist.name);
        link.AddQueryParameter(UrlParameterUid, id);
        link.AddQueryParameter(UrlParameterSongList, string.Join(' ', playlist.Songs));
        // The checksum covers the three parameters above, so they must be added first; ValueOf
        // throws for a missing one.
        link.AddQueryParameter(UrlParameterChecksum, ComputePlaylistSharingChecksum(link));
        return link;
    }

    /// <summary>Reads a playlist from a link.</summary>
    /// <exception cref="FormatException">A parameter is missing or was changed.</exception>
    public static PlaylistData ReadPlaylistSharingLink(Url link)
    {
        // Compares the values as they came, before the name is cleaned below, because the sender's
        // checksum was made from the raw name.
        if (ComputePlaylistSharingChecksum(link) != ValueOf(link, UrlParameterChecksum))
            throw new FormatException("Link does not match checksum");
        StringInfo name = new(string.Concat(ValueOf(link, UrlParameterName).Where(static c => !char.IsControl(c))));
        // Counting text elements instead of chars keeps an emoji or accented letter whole at the
        // cut: of 120 elements the first 100 remain. The songs "a b a" become a and b.
        return new(
            name.SubstringByTextElements(0, Math.Min(name.LengthInTextElements, MaxNameLength)),
            PlaylistData.Now, ValueOf(link, UrlParameterUid),
            ValueOf(link, UrlParameterSongList).Split(' ', StringSplitOptions.RemoveEmptyEntries).Distinct());
    }

    private static KeyValuePair<string, PlaylistData> FindExisting(PlaylistData received) =>
        PlaylistChooser.PlaylistModel.Value.FirstOrDefault(
            list => list.Key == received.origin || list.Value.origin == received.origin);

    private static async Task<string?> AddSharedPlaylist(PlaylistData received)
    {
        var result = await ModalPopup.Show(
            PopupFrame.Medal("playlist-add"), "Add to Playlists?",
            $"Someone shared a playlist with you, '{received.name}' "
            + $"with {PlaylistCardRenderer.FormatSongCount(received.Songs.Count()).ToLowerInvariant()}. "
            + "Would you like to add it to your playlists?",
            "Add to Playlists", "Cancel");
        if (result.index != 0)
            return null;
        // The link may have been opened twice.
        if (FindExisting(received).Key is { } existingId)
            return existingId;
        var id = PlaylistData.NewUid();
        PlaylistChooser.Save(id, received with { name = PlaylistChooser.FindUniqueName(received.name) });
        return id;
    }

    private static async Task<string> UpdatePlaylist(KeyValuePair<string, PlaylistData> existing, PlaylistData received)
    {
        var (id, old) = existing;
        // Compares the songs and their order but not the name, so a link in which only the name
        // differs opens the playlist without a question.
        if (old.Songs.SequenceEqual(received.Songs))
            return id;
        var result = await ModalPopup.Show(
            PopupFrame.Medal("playlist"), "Update Playlist?",
            $"Someone shared an update to the playlist '{old.name}' in your collection.",
            $"Update '{old.name}'", "Keep Current");
        if (result.index != 0)
            return id;
        // Saving under the existing id replaces name and songs together, while the old data is
        // kept for the undo.
        PlaylistChooser.Save(id, received);
        UndoToast.Show($"Updated: {old.name}", "playlist", () => PlaylistChooser.Save(id, old));
        return id;
    }

    private static string ComputePlaylistSharingChecksum(Url link)
    {
        // The order is part of the format. Name Camp, uid u1 and songs "s1 s2" give the salt
        // followed by :Camp:u1:s1 s2, whose hash is cut to six characters.
        var text = string.Join(':',
            Salt, ValueOf(link, UrlParameterName), ValueOf(link, UrlParameterUid), ValueOf(link, UrlParameterSongList));
        return SHA256.HashData(Encoding.UTF8.GetBytes(text)).ToBase62String()[..ChecksumLength];
    }

    private static string ValueOf(Url link, string name) =>
        link.GetQueryFirstParameter(name) ?? throw new FormatException($"The link has no \"{name}\".");
}
