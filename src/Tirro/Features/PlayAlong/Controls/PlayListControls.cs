using Orvo.UI.Visual;
using Tirro.UI;

namespace Tirro.PlayAlong;

/// <summary>Leads to the songs before and after in the playlist. It is seen only while one is played.</summary>
internal sealed class PlayListControls
{
    private readonly SceneObject _previous;
    private readonly SceneObject _next;

    public PlayListControls(Action previous, Action next)
    {
        _previous = Buttons.Icon("previous", previous, Place.Left(0, 40, 44), "text-primary");
        _next = Buttons.Icon("next", next, Place.Right(0, 40, 44), "text-primary");
        Object = new("Playlist", active: false) { _previous, _next };
    }

    public SceneObject Object { get; }

    /// <summary>Of the song that plays, from 0 on; before the first if it is not in the list.</summary>
    public void Show(int index, int count)
    {
        Object.Active = count > 0;
        _previous.Get<SimpleButton>()?.Disabled = index <= 0;
        _next.Get<SimpleButton>()?.Disabled = index >= count - 1;
        foreach (var button in new[] { _previous, _next })
            button.Require<Group>().Alpha = button.Get<SimpleButton>() is { Disabled: true } ? 0.45f : 1;
    }
}
