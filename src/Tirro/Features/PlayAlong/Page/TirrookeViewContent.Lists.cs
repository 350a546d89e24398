/*
 * Keeps the favourite mark of the open song in step with the learner's data, and moves through the
 * playlist that the song is played from. FollowFavourite derives _isFavourite from the view model,
 * and ToggleFavourite writes back through it. ShowPlaylist sets _playlist and _playlistSongIndex,
 * from which the next and the previous song are counted. Opening one of them only pushes a URL;
 * the song itself isn't loaded here.
 */
using System.Globalization;
using Orvo.UI;
using Tirro.Model;

namespace Tirro.PlayAlong;

using Orvo.Core;

/// The song among the learner's favourites, and in the playlist that it is played from.
internal sealed partial class TirrookeViewContent
{
    private IMutableObservable<bool>? _isFavourite;
    private SongPlaylist _playlist = SongPlaylist.None;
    private string _address = "";

    /// Before the first where the song is not in the list.
    private int _playlistSongIndex = -1;

    public required ButtonIconSwap FavoriteIcon { get; init; }

    public required PlayListControls PlayListControls { get; init; }

    public event Action? OnFavourite;

    public event Action? OnUnfavourite;

    /// <summary>
    /// With three songs, index 1 gives 1 &lt; 2, so there is a next one, and index 2 gives none. At
    /// -1 the first song counts as the next, but an empty list gives -1 &lt; -1, which is false.
    /// </summary>
    private bool HasNextSongInPlayList => _playlistSongIndex < _playlist.Songs.Count - 1;

    public void ToggleFavourite()
    {
        // The old value is read before the swap, since it decides which event is raised.
        if (_isFavourite is not { Value: var wasFavourite } favourite)
            return;
        favourite.Swap(static isFavourite => !isFavourite);
        (wasFavourite ? OnUnfavourite : OnFavourite)?.Invoke();
    }

    public void NextSongInPlayList() => OpenSongInPlaylist(_playlistSongIndex + 1);

    public void PreviousSongInPlaylist() => OpenSongInPlaylist(_playlistSongIndex - 1);

    private void FollowFavourite(IMutableObservable<TirrookeViewModel> view)
    {
        _isFavourite = view.CursorGetSet(
            static v => v.MySongs.Favourites.ContainsKey(v.TirrookeData.currentSongId ?? ""), SetFavoriteStatus);
        FavoriteIcon.Model = _isFavourite;
    }

    /// <summary>
    /// Adds the song with the current time, or removes it. Without a song id the view comes back
    /// unchanged, so no empty key gets into Favourites.
    /// </summary>
    private static TirrookeViewModel SetFavoriteStatus(TirrookeViewModel view, bool isFavourite) =>
        view.TirrookeData.currentSongId is not { Length: > 0 } song ? view : view with
        {
            MySongs = view.MySongs with
            {
                Favourites = isFavourite
                    ? view.MySongs.Favourites.Assoc(song, PlaylistData.Now) : view.MySongs.Favourites.Dissoc(song),
            },
        };

    private void ShowPlaylist(TirrookePlayerData song)
    {
        _playlist = song.Playlist;
        _playlistSongIndex = _playlist.IndexOf(song.Content?.SongId ?? "");
        PlayListControls.Show(_playlistSongIndex, _playlist.Songs.Count);
        Title.PlaceInPlaylist = song.PlaceInPlaylist;
    }

    private void OpenSongInPlaylist(int index)
    {
        // Callers pass the neighbour unchecked: previous from the first song gives -1, next from
        // the last gives Count, and both end here.
        if (index < 0 || index >= _playlist.Songs.Count)
            return;
        // Built from the address of the present song, of which the path and the index are
        // replaced.
        var address = Url.Parse(_address) with { Path = $"karaoke/{_playlist.Songs[index]}/player/" };
        address.AddOrReplaceQueryParameter("index", index.ToString(CultureInfo.InvariantCulture));
        LeaveWayBack();
        RouterSingleton.PushUrl(address.ToString());
    }

    /// A link opens a song without a trace, and whoever goes on from there wants to come back to it.
    private void LeaveWayBack()
    {
        // The current URL is parsed and printed again before it is compared, and nothing is pushed
        // if the song is already the current entry.
        if (Url.Parse(RouterSingleton.CurrentUrl).ToString() != _address)
            RouterSingleton.PushUrl(_address, route: false);
    }
}
