using Tirro.Browser;
using Tirro.Shell;

namespace Tirro.PlayAlong;

/// <summary>The address of the song, and the ways from it that also lead back to it.</summary>
internal sealed class SongRoutes
{
    private SongPlaylist _playlist = SongPlaylist.None;
    private string? _song;

    /// <summary>Before the first where the song is not in the list.</summary>
    private int _index = -1;

    public SongRoutes() => PlayListControls = new(PreviousSongInPlaylist, NextSongInPlayList);

    public PlayListControls PlayListControls { get; }

    public string Address { get; private set; } = "";

    public bool HasNextSongInPlayList => _index < _playlist.Songs.Count - 1;

    public void Show(TirrookePlayerData song)
    {
        Address = song.Address;
        _playlist = song.Playlist;
        _song = song.Content?.SongId;
        _index = _playlist.IndexOf(_song ?? "");
        PlayListControls.SetSongInfo(_index + 1, _playlist.Songs.Count);
    }

    public void NextSongInPlayList() => RouteToPlaylistSongById(_index + 1);

    public void PreviousSongInPlaylist() => RouteToPlaylistSongById(_index - 1);

    public void OpenMenu()
    {
        if (_song is not null)
            SongContextMenu.OpenContextMenu(_song, Url.Parse(Address).GetQueryFirstParameter("playlist")).LogErrors();
    }

    public void Route(string address)
    {
        if (string.IsNullOrWhiteSpace(address))
        {
            Log.Error("Routing to empty url");
            return;
        }

        KeepSongInHistory();
        RouterSingleton.PushUrl(address);
    }

    /// <summary>A link opens a song without a trace, and whoever goes on from there wants to come back to it.</summary>
    public void KeepSongInHistory()
    {
        if (RouterSingleton.IsOutsideHistory)
            RouterSingleton.PushUrl(Address, route: false);
    }

    /// <summary>For a learner who has a look at something else.</summary>
    public void SaveCheckpoint(SongCheckpoint place)
    {
        if (_song is not null)
            SuspendedActivity.Suspend(Address, place);
    }

    /// <summary>In place of the present one, unless that came by a link. Or there would be a whole evening of songs on
    /// the way back, and behind the chords of one of them the song before it.</summary>
    private void RouteToPlaylistSongById(int index)
    {
        if (_playlist.AddressAt(index, Address) is not { } address)
            return;
        if (RouterSingleton.IsOutsideHistory)
            Route(address);
        else
            RouterSingleton.Redirect(address);
    }
}
