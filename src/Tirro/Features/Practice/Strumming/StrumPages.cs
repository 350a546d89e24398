/*
 * Lists three routes that share one builder and differ in route, title and exercise type. Each
 * entry holds a factory, so a page is built when that factory runs, not when the list is created.
 * Inside it, a second factory creates the content for the view container.
 */
using Tirro.Shell;
using static Tirro.Practice.StrumPageViewContent;

namespace Tirro.Practice;

/// <summary>The strumming pages: for a pattern, for a song, and for keeping a tempo.</summary>
internal static class StrumPages
{
    public static IReadOnlyList<PageEntry> Entries { get; } =
    [
        CreateEntry("practice/strum", "Strumming", ExerciseTypes.StrumPractice),
        CreateEntry("karaoke/strum", "Strumming of a song", ExerciseTypes.StrumKaraoke),
        CreateEntry("practice/tempotrainer", "Tempo trainer", ExerciseTypes.TempoTraining),
    ];

    private static PageEntry CreateEntry(string route, string title, ExerciseTypes exercise) =>
        new(route, title, () => Build(exercise)) { GrowsWithWindow = true };

    private static SceneObject Build(ExerciseTypes exercise) => ViewPage.Build("Strumming", page => new StrumPageView
    {
        NeedsSongs = exercise == ExerciseTypes.StrumKaraoke,
        SceneData = new() { OnStrumContentCompleted = { Progression.Complete } },
        ViewContainer = new(page, () =>
        {
            // Analytics subscribes before the content's object is handed over, and each run of
            // this factory makes and subscribes new content.
            StrumPageViewContent content = new(exercise);
            ExerciseAnalytics.Subscribe(content);
            return content.Object;
        }),
    });
}
