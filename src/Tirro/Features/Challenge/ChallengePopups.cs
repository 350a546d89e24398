using Tirro.Model;
using Tirro.Shell;

namespace Tirro.Challenge;

using Orvo.Core;

/// <summary>Shows the popups of the daily challenge, one at a time. Progress made in an activity is shown once its page
/// is left, so that no activity is interrupted. Toasts wait until the popup is closed.</summary>
internal sealed class ChallengePopups(DailyChallengeManager challenge)
{
    private bool _isPopupOpen;

    /// <summary>Whether there is progress that the learner hasn't seen on the chests yet.</summary>
    private bool _hasUnseenProgress;

    /// <summary>Whether new progress is to be shown in a popup as soon as that interrupts no activity.</summary>
    private bool _isUpdateDue;

    /// <summary>How often <see cref="ClearPending"/> was called. If the number changes while a popup is open, its
    /// progress isn't shown again.</summary>
    private int _clearCount;

    /// <summary>The URL of the page that is shown. The router's history doesn't have it if a link has opened the
    /// page.</summary>
    public string CurrentPageUrl { get; private set; } = "";

    /// <summary>The chests as the learner saw them last. The popup animates from there.</summary>
    public DailyChallengeData? PreviousData { get; set; }

    /// <summary>Whether chests of an earlier day are being paid out. Their XP don't count for today's.</summary>
    public bool IsClaimingExpired { get; private set; }

    public void OnPageOpened(string url)
    {
        CurrentPageUrl = url;
        if (_isUpdateDue && NoticeQueue.TryReservePopup())
            challenge.ShowDailyChallengeUpdatePopup();
    }

    /// <summary>Remembers new progress, and shows it as soon as no activity would be interrupted. After tuning, and
    /// while chests are being opened, that is after the next activity.</summary>
    /// <param name="activityUrl">The URL of the page on which the learner made the progress.</param>
    public void ShowWhenIdle(
        DailyChallengeData before, DailyChallengeData after, DailyChallengeObjective progressed, string activityUrl)
    {
        // Progress can be reported several times before the learner sees it.
        if (!_hasUnseenProgress)
            PreviousData = before;
        _hasUnseenProgress = true;
        _isUpdateDue |=
            IsWorthShowing(after, progressed) && !_isPopupOpen
                && ActivityUrl.Parse(activityUrl).Kind != ActivityKind.Tuning;
        // The learner may be on a page that can show it at once.
        OnPageOpened(CurrentPageUrl);
    }

    /// <summary>Shows today's chests with their new progress. The learner can open full ones from there.</summary>
    /// <param name="popUrlOnDismiss">Whether to leave the current page after that.</param>
    public Task ShowUpdate(bool popUrlOnDismiss)
    {
        var wasUpdateDue = _isUpdateDue;
        return Show(
            async today =>
            {
                var clearCount = _clearCount;
                var answer = await Ask(DailyChallengePopup.Build(today.Value, PreviousData));
                if (answer == DailyChallengePopup.OpenChests)
                    await ClaimCompletedChallenges(today);
                else if (answer == NoticeQueue.PageLeft && clearCount == _clearCount)
                    _hasUnseenProgress = _isUpdateDue = wasUpdateDue;
            },
            popUrlOnDismiss);
    }

    /// <summary>Opens the full chests at once.</summary>
    public Task ShowChests() => Show(ClaimCompletedChallenges, popUrlOnDismiss: false);

    /// <summary>Drops progress that is still to be shown: the learner has seen it or has logged out, or it belongs to
    /// yesterday's chests.</summary>
    public void ClearPending()
    {
        _hasUnseenProgress = _isUpdateDue = false;
        _clearCount++;
    }

    /// <summary>Pays out the full chests that weren't opened before the day ended.</summary>
    public void ClaimExpired(IEnumerable<DailyChallengeObjective> chests)
    {
        DailyChallengeObjective[] full = [.. chests.Where(IsClaimable)];
        if (full.Length == 0)
            return;
        IsClaimingExpired = true;
        try
        {
            foreach (var chest in full)
                RaiseReward(chest);
        }
        finally
        {
            IsClaimingExpired = false;
        }

        var subject = full.Length == 1 ? "Your last chest was" : "Your last chests were";
        NoticeQueue.ShowMessage(
            $"{subject} still full: +{full.Sum(static chest => chest.rewardAmount)} XP", "chest");
    }

    /// <summary>Whether progress deserves a popup. Until its chest is full, there is nothing to open, and the learner
    /// goes on without one.</summary>
    private static bool IsWorthShowing(DailyChallengeData after, DailyChallengeObjective progressed) =>
        after.Objectives.Find(now => now.Id == progressed.Id)?.IsCompleted == true;

    /// <summary>Opens all full chests one after the other. If the learner closes a popup early, the others are paid out
    /// without one.</summary>
    private async Task ClaimCompletedChallenges(IObservable<DailyChallengeData> today)
    {
        var isWatching = true;
        var chests = today.Value.Objectives;
        var remaining = chests.Count(static objective => !objective.IsClaimed);
        foreach (var objective in chests.Where(IsClaimable))
        {
            MarkObjectiveAsClaimed(objective);
            isWatching = isWatching
                && await Ask(ChestPopup.Build(objective, --remaining), isFollowUp: true) == ChestPopup.ContinueAnswer;
        }
    }

    /// <summary>Pays out a chest, unless that was done at midnight, while the learner was looking at another
    /// one.</summary>
    private void MarkObjectiveAsClaimed(DailyChallengeObjective objective)
    {
        if (challenge.ClaimObjectiveReward(objective.Id))
            RaiseReward(objective);
    }

    private static bool IsClaimable(DailyChallengeObjective chest) => chest is { IsCompleted: true, IsClaimed: false };

    /// <summary>Raises the reward under its name, such as "GoldCompletionChords". A reward for the overall level has no
    /// category in its name.</summary>
    private void RaiseReward(DailyChallengeObjective chest) => challenge.OnRewarded.Raise(
        $"{chest.Tier}Completion"
        + (chest.PrimaryCategory == ChallengeCategory.UkuleleLevel ? "" : $"{chest.PrimaryCategory}"),
        chest.GetRewardUrl());

    private static Promise<string> Ask(SceneObject popup, bool isFollowUp = false) =>
        PopupManager.ShowAndAwait(
            popup, PopupManager.ResolveOnPageLeft(popup.GetOrAdd<Dismissible>().Dismissed, NoticeQueue.PageLeft),
            isFollowUp);

    /// <summary>Calls a function that shows popups, unless a popup of the challenge is open already.</summary>
    private async Task Show(Func<IObservable<DailyChallengeData>, Task> show, bool popUrlOnDismiss)
    {
        if (challenge.GetChallengeObservable() is not { } today || _isPopupOpen)
            return;
        _isPopupOpen = true;
        challenge.OnPopupShown.Raise(true);
        try
        {
            // Wait for the popup service first. Before it has started, it reports no pending popups, even if there are
            // some.
            await PopupManager.Service;
            await PopupManager.WaitForPendingPopups;
            if (challenge.Exists)
            {
                ClearPending();
                await show(today);
            }
        }
        finally
        {
            _isPopupOpen = false;
            challenge.OnPopupShown.Raise(false);
        }

        if (popUrlOnDismiss)
            await RouterSingleton.PopUrl();
    }
}
