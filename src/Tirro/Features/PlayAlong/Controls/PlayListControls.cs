using Orvo.UI.Visual;
using Tirro.UI;

namespace Tirro.PlayAlong;

/// <summary>Leads to the songs before and after in the playlist. It is seen only while one is played.</summary>
internal sealed class PlayListControls
{
    private readonly SceneObject _previous;
    private readonly SceneObject _next;

    public PlayListControls(Action onLastSong, Action onNextSong)
    {
        _previous = Buttons.Icon("previous", onLastSong, Anchored.Left(0, 40, 44), "text-primary");
        _next = Buttons.Icon("next", onNextSong, Anchored.Right(0, 40, 44), "text-primary");
        Object = new("Playlist", active: false) { _previous, _next };
    }

    public SceneObject Object { get; }

    /// <summary>Songs are counted from 1; one that is not in the list stands before the first.</summary>
    public void SetSongInfo(int songNumber, int songsInPlaylist)
    {
        Object.Active = songsInPlaylist > 0;
        _previous.Get<SimpleButton>()?.Disabled = songNumber <= 1;
        _next.Get<SimpleButton>()?.Disabled = songNumber >= songsInPlaylist;
        foreach (var button in new[] { _previous, _next })
            button.Require<Group>().Alpha = button.Get<SimpleButton>() is { Disabled: true } ? 0.45f : 1;
    }
}
