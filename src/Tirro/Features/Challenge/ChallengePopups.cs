using Orvo.UI;
using Tirro.Model;
using Tirro.UI;

namespace Tirro.Learning;

using Orvo.Core;

/// <summary>Shows the popups of the daily challenge, one at a time, and never during an activity.</summary>
internal sealed class ChallengePopups(DailyChallengeManager challenge)
{
    private bool _isPending;

    /// <summary>Whether there is progress that the learner hasn't seen on the chests.</summary>
    private bool _isUnseen;

    /// <summary>Whether the progress is to be shown on the next page.</summary>
    private bool _isUpdateDue;

    /// <summary>The address of the present page. The router reports it, for a link leaves no trace in the
    /// history.</summary>
    public string Page { get; private set; } = "";

    /// <summary>The state that the learner saw last, from which the change is animated.</summary>
    public DailyChallengeData? PreviousData { get; set; }

    public void PageOpened(string url)
    {
        Page = url;
        if (_isUpdateDue && NoticeQueue.TryBeginNotice())
            challenge.ShowDailyChallengeUpdatePopup();
    }

    /// <summary>Shows new progress on the next page that may show a notice. Progress from tuning waits for a later
    /// occasion, for the learner wants to play then.</summary>
    /// <param name="place">The address of the page on which the progress was made.</param>
    public void ShowWhenIdle(
        DailyChallengeData before, DailyChallengeData after, DailyChallengeObjective counted, string place)
    {
        // There may be several steps before the popup.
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

    /// <summary>Forgets unseen progress, because it was shown, or belongs to earlier chests.</summary>
    public void ClearPending() => _isUnseen = _isUpdateDue = false;

    /// <summary>Rewards the learner for full chests of an earlier day that weren't opened.</summary>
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

    /// <summary>Whether progress is worth a popup. Experience and minutes are only shown once they have filled their
    /// chest.</summary>
    private static bool IsWorthShowing(DailyChallengeData after, DailyChallengeObjective counted) =>
        counted.Type is not
            (ChallengeType.EarnXP or ChallengeType.SpendTimeLearning or ChallengeType.SpendTimeStrumming)
        || after.Objectives.Find(now => now.Id == counted.Id)?.IsCompleted == true;

    /// <summary>Opens all full chests, one after the other. If the learner leaves, the others are rewarded without a
    /// popup.</summary>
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

    /// <summary>Rewards a chest, unless that has happened at midnight.</summary>
    private void MarkObjectiveAsClaimed(DailyChallengeObjective objective)
    {
        if (challenge.ClaimObjectiveReward(objective.Id))
            Reward(objective);
    }

    private static bool IsClaimable(DailyChallengeObjective chest) => chest is { IsCompleted: true, IsClaimed: false };

    /// <summary>Raises the reward's event. The overall level has no experience of its own.</summary>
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
