using Orvo.UI;
using Tirro.Model;
using Tirro.UI;

namespace Tirro.Learning;

using Orvo.Core;

/// <summary>The popups of the daily challenge, one at a time. Toasts wait until they have gone, and nobody is
/// interrupted: what an activity has brought is shown once its page is left.</summary>
internal sealed class ChallengePopups(DailyChallengeManager challenge)
{
    private bool _isPending;

    /// <summary>Something has been done that the learner has not seen on the chests.</summary>
    private bool _isUnseen;

    /// <summary>And they will see it on the next page.</summary>
    private bool _isUpdateDue;

    /// <summary>What is shown. A link opens a page without a trace in the history.</summary>
    public string Page { get; private set; } = "";

    /// <summary>The chests as the learner saw them last, so that the change can be shown.</summary>
    public DailyChallengeData? PreviousData { get; set; }

    public void PageOpened(string url)
    {
        Page = url;
        if (_isUpdateDue && NoticeQueue.TryBeginNotice())
            challenge.ShowDailyChallengeUpdatePopup();
    }

    /// <summary>Whoever has tuned wants to play now, and sees it another time; so does whoever opens chests, which earn
    /// something, too.</summary>
    /// <param name="place">Where the learner was as it was counted.</param>
    public void ShowWhenIdle(
        DailyChallengeData before, DailyChallengeData after, DailyChallengeObjective counted, string place)
    {
        // Several reports may come before anybody looks.
        if (!_isUnseen)
            PreviousData = before;
        _isUnseen = true;
        _isUpdateDue |=
            IsWorthShowing(after, counted) && !_isPending && ActivityAddress.Of(place).Kind != ActivityKind.Tuning;
        PageOpened(Page);
    }

    public Task ShowUpdate(bool popUrlOnDismiss)
    {
        var isNews = _isUpdateDue;
        return Show(
            async today =>
            {
                var answer = await Ask(DailyChallengePopup.Build(today.Value, PreviousData));
                if (answer == DailyChallengePopup.Open)
                    await ClaimCompletedChallenges(today);
                else if (answer == NoticeQueue.PageLeft)
                    _isUnseen = _isUpdateDue = isNews;
            },
            popUrlOnDismiss);
    }

    public Task ShowChests() => Show(ClaimCompletedChallenges, popUrlOnDismiss: false);

    /// <summary>What was done so far is seen, or was done for other chests.</summary>
    public void ClearPending() => _isUnseen = _isUpdateDue = false;

    /// <summary>Nobody has opened them in time, but what is inside was earned.</summary>
    public void ClaimExpired(IEnumerable<DailyChallengeObjective> chests)
    {
        DailyChallengeObjective[] full = [.. chests.Where(IsClaimable)];
        if (full.Length == 0)
            return;
        foreach (var chest in full)
            Reward(chest);
        var found = full.Length == 1 ? "Your last chest was" : "Your last chests were";
        NoticeQueue.Message(
            $"{found} still full: +{full.Sum(static chest => chest.rewardAmount)} XP", "chest");
    }

    /// <summary>Points and minutes come with whatever the learner does. They are seen along with the next step, or once
    /// they have filled their chest.</summary>
    private static bool IsWorthShowing(DailyChallengeData after, DailyChallengeObjective counted) =>
        counted.Type is not
            (ChallengeType.EarnXP or ChallengeType.SpendTimeLearning or ChallengeType.SpendTimeStrumming)
        || after.Objectives.Find(now => now.Id == counted.Id)?.IsCompleted == true;

    /// <summary>Whoever turns away from one gets what is in the others all the same.</summary>
    private async Task ClaimCompletedChallenges(IObservable<DailyChallengeData> today)
    {
        var isWatching = true;
        var chests = today.Value.Objectives;
        var left = chests.Count(static objective => !objective.IsClaimed);
        foreach (var objective in chests.Where(IsClaimable))
        {
            MarkObjectiveAsClaimed(objective);
            isWatching = isWatching
                && await Ask(ChestPopup.Build(objective, --left), isAnswer: true) == ChestPopup.Continue;
        }
    }

    /// <summary>At midnight all have got what is inside, also who was still watching another.</summary>
    private void MarkObjectiveAsClaimed(DailyChallengeObjective objective)
    {
        if (challenge.ClaimObjectiveReward(objective.Id))
            Reward(objective);
    }

    private static bool IsClaimable(DailyChallengeObjective chest) => chest is { IsCompleted: true, IsClaimed: false };

    /// <summary>The overall level has no experience of its own.</summary>
    private void Reward(DailyChallengeObjective chest) => challenge.OnRewarded.Raise(
        $"{chest.Tier}Completion"
        + (chest.PrimaryCategory == ChallengeCategory.UkuleleLevel ? "" : $"{chest.PrimaryCategory}"));

    private static Promise<string> Ask(SceneObject popup, bool isAnswer = false) =>
        PopupManager.ShowAndAwait(
            popup, PopupManager.EndWithPage(popup.Require<Dismissible>().Dismissed, NoticeQueue.PageLeft), isAnswer);

    private async Task Show(Func<IObservable<DailyChallengeData>, Task> show, bool popUrlOnDismiss)
    {
        if (challenge.GetChallengeObservable() is not { } today || _isPending)
            return;
        _isPending = true;
        challenge.OnPopupShown.Raise(true);
        try
        {
            await PopupManager.WaitForPendingPopups;
            if (challenge.Exists)
            {
                ClearPending();
                await show(today);
            }
        }
        finally
        {
            _isPending = false;
            challenge.OnPopupShown.Raise(false);
        }

        if (popUrlOnDismiss)
            await RouterSingleton.PopUrl();
    }
}
