using Tirro.Model;
using Tirro.UI;

namespace Tirro.Challenge;

/// <summary>The card on Home that leads to the daily challenge. It has a dot for each objective, which bounces once the
/// objective is completed.</summary>
internal sealed class DailyChallengeButton : LifecycleBehaviour
{
    private const float BounceDelay = 0.5f;

    private readonly SceneObject _card = Cards.Link(
        "Daily challenge", static () => RouterSingleton.PushUrl(DailyChallengePageView.PageUrl), 96);
    private readonly SceneObject _chest = new("Chest") { Anchored.Left(16, 64, 64) };

    /// <summary>A dot for each objective. They stand in the corner, since a narrow card has no space for them beside
    /// the title.</summary>
    private readonly SceneObject _dots = new("Tasks") { Anchored.TopRight(16, 14, 45, 10) };

    private readonly TextLabel _text = Parts.Label("", "Caption 1");

    /// <summary>How many filled dots the learner has seen. Null before the first time.</summary>
    private int? _lastFilledCount;

    private DailyChallengeButton() { }

    public static SceneObject Build()
    {
        DailyChallengeButton button = new();
        return button._card.With(button).With(
            button._chest, Cards.TitleAndText(96, 44, Parts.Label("Daily challenge", "Title 1"), button._text),
            button._dots);
    }

    protected override void EnableStep()
    {
        base.EnableStep();
        SubscribeUntilDisable(CoreModelLocator.CoreModel.DailyChallengeDataCursor(), SetDailyChallengeButton);
    }

    /// <summary>Shows the challenge. An exception is logged and goes no further, so that the rest of the page still
    /// appears.</summary>
    private void SetDailyChallengeButton(DailyChallengeData today)
    {
        try
        {
            Show(today);
        }
        catch (Exception error)
        {
            Log.Error($"[DailyChallengeButton] Error in SetDailyChallengeButton: {error}");
        }
    }

    private void Show(DailyChallengeData today)
    {
        var fullChest = today.Objectives.Find(static objective => objective is { IsCompleted: true, IsClaimed: false });
        var openedCount = today.Objectives.Count(static objective => objective.IsClaimed);
        var chest = DailyChallengeTemplateConfig.GetChestSpriteForTier(
            fullChest?.Tier ?? ChallengeTier.Gold, today.IsCompleted && fullChest is null, Anchored.Middle(62, 62));
        if (fullChest is not null)
            chest.Add(new ShakeAnimation());
        _chest.DestroyChildren();
        _chest.Add(chest);
        _card.Get<RoundedImage>()?.Border = today.IsCompleted ? 2 : 0;
        _card.Get<RoundedImage>()?.BorderColour = Theme.Colour("icon-success");
        _text.Text = fullChest is not null ? "A chest is full. Open it!"
            : today.IsCompleted ? "All chests are open"
            : (today.Objectives.Count - openedCount) switch
            {
                1 => "One chest waits for you",
                2 => "Two chests wait for you",
                _ => "Three chests wait for you",
            };
        StopAllRoutines();
        StartRoutine(PlayCompletionAnimations(today.CompletedObjectivesCount, today.Objectives.Count));
    }

    /// <summary>Shows the dots, and bounces those that are newly filled once no popup covers them.</summary>
    private IEnumerator<Wait> PlayCompletionAnimations(int done, int count)
    {
        if (_lastFilledCount is { } lastCount && lastCount < done)
        {
            yield return Wait.Until(static () => PopupManager.Instance is not { IsPopupOpen: true });
            yield return Wait.Seconds(BounceDelay);
        }

        _dots.DestroyChildren();
        var dots = Progress.Dots(RectNode.Fill(), done, count);
        _dots.Add(dots);
        foreach (var dot in dots.Children.Take(done).Skip(_lastFilledCount ?? done))
            dot.Rect.PunchScale(new(1), 0.6f, 2);
        _lastFilledCount = done;
    }
}
