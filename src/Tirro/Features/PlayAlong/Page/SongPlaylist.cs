using System.Globalization;
using Modules.Content.Music;
using Tirro.Learning;
using Tirro.Model;

namespace Tirro.PlayAlong;

/// <summary>The playlist that a song is played from, without the songs that are no longer offered.</summary>
internal sealed record SongPlaylist(string Name, IReadOnlyList<string> Songs)
{
    public static SongPlaylist None { get; } = new("", []);

    public static SongPlaylist Of(string? id, MySongData songs, IMusicContentService music)
    {
        if (string.IsNullOrEmpty(id))
            return None;
        var playlist = songs.GetPlaylistOrFavorites(id);
        return new(playlist.name, [.. playlist.Songs.Where(music.IsOffered)]);
    }

    /// <summary>From 0 on; before the first if the song is not in the list.</summary>
    public int IndexOf(string song) => Songs.TakeWhile(other => other != song).Count() is var index
        && index < Songs.Count ? index : -1;

    /// <summary>With all else that the address of the present song says. None beyond the ends.</summary>
    public string? AddressAt(int index, string present)
    {
        if (index < 0 || index >= Songs.Count)
            return null;
        var address = Url.Parse(present) with { Path = ActivityAddress.PlayerOf(Songs[index]) };
        address.AddOrReplaceQueryParameter("index", index.ToString(CultureInfo.InvariantCulture));
        return address.ToString();
    }

    /// <summary>None if the song is not in the list.</summary>
    public PlayListSongInfoData? PositionOf(ISong song, IReadOnlyList<string> chords) =>
        IndexOf(song.Id) is >= 0 and var index
            ? new(index + 1, Songs.Count, song.Title, song.Artist, chords, Name) : null;
}
