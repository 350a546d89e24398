using Orvo.UI.Visual;
using Tirro.UI;

namespace Tirro.PlayAlong;

/// <summary>The buttons for the previous and the next song, shown while a playlist is played.</summary>
internal sealed class PlayListControls
{
    private readonly SceneObject _previous;
    private readonly SceneObject _next;

    public PlayListControls(Action onPreviousSong, Action onNextSong)
    {
        _previous = Buttons.Icon("previous", onPreviousSong, Anchored.Left(0, 40, 44), "text-primary");
        _next = Buttons.Icon("next", onNextSong, Anchored.Right(0, 40, 44), "text-primary");
        Object = new("Playlist", active: false) { _previous, _next };
    }

    public SceneObject Object { get; }

    /// <summary>Shows whether there is a previous and a next song. Songs count from 1; 0 means that the song isn't in
    /// the playlist.</summary>
    public void SetSongInfo(int songNumber, int songsInPlaylist)
    {
        Object.Active = songsInPlaylist > 0;
        _previous.Get<SimpleButton>()?.Disabled = songNumber <= 1;
        _next.Get<SimpleButton>()?.Disabled = songNumber >= songsInPlaylist;
        foreach (var button in new[] { _previous, _next })
            button.GetOrAdd<Group>().Alpha = button.Get<SimpleButton>() is { Disabled: true } ? 0.45f : 1;
    }
}
