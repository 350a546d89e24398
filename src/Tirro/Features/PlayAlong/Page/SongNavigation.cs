using Tirro.Shell;
using Tirro.Songs;

namespace Tirro.PlayAlong;

/// <summary>Knows the URL of the open song, and opens other pages so that the learner can come back to
/// it.</summary>
internal sealed class SongNavigation
{
    private SongPlaylist _playlist = SongPlaylist.None;
    private readonly Func<bool> _isPaused;
    private string? _songId;

    /// <summary>The indexes of the songs before and after this one in the playlist. There may be no such
    /// songs.</summary>
    private (int Previous, int Next) _neighbours;

    /// <param name="isPaused">Returns whether the learner has paused the song. If not, the next one begins by
    /// itself.</param>
    public SongNavigation(Func<bool> isPaused)
    {
        _isPaused = isPaused;
        PlayListControls = new(PreviousSongInPlaylist, NextSongInPlayList);
    }

    public PlayListControls PlayListControls { get; }

    public string SongUrl { get; private set; } = "";

    public bool HasNextSongInPlayList => _neighbours.Next < _playlist.Songs.Count;

    public void SetSong(TirrookePlayerData song)
    {
        SongUrl = song.SongUrl;
        _playlist = song.Playlist;
        _songId = song.Content?.SongId;
        _neighbours = _playlist.FindNeighbours(_songId ?? "", SongUrl);
        PlayListControls.SetSongInfo(_playlist.Songs.Count, _neighbours);
    }

    public void NextSongInPlayList() => RouteToPlaylistSongById(_neighbours.Next);

    public void PreviousSongInPlaylist() => RouteToPlaylistSongById(_neighbours.Previous);

    /// <summary>Opens the song's menu. It completes when that is closed.</summary>
    public Task OpenMenu() => _songId is null ? Task.CompletedTask
        : SongContextMenu.OpenContextMenu(_songId, Url.Parse(SongUrl).GetQueryFirstParameter("playlist"));

    /// <summary>Opens another page. The song stays in the history, so that the learner can come back.</summary>
    public void Route(string url)
    {
        if (string.IsNullOrWhiteSpace(url))
        {
            Log.Error("Routing to empty url");
            return;
        }

        KeepSongInHistory();
        RouterSingleton.PushUrl(url);
    }

    /// <summary>Adds the song to the history, if a link has opened it without an entry there.</summary>
    public void KeepSongInHistory()
    {
        if (RouterSingleton.IsOutsideHistory)
            RouterSingleton.PushUrl(SongUrl, route: false);
    }

    /// <summary>Suspends the song while the learner visits another page.</summary>
    public void SaveCheckpoint(SongCheckpoint checkpoint)
    {
        if (_songId is not null)
            SuspendedActivity.Suspend(SongUrl, checkpoint);
    }

    /// <summary>Opens another song of the playlist. It replaces the current one in the history, so that one step back
    /// leaves the playlist. A song opened by a link is kept.</summary>
    private void RouteToPlaylistSongById(int index)
    {
        if (_playlist.UrlAt(index, SongUrl, startsPlaying: !_isPaused()) is not { } url)
            return;
        if (RouterSingleton.IsOutsideHistory)
            Route(url);
        else
            RouterSingleton.Redirect(url);
    }
}
