/*
 * Shows a daily challenge as a card with a chest, a title, a bar and a count. The constructor can
 * begin with the progress from an earlier look, and AnimateToObjective then moves the card on to
 * the newer progress. Both write the count through Show, while the bar is set or tweened
 * separately.
 */
using Orvo.UI;
using Orvo.UI.Visual;
using Tirro.Model;
using Tirro.UI;

namespace Tirro.Learning;

/// One chest of the day: what it asks for, and how far the learner is.
internal sealed class DailyChallengeCard
{
    private const float Height = 84;

    private readonly ProgressBar _bar;
    private readonly TextLabel _count = Parts.Label("", "Caption 1", "text-secondary", HorizontalAlignment.Right);

    /// As it was, if it has changed since somebody looked.
    public DailyChallengeCard(DailyChallengeObjective objective, DailyChallengeObjective? before)
    {
        // Both come from the new objective, even if an earlier one is given, so the chest and the
        // colours show the new state at once and only the progress lags behind.
        var (isOpen, isFull) = (objective.IsClaimed, objective.IsCompleted);
        // The bar counts to 100 and the objective to 1, so a progress of 0.4 becomes 40.
        var bar = Progress.Bar(
            Place.Inside(90, 56, 72, 20), 100 * (before ?? objective).ProgressPercentage,
            isFull ? "icon-success" : "progress/routine-1");
        _bar = bar.Require<ProgressBar>();
        // Being open takes precedence over being full in the background. The border marks a chest
        // that is full but not yet open.
        Object = new("Chest of the day")
        {
            new LayoutElement { Preferred = new(-1, Height), Min = new(-1, Height) },
            new RoundedImage
            {
                Radius = 20, Border = isFull && !isOpen ? 2 : 0, BorderColour = Looks.Colour("accent1"),
                Colour = Looks.Colour(isOpen ? "surface-success" : isFull ? "yellow/50" : "surface-sunken"),
            },
            Chest.Build(Place.Left(16, 54, 48), objective.Tier, isOpen),
            Parts.Text($"{objective.Tier}", "Overline", Place.Inside(90, 11, 12, 56)),
            Parts.Line(objective.Title, "Title 3", Place.Inside(90, 27, 12, 32)),
            bar,
            new SceneObject("Count") { Place.TopRight(14, 51, 54, 18), _count },
        };
        Show(before ?? objective);
    }

    public SceneObject Object { get; }

    public void AnimateToObjective(DailyChallengeObjective objective)
    {
        Show(objective);
        // The tween starts from the value that the bar shows now, while the count has already
        // jumped to its new text.
        _count.TweenFloat(() => _bar.Progress, value => _bar.Progress = value, 100 * objective.ProgressPercentage, 0.6f)
            .Ease(Ease.OutCubic);
    }

    /// Time is shown in minutes.
    private void Show(DailyChallengeObjective objective)
    {
        // Both types of time are divided by 60, so 300 of 600 reads "5/10"; other types show their
        // numbers unchanged.
        var unit = objective.Type is ChallengeType.SpendTimeLearning or ChallengeType.SpendTimeStrumming ? 60 : 1;
        _count.Text = $"{objective.CurrentProgress / unit}/{objective.TargetValue / unit}";
    }
}
