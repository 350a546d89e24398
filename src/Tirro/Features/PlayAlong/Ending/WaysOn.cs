using Orvo.UI;
using Tirro.UI;

namespace Tirro.PlayAlong;

/// The buttons at the end of a song: on in the playlist, once more, or back to where the song was opened.
internal sealed class WaysOn
{
    private readonly SceneObject _next;
    private readonly SceneObject _again;

    public WaysOn(Action next, Action again, Action leave)
    {
        _next = Buttons.Primary("Next song", next, Place.Top(Buttons.Height), "next");
        _again = Buttons.Primary("Start over", again, Place.Top(Buttons.Height), "replay");
        Object = new("Buttons")
        {
            _next, _again, Buttons.Secondary(BackTo(), leave, Place.Top(Buttons.Height, Buttons.Height + 12)),
        };
    }

    public SceneObject Object { get; }

    public bool HasNextSong
    {
        set => (_next.Active, _again.Active) = (value, !value);
    }

    private static string BackTo() =>
        RouterSingleton.GetQueryFirstParameter("practice_session_task") is not null ? "Back to practice"
        : RouterSingleton.GetQueryFirstParameter("lesson_number") is not null ? "Back to the lessons" : "Back to songs";
}
