namespace Tirro.PlayAlong;

/// <summary>A song of the playlist that is being played, with its number there, counted from 1.</summary>
internal sealed record PlayListSongInfoData
{
    public PlayListSongInfoData(
        int songNumber, int songsInPlaylist, string songName, string artist, IReadOnlyList<string> chords,
        string playListName)
    {
        SongNumber = songNumber;
        SongsInPlaylist = songsInPlaylist;
        SongName = songName;
        Artist = artist;
        Chords = chords;
        PlayListName = " in " + playListName;
    }

    public int SongNumber { get; }

    public int SongsInPlaylist { get; }

    public string SongName { get; }

    public string Artist { get; }

    public IReadOnlyList<string> Chords { get; }

    /// <summary>The playlist's name, with " in " before it.</summary>
    public string PlayListName { get; }

    /// <summary>Describes the position, such as "2/12 in Favourites".</summary>
    public override string ToString() => $"{SongNumber}/{SongsInPlaylist}{PlayListName}";
}
