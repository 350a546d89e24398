using System.Globalization;

namespace Tirro.PlayAlong;

/// The address of the song, and the ways from it that also lead back to it.
internal sealed class SongRoutes
{
    private SongPlaylist _playlist = SongPlaylist.None;

    /// Before the first where the song is not in the list.
    private int _index = -1;

    public SongRoutes() => PlayListControls = new(() => OpenInPlaylist(_index - 1), Next);

    public PlayListControls PlayListControls { get; }

    public string Address { get; private set; } = "";

    public string? PlaylistId => Url.Parse(Address).GetQueryFirstParameter("playlist");

    public bool HasNextSong => _index < _playlist.Songs.Count - 1;

    public void Show(TirrookePlayerData song)
    {
        (Address, _playlist) = (song.Address, song.Playlist);
        _index = _playlist.IndexOf(song.Content?.SongId ?? "");
        PlayListControls.Show(_index, _playlist.Songs.Count);
    }

    public void Next() => OpenInPlaylist(_index + 1);

    public void Open(string address)
    {
        LeaveWayBack();
        RouterSingleton.PushUrl(address);
    }

    /// A link opens a song without a trace, and whoever goes on from there wants to come back to it.
    public void LeaveWayBack()
    {
        if (Url.Parse(RouterSingleton.CurrentUrl).ToString() != Address)
            RouterSingleton.PushUrl(Address, route: false);
    }

    private void OpenInPlaylist(int index)
    {
        if (index < 0 || index >= _playlist.Songs.Count)
            return;
        var address = Url.Parse(Address) with { Path = $"karaoke/{_playlist.Songs[index]}/player/" };
        address.AddOrReplaceQueryParameter("index", index.ToString(CultureInfo.InvariantCulture));
        Open(address.ToString());
    }
}
