using System.Diagnostics.CodeAnalysis;
using Orvo.UI.Visual;
using Tirro.Model;
using Tirro.UI;

namespace Tirro.Challenge;

/// <summary>A card with one chest: its objective and progress. A click opens a full chest.</summary>
internal sealed class DailyChallengeCard
{
    private const float Height = 84;
    private const float Radius = 20;

    /// <summary>The minimum font size of texts that don't fit. In low windows the popup is smaller, but not its
    /// texts.</summary>
    private const float MinTextSize = 12;

    /// <summary>The progress in the animation at which a chest becomes full.</summary>
    private const float NearlyFullPercent = 90;

    private readonly RoundedImage _background = new() { Radius = Radius, BorderColour = Theme.Colour("accent1") };
    private readonly Button _openButton;
    private readonly SceneObject _content = new("Content") { RectNode.Fill() };
    private ProgressBar _bar;
    private SceneObject _chest;
    private TextLabel _countLabel = new();

    public DailyChallengeCard(DailyChallengeObjective objective, Action onOpen)
    {
        _openButton = new() { Clicked = { onOpen } };
        Object = new("Chest of the day")
        {
            new LayoutElement { Preferred = new(-1, Height), Min = new(-1, Height) }, _background, _openButton,
            new FocusRing { Radius = Radius }, new HoverShade { Radius = Radius }, _content,
        };
        UpdateCard(objective);
    }

    public SceneObject Object { get; }

    /// <summary>Shows an objective at once.</summary>
    [MemberNotNull(nameof(_bar), nameof(_chest))]
    public void UpdateCard(DailyChallengeObjective objective)
    {
        var isFull = objective is { IsCompleted: true, IsClaimed: false };
        _openButton.Enabled = isFull;
        _background.Border = isFull ? 2 : 0;
        _background.Colour = Theme.Colour(
            objective.IsClaimed ? "surface-success" : isFull ? "yellow/50" : "surface-sunken");
        var bar = Progress.Bar(
            Anchored.Inside(90, 57, 80, 19), 100 * objective.ProgressPercentage,
            objective.IsCompleted ? "icon-success" : "progress/routine-1");
        _bar = bar.GetOrAdd<ProgressBar>();
        _chest = DailyChallengeTemplateConfig.GetChestSpriteForTier(
            objective.Tier, objective.IsClaimed, Anchored.Left(15, 60, 60));
        _countLabel = Parts.Label("", "Number 3", "text-secondary", HorizontalAlignment.Right);
        _countLabel.MinSize = MinTextSize;
        var title = Parts.Line(objective.Title, "Title 3", Anchored.Inside(90, 25, 12, 34), colour: "text-primary");
        title.Get<TextLabel>()?.MinSize = MinTextSize;
        _content.ReplaceChildren(
            _chest, Parts.Text($"{objective.Tier}", "Overline", Anchored.Inside(90, 8, 12, 57),
                objective.IsClaimed ? "text-success-darker" : isFull ? "yellow/700" : "text-secondary",
                vertical: VerticalAlignment.Middle),
            title, bar,
            objective.IsClaimed ? BuildCheckMark(Anchored.TopRight(17, 50, 22, 22))
                : new("Count") { Anchored.TopRight(14, 53, 58, 18), _countLabel });
        ShowCount(objective);
        if (!isFull)
            return;
        _chest.Rect.Rotation = 7;
        StartChestWiggle();
    }

    /// <summary>Moves the bar to the progress of the objective. Shortly before the end the chest becomes full.</summary>
    public void AnimateToObjective(DailyChallengeObjective objective)
    {
        if (_bar.Progress >= 100 && objective.IsCompleted)
        {
            UpdateCard(objective);
            return;
        }

        ShowCount(objective);
        var bar = _bar;
        var isFilling = objective.IsCompleted;
        bar.TweenFloat(() => bar.Progress, value => bar.Progress = value, 100 * objective.ProgressPercentage, 1)
            .Ease(Ease.OutQuart).Stepped(() =>
            {
                if (!isFilling || bar.Progress < NearlyFullPercent)
                    return;
                isFilling = false;
                UpdateCard(objective);
                if (!objective.IsClaimed)
                    BubblesTweenEffect.ShowAt(_chest, "icon-success");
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
