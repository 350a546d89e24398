using Tirro.Model;
using Tirro.UI;

namespace Tirro.Challenge;

/// <summary>The popup with today's chests. Their progress bars move from where the learner saw them last to where they
/// are now.</summary>
internal sealed class DailyChallengePopup : Behaviour
{
    public const string OpenChests = "open";

    private readonly List<(DailyChallengeCard Card, DailyChallengeObjective Now)> _cards = [];

    /// <summary>The time until midnight in words, such as "New chests in 3 h 12 min".</summary>
    public static string TimeLeftText
    {
        get
        {
            var remaining = Stage.Running.Clock.TimeUntilMidnight;
            return remaining.TotalHours >= 1 ? $"New chests in {(int)remaining.TotalHours} h {remaining.Minutes} min"
                : $"New chests in {remaining.Minutes + 1} min";
        }
    }

    /// <summary>Returns the title of the button that opens the full chests, or null if there are none.</summary>
    public static string? GetOpenTitle(DailyChallengeData today) =>
        today.Objectives.Count(static objective => objective is { IsCompleted: true, IsClaimed: false }) switch
        {
            0 => null,
            1 => "Open your chest",
            _ => "Open your chests",
        };

    /// <param name="lastSeenData">The challenge as the learner saw it last.</param>
    public static SceneObject Build(DailyChallengeData today, DailyChallengeData? lastSeenData)
    {
        DailyChallengePopup popup = new();
        Dismissible dismissible = new();
        SceneObject cards = new("Chests") { new VerticalGroup { Spacing = 8, ForceExpand = (true, false) } };
        foreach (var objective in today.Objectives)
        {
            var lastSeen = lastSeenData == today ? null : lastSeenData?.Objectives.Find(
                lastSeen => lastSeen.Id == objective.Id);
            DailyChallengeCard card = new(
                lastSeen ?? CreatePreviousStateForAnimation(objective), () => dismissible.Dismiss(OpenChests));
            popup._cards.Add((card, objective));
            cards.Add(card.Object);
        }

        var text = today.IsCompleted
            ? "All of today's tasks are done.\n" + TimeLeftText : "Finish a task and open its chest.";
        var answers = GetOpenTitle(today) is { } openTitle
            ? PopupFrame.AnswerButtons([openTitle], _ => dismissible.Dismiss(OpenChests))
            : PopupFrame.AnswerButtons(["Continue"], _ => dismissible.Dismiss("continue"));
        return PopupFrame.Build(
            "Daily challenge", PopupFrame.Medal("target"), PopupFrame.TitleAndText("Daily challenge", text), cards,
            answers).With(dismissible).With(popup);
    }

    protected override void StartStep() => StartRoutine(AnimateProgressBarsToCurrentData());

    /// <summary>Returns the state from which the bar moves if nothing has changed since: a full chest gets its last
    /// step again.</summary>
    private static DailyChallengeObjective CreatePreviousStateForAnimation(DailyChallengeObjective objective) =>
        objective is { IsCompleted: true, IsClaimed: false }
            ? objective.WithProgress(objective.TargetValue - 1) : objective;

    private IEnumerator<Wait> AnimateProgressBarsToCurrentData()
    {
        yield return Wait.Seconds(0.5f);
        foreach (var (card, now) in _cards)
            card.AnimateToObjective(now);
    }
}
