using Tirro.Learning;
using Tirro.Shell;
using static Tirro.Practice.StrumPageViewContent;

namespace Tirro.Practice;

/// <summary>The pages with a pattern to strum: to learn it, as a song has it, and to keep its tempo.</summary>
internal static class StrumPages
{
    public static IReadOnlyList<PageEntry> Entries { get; } =
    [
        new("practice/strum", "Strumming", static () => Build(ExerciseTypes.StrumPractice)),
        new("karaoke/strum", "Strumming of a song", static () => Build(ExerciseTypes.StrumKaraoke)),
        new("practice/tempotrainer", "Tempo trainer", static () => Build(ExerciseTypes.TempoTraining)),
    ];

    private static SceneObject Build(ExerciseTypes exercise)
    {
        SceneObject page = new("Strumming") { RectNode.Fill() };
        page.Add(new StrumPageView
        {
            NeedsSongs = exercise == ExerciseTypes.StrumKaraoke,
            SceneData = new() { OnStrumContentCompleted = { Progression.Complete } },
            ViewContainer = new()
            {
                Content = () =>
                {
                    StrumPageViewContent content = new(exercise);
                    ExerciseAnalytics.Follow(content);
                    return content.Object;
                },
                ContentParent = page,
                VisibilityMode = VisibilityAndActiveStatus.ShowWhenEnabled,
            },
        });
        return page;
    }
}
