using Tirro.Model;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.PlayAlong;

/// <summary>The buttons at the end of a song: the next one of the playlist or back, and again. Once a lesson or a
/// practice task is done with the song, going back is the main button.</summary>
internal sealed class EndScreenButtons
{
    private const string SongsUrl = "play/";
    private const string LessonsUrl = "learn/";

    private readonly SceneObject _next;
    private readonly SceneObject _playAgain;
    private readonly SceneObject _leaveSecondary;
    private readonly SceneObject _leavePrimary;
    private readonly SceneObject _playAgainSecondary;

    /// <summary>What the song was opened for, such as a lesson.</summary>
    private ActivityUrl _activity;

    public EndScreenButtons(Action next, Action replay)
    {
        _next = Buttons.Primary("Next song", next, Anchored.Top(Buttons.Height), "next");
        _playAgain = Buttons.Primary("Play again", replay, Anchored.Top(Buttons.Height), "replay");
        _leaveSecondary = Buttons.Secondary("Leave", Leave, Anchored.Top(Buttons.Height, Buttons.Height + 12));
        _leavePrimary = Buttons.Primary("Leave", Leave, Anchored.Top(Buttons.Height));
        _playAgainSecondary = Buttons.Secondary(
            "Play again", replay, Anchored.Top(Buttons.Height, Buttons.Height + 12), "replay");
        Object = new("Buttons") { _next, _playAgain, _leaveSecondary, _leavePrimary, _playAgainSecondary };
        // On a wide page the buttons stand side by side.
        foreach (var main in new[] { _next, _playAgain, _leavePrimary })
            main.Add(Responsive.Layouts(main.Rect, BuildHalfRect(0.5f)));
        foreach (var other in new[] { _leaveSecondary, _playAgainSecondary })
            other.Add(Responsive.Layouts(other.Rect, BuildHalfRect(0)));
    }

    public SceneObject Object { get; }

    /// <summary>Shows the buttons that suit the URL by which the song was opened.</summary>
    public void Show(string songUrl, bool hasNextSong, bool isSuccess)
    {
        _activity = ActivityUrl.Parse(songUrl);
        var isTaskDone = !hasNextSong && isSuccess && (_activity.IsPracticeTask || _activity.IsLesson);
        _next.Active = hasNextSong;
        _playAgain.Active = _leaveSecondary.Active = !hasNextSong && !isTaskDone;
        _playAgainSecondary.Active = hasNextSong || isTaskDone;
        _leavePrimary.Active = isTaskDone;
        foreach (var leaving in new[] { _leaveSecondary, _leavePrimary })
        {
            leaving.GetBelow<TextLabel>(withInactive: true)?.Text =
                _activity.IsPracticeTask ? "Back to practice"
                    : _activity.IsLesson ? "Back to the lessons" : "Back to songs";
        }
    }

    /// <summary>Leaves the song: removes the latest songs from the history, with the lessons that led to them, and
    /// opens the page before them.</summary>
    /// <param name="previousPage">The URL of the page to open, if the page before was another one. If it is null, any
    /// page will do.</param>
    public static void RemoveSongsFromHistory(string? previousPage = null)
    {
        // The history begins with the latest page.
        var pages = RouterSingleton.Bookmark;
        string[] songs = [.. pages.TakeWhile(
            static url => ActivityUrl.Parse(url) is { IsSongPage: true } or { IsNamedLesson: true })];
        foreach (var url in songs)
            SuspendedActivity.Remove(url);
        List<string> history = [.. pages.Skip(songs.Length)];
        if (history is not [var previous, ..] || !previous.StartsWith(previousPage ?? ""))
            history.Insert(0, previousPage ?? SongsUrl);
        RouterSingleton.Bookmark = history;
    }

    private static RectNode BuildHalfRect(float left)
    {
        RectNode rect = new() { AnchorMin = new(left, 1), AnchorMax = new(left + 0.5f, 1) };
        rect.SetOffsets(new(6, -Buttons.Height), new(-6, 0));
        return rect;
    }

    private void Leave() => RemoveSongsFromHistory(_activity switch
    {
        { IsPracticeTask: true } => null,
        { IsLesson: true } => LessonsUrl,
        _ => SongsUrl,
    });
}
