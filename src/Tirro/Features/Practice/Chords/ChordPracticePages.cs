/*
 * Lists the routes of the three chord exercises and gives each a factory that builds its page from
 * the exercise type. A page pairs a view with a content object. The view's events report
 * completion or skipping to Progression, while the content's events call back into the view.
 */
using Tirro.Shell;
using static Tirro.Practice.ChordPracticeViewContent;

namespace Tirro.Practice;

/// <summary>The pages of the three exercises with chords.</summary>
internal static class ChordPracticePages
{
    public static IReadOnlyList<PageEntry> Entries { get; } =
    [
        CreateEntry("practice/chord", "Chord practice", ExerciseTypes.ChordPractice),
        CreateEntry("practice/chordminute", "Chord minute", ExerciseTypes.ChordMinute),
        CreateEntry("practice/chordquiz", "Chord quiz", ExerciseTypes.ChordQuiz),
    ];

    private static PageEntry CreateEntry(string route, string title, ExerciseTypes exercise) =>
        new(route, title, () => Build(exercise)) { GrowsWithWindow = true };

    private static SceneObject Build(ExerciseTypes exercise) =>
        ViewPage.Build("Chord practice", page => new ChordPracticeView
        {
            SceneData = new()
            {
                OnChordContentCompleted = { Progression.Complete }, OnNothingPlayed = { Progression.Skip },
            },
            ViewContainer = new(page, () =>
            {
                ChordPracticeViewContent content = new(exercise);
                ExerciseAnalytics.Subscribe(content);
                // The view is looked up when the event is raised, since it is still being
                // initialised where this factory is written; if none is found, nothing happens.
                content.OnAcceptChord.AddListener(() => page.Get<ChordPracticeView>()?.OnCorrectChord());
                content.OnPlayAgain.AddListener(() => page.Get<ChordPracticeView>()?.DrawAgain());
                return content.Object;
            }),
        });
}
