using Tirro.Browser;

namespace Tirro.Rewards;

/// The cards of the home page that tell of the learner's own progress, by the types of their items.
internal static class HomeWidgets
{
    public static IReadOnlyList<ContentItemTemplate> Templates { get; } =
    [
        new("continue_widget", HomePageContinueWidgetRenderer.Build, HomePageContinueWidgetRenderer.Height),
        new("practice_session_widget", PracticeSessionHomeWidgetRenderer.Build,
            PracticeSessionHomeWidgetRenderer.Height),
        new("progression_widget", ProgressionWidgetRenderer.Build, ProgressionWidgetRenderer.Height),
        new("todays_songs", TodaysSongs.Build, TodaysSongs.Height),
    ];
}
