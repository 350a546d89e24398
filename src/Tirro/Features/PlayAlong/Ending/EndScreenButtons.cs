using Tirro.Learning;
using Tirro.UI;

namespace Tirro.PlayAlong;

/// <summary>The buttons at the end of a song: the next one of the playlist, again, or back. After a song for a lesson
/// or a practice task, going back is the main button.</summary>
internal sealed class EndScreenButtons
{
    private const string Songs = "play/";

    private readonly SceneObject _next;
    private readonly SceneObject _again;
    private readonly SceneObject _leave;
    private readonly SceneObject _done;
    private readonly SceneObject _repeat;
    private ActivityAddress _song;

    public EndScreenButtons(Action next, Action again)
    {
        _next = Buttons.Primary("Next song", next, Anchored.Top(Buttons.Height), "next");
        _again = Buttons.Primary("Play again", again, Anchored.Top(Buttons.Height), "replay");
        _leave = Buttons.Secondary("Leave", Leave, Anchored.Top(Buttons.Height, Buttons.Height + 12));
        _done = Buttons.Primary("Leave", Leave, Anchored.Top(Buttons.Height));
        _repeat = Buttons.Secondary("Play again", again, Anchored.Top(Buttons.Height, Buttons.Height + 12), "replay");
        Object = new("Buttons") { _next, _again, _leave, _done, _repeat };
        // On a wide page the buttons stand side by side.
        foreach (var main in new[] { _next, _again, _done })
            main.Add(Responsive.Layouts(main.Rect, Half(0.5f)));
        foreach (var other in new[] { _leave, _repeat })
            other.Add(Responsive.Layouts(other.Rect, Half(0)));
    }

    public SceneObject Object { get; }

    /// <summary>Shows the buttons that suit the address by which the song was opened.</summary>
    public void Show(string song, bool hasNextSong)
    {
        _song = ActivityAddress.Of(song);
        var isTask = !hasNextSong && (_song.IsPracticeTask || _song.IsLesson);
        _next.Active = hasNextSong;
        _again.Active = !hasNextSong && !isTask;
        _leave.Active = !isTask;
        _done.Active = _repeat.Active = isTask;
        foreach (var leaving in new[] { _leave, _done })
        {
            leaving.GetBelow<TextLabel>(withInactive: true)?.Text =
                _song.IsPracticeTask ? "Back to practice" : _song.IsLesson ? "Back to the lessons" : "Back to songs";
        }
    }

    /// <summary>Removes all songs from the end of the history, and lessons that lead to one. If the page before isn't
    /// the wanted one, that is added.</summary>
    public static void RemoveSongsFromHistory(string? wanted = null)
    {
        List<string> way = [.. RouterSingleton.Bookmark.SkipWhile(
            static place => ActivityAddress.Of(place) is { IsOfSong: true } or { IsNamedLesson: true })];
        if (way is not [var behind, ..] || !behind.StartsWith(wanted ?? ""))
            way.Insert(0, wanted ?? Songs);
        RouterSingleton.Bookmark = way;
    }

    private static RectNode Half(float from)
    {
        RectNode place = new() { AnchorMin = new(from, 1), AnchorMax = new(from + 0.5f, 1) };
        place.SetOffsets(new(6, -Buttons.Height), new(-6, 0));
        return place;
    }

    private void Leave() => RemoveSongsFromHistory(_song.IsPracticeTask || _song.IsLesson ? null : Songs);
}
