using Orvo.UI.Visual;
using Tirro.Model;
using Tirro.UI;

namespace Tirro.Challenge;

/// <summary>A card with one chest: its objective and progress. A click opens a full chest.</summary>
internal sealed class DailyChallengeCard
{
    private const float Height = 84;
    private const float Radius = 20;

    /// <summary>The progress in the animation at which a chest starts to shake, if it becomes full.</summary>
    private const float NearlyFullPercent = 90;

    private readonly ProgressBar _bar;
    private readonly SceneObject _chest;
    private readonly TextLabel _countLabel = Parts.Label("", "Number 3", "text-secondary", HorizontalAlignment.Right);

    /// <summary>Creates the card. If a previous state is given, it shows that first, and
    /// <see cref="AnimateToObjective"/> leads to the current one.</summary>
    public DailyChallengeCard(DailyChallengeObjective objective, DailyChallengeObjective? previous, Action onOpen)
    {
        var shown = previous ?? objective;
        var isFull = objective is { IsCompleted: true, IsClaimed: false };
        var bar = Progress.Bar(
            Anchored.Inside(90, 57, 80, 19), 100 * shown.ProgressPercentage,
            objective.IsCompleted ? "icon-success" : "progress/routine-1");
        _bar = bar.GetOrAdd<ProgressBar>();
        _chest = ChestPicture.Build(Anchored.Left(15, 60, 60), objective.Tier, objective.IsClaimed);
        Object = new("Chest of the day")
        {
            new LayoutElement { Preferred = new(-1, Height), Min = new(-1, Height) },
            new RoundedImage
            {
                Radius = Radius, Border = isFull ? 2 : 0, BorderColour = Theme.Colour("accent1"),
                Colour = Theme.Colour(
                    objective.IsClaimed ? "surface-success" : isFull ? "yellow/50" : "surface-sunken"),
            },
            _chest, Parts.Text($"{objective.Tier}", "Overline", Anchored.Inside(90, 11, 12, 56),
                objective.IsClaimed ? "text-success-darker" : isFull ? "yellow/700" : "text-secondary"),
            Parts.Line(objective.Title, "Title 3", Anchored.Inside(90, 25, 12, 34), colour: "text-primary"), bar,
            objective.IsClaimed ? BuildCheckMark(Anchored.TopRight(17, 50, 22, 22))
                : new("Count") { Anchored.TopRight(14, 53, 58, 18), _countLabel },
        };
        ShowCount(shown);
        if (!isFull)
            return;
        Object.With(new FocusRing { Radius = Radius }).With(new HoverShade { Radius = Radius })
            .With(new Button { Clicked = { onOpen } });
        _chest.Rect.Rotation = 7;
        if (shown.IsCompleted)
            StartChestWiggle();
    }

    public SceneObject Object { get; }

    public void AnimateToObjective(DailyChallengeObjective objective)
    {
        ShowCount(objective);
        var isFilling = objective is { IsCompleted: true, IsClaimed: false } && _bar.Progress < 100;
        _bar.TweenFloat(() => _bar.Progress, value => _bar.Progress = value, 100 * objective.ProgressPercentage, 1)
            .Ease(Ease.OutQuart).Stepped(() =>
            {
                if (!isFilling || _bar.Progress < NearlyFullPercent)
                    return;
                isFilling = false;
                BubblesTweenEffect.ShowAt(_chest, "icon-success");
                StartChestWiggle();
            });
    }

    private void StartChestWiggle() => _chest.Add(new ShakeAnimation());

    public static SceneObject BuildCheckMark(RectNode rect) => new("Claimed")
    {
        rect,
        new RoundedImage { Radius = CornerRadius.Capsule, Colour = Theme.Colour("icon-success") },
        Parts.Icon("check", Anchored.Middle(14, 14), "white/default"),
    };

    /// <summary>Shows the progress as numbers; time in minutes.</summary>
    private void ShowCount(DailyChallengeObjective objective)
    {
        var unit = objective.Type is ChallengeType.SpendTimeLearning or ChallengeType.SpendTimeStrumming ? 60 : 1;
        _countLabel.Text = $"{objective.CurrentProgress / unit}/{objective.TargetValue / unit}";
    }
}
