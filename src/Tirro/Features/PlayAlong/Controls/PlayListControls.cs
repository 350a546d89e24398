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

    /// <summary>Shows whether there is a previous and a next song. Without either, both buttons are hidden.</summary>
    public void SetSongInfo(bool hasPrevious, bool hasNext)
    {
        Object.Active = hasPrevious || hasNext;
        _previous.Get<SimpleButton>()?.Disabled = !hasPrevious;
        _next.Get<SimpleButton>()?.Disabled = !hasNext;
        foreach (var button in new[] { _previous, _next })
            button.GetOrAdd<Group>().Alpha = button.Get<SimpleButton>() is { Disabled: true } ? 0.45f : 1;
    }
}
