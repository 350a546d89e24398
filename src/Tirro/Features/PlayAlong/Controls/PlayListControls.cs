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

    /// <summary>Shows whether there is a previous and a next song.</summary>
    /// <param name="songsInPlaylist">The number of songs; 0 hides the buttons.</param>
    /// <param name="neighbours">The indexes of both songs. There may be none.</param>
    public void SetSongInfo(int songsInPlaylist, (int Previous, int Next) neighbours)
    {
        Object.Active = songsInPlaylist > 0;
        _previous.Get<SimpleButton>()?.Disabled = neighbours.Previous < 0;
        _next.Get<SimpleButton>()?.Disabled = neighbours.Next >= songsInPlaylist;
        foreach (var button in new[] { _previous, _next })
            button.GetOrAdd<Group>().Alpha = button.Get<SimpleButton>() is { Disabled: true } ? 0.45f : 1;
    }
}
