using Orvo.UI;
using Tirro.Model;
using Tirro.UI;

namespace Tirro.Learning;

using Orvo.Core;

/// <summary>The popups of the daily challenge, one at a time. Toasts wait until they have gone, and nobody is
/// interrupted: what an activity has brought is shown once its page is left.</summary>
public sealed partial class DailyChallengeManager
{
    private const string Tuner = "tune/";

    /// <summary>What is shown. A link opens a page without a trace in the history.</summary>
    private string _page = "";

    private bool _isPopupPending;

    /// <summary>Something has been done that the learner has not seen on the chests.</summary>
    private bool _isUnseen;

    /// <summary>And they will see it on the next page.</summary>
    private bool _isUpdateDue;

    public void PageOpened(string url)
    {
        _page = url;
        if (_isUpdateDue && ActivityBreak.TakeTurn())
            ShowDailyChallengeUpdatePopup();
    }

    /// <summary>Whoever has tuned wants to play now, and sees it another time; so does whoever opens chests, which earn
    /// something, too.</summary>
    private void ShowInTime(DailyChallengeData before, string place, bool isNews)
    {
        // Several reports may come before anybody looks.
        if (!_isUnseen)
            PreviousData = before;
        _isUnseen = true;
        _isUpdateDue |= isNews && !_isPopupPending && !place.StartsWith(Tuner);
        PageOpened(_page);
    }

    /// <summary>Points and minutes come with whatever the learner does. They are seen along with the next step, or once
    /// they have filled their chest.</summary>
    private static bool IsNews(DailyChallengeData after, DailyChallengeObjective counted) =>
        counted.Type is not
            (ChallengeType.EarnXP or ChallengeType.SpendTimeLearning or ChallengeType.SpendTimeStrumming)
        || after.Objectives.Find(now => now.Id == counted.Id)?.IsCompleted == true;

    public void ShowDailyChallengeUpdatePopup(bool popUrlOnDismiss = false) => Show(
        async today =>
        {
            _isUnseen = _isUpdateDue = false;
            if (await Ask(DailyChallengePopup.Build(today.Value, PreviousData)) == DailyChallengePopup.Open)
                await OpenChests(today);
        },
        popUrlOnDismiss).LogErrors();

    /// <summary>Only opens the chests that are full.</summary>
    public void ShowDailyChallengeClaimOnly() => Show(OpenChests, popUrlOnDismiss: false).LogErrors();

    /// <summary>Whoever turns away from one gets what is in the others all the same.</summary>
    private async Task OpenChests(IObservable<DailyChallengeData> today)
    {
        var isWatching = true;
        var chests = today.Value.Objectives;
        var left = chests.Count(static objective => !objective.IsClaimed);
        foreach (var objective in chests.Where(IsFull))
        {
            // At midnight all have got what is inside, also who was still watching another.
            if (ClaimObjectiveReward(objective.Id))
                Reward(objective);
            isWatching = isWatching
                && await Ask(ChestPopup.Build(objective, --left), isAnswer: true) == ChestPopup.Continue;
        }
    }

    /// <summary>Nobody has opened them in time, but what is inside was earned.</summary>
    private static void RewardLate(DailyChallengeObjective[] chests)
    {
        if (chests.Length == 0)
            return;
        foreach (var chest in chests)
            Reward(chest);
        var found = chests.Length == 1 ? "Your last chest was" : "Your last chests were";
        ActivityBreak.Begun.Then(() => ToastManager.Show(
            $"{found} still full: +{chests.Sum(static chest => chest.rewardAmount)} XP", Looks.Icon("chest"),
            position: ToastPosition.Bottom, duration: 4));
    }

    private static bool IsFull(DailyChallengeObjective chest) => chest is { IsCompleted: true, IsClaimed: false };

    /// <summary>The overall level has no experience of its own.</summary>
    private static void Reward(DailyChallengeObjective chest) => StreakManager.Instance?.OnProgressionItemCompleted(
        $"{chest.Tier}Completion"
        + (chest.PrimaryCategory == ChallengeCategory.UkuleleLevel ? "" : $"{chest.PrimaryCategory}"));

    private static Promise<string> Ask(SceneObject popup, bool isAnswer = false) =>
        PopupManager.Ask(popup, popup.Require<Dismissible>().Dismissed, isAnswer);

    private async Task Show(Func<IObservable<DailyChallengeData>, Task> show, bool popUrlOnDismiss)
    {
        if (_challenge is not { } today || _isPopupPending)
            return;
        _isPopupPending = true;
        ProgressionManager.Instance?.SetToastHidden();
        try
        {
            await PopupManager.WaitForPendingPopups;
            if (Exists)
                await show(today);
        }
        finally
        {
            _isPopupPending = false;
            ProgressionManager.Instance?.SetToastVisible();
        }

        if (popUrlOnDismiss)
            await RouterSingleton.PopUrl();
    }
}
