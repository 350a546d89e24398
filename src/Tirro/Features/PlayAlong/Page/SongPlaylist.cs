using System.Globalization;
using Modules.Content.Music;
using Tirro.Model;

namespace Tirro.PlayAlong;

/// <summary>The playlist from which a song is played, without songs that are no longer offered.</summary>
/// <param name="Name">The name that the learner sees.</param>
/// <param name="Songs">The ids of the songs, in order.</param>
internal sealed record SongPlaylist(string Name, IReadOnlyList<string> Songs)
{
    public static SongPlaylist None { get; } = new("", []);

    /// <summary>Finds a playlist, or the favourites, by its id. Without an id it returns <see cref="None"/>.</summary>
    public static SongPlaylist Of(string? id, MySongData songs, IMusicContentService music)
    {
        if (string.IsNullOrEmpty(id))
            return None;
        var playlist = songs.GetPlaylistOrFavorites(id);
        return new(playlist.name, [.. playlist.Songs.Where(music.IsOffered)]);
    }

    /// <summary>Returns the index of a song; -1 if it isn't in the playlist.</summary>
    public int IndexOf(string song) => Songs.TakeWhile(other => other != song).Count() is var index
        && index < Songs.Count ? index : -1;

    /// <summary>Returns the indexes of the songs before and after another one. If that one was removed from the
    /// playlist, its URL says where it was, and the next song has moved up to there.</summary>
    public (int Previous, int Next) FindNeighbours(string song, string songUrl)
    {
        if (IndexOf(song) is >= 0 and var index)
            return (index - 1, index + 1);
        _ = int.TryParse(
            Url.Parse(songUrl).GetQueryFirstParameter("index"), CultureInfo.InvariantCulture, out var formerIndex);
        formerIndex = Math.Clamp(formerIndex, 0, Songs.Count);
        return (formerIndex - 1, formerIndex);
    }

    /// <summary>Returns the URL of the song at an index in the playlist, with the other parameters of the current URL;
    /// null if there is no such song.</summary>
    /// <param name="index">The index of the song.</param>
    /// <param name="currentUrl">The URL of another song of the playlist.</param>
    /// <param name="startsPlaying">Whether the song begins by itself.</param>
    public string? UrlAt(int index, string currentUrl, bool startsPlaying)
    {
        if (index < 0 || index >= Songs.Count)
            return null;
        var url = Url.Parse(currentUrl) with { Path = ActivityUrl.GetPlayerUrl(Songs[index]) };
        url.AddOrReplaceQueryParameter("index", index.ToString(CultureInfo.InvariantCulture));
        url.RemoveQueryParameter(ActivityUrl.ModeParameter);
        if (startsPlaying)
            url.AddOrReplaceQueryParameter(ActivityUrl.ModeParameter, ActivityUrl.PlayMode);
        return url.ToString();
    }

    /// <summary>Returns a song's position in the playlist; null if it isn't in it.</summary>
    public PlayListSongInfoData? DescribePosition(ISong song, IReadOnlyList<string> chords) =>
        IndexOf(song.Id) is >= 0 and var index
            ? new(index + 1, Songs.Count, song.Title, song.Artist, chords, Name) : null;
}
