/*
 * Keeps the learner's daily challenge in the core model current and tells the rest of the program
 * what changes in it. Begin waits for the program to be ready, takes the cursor to the stored
 * challenge into _challenge, and has a new one made if it is due; until then progress, claims and
 * renewal do nothing to it. Activities report through ProgressChallenge, which swaps the data and
 * then raises events and shows the change. Chests are emptied through ClaimObjectiveReward, a
 * separate step after an objective is completed.
 */
using System.Globalization;
using Modules.Content.Search;
using Modules.Init;
using Orvo.Remoting.Storage;
using Tirro.Model;
using Tirro.Shell;

namespace Tirro.Learning;

using Orvo.Core;

/// Gives each day its challenge, and counts what the learner does towards it.
public sealed partial class DailyChallengeManager : SingletonBehaviour<DailyChallengeManager>
{
    private IMutableObservable<DailyChallengeData>? _challenge;

    public required IAssetProvider PageAssets { get; init; }

    /// The kind of the activity and the chest.
    public SceneEvent<string, string> OnObjectiveCompleted { get; } = new();

    /// The minutes since the day began, and how many days in a row it has been.
    public SceneEvent<string, string> OnChallengeCompleted { get; } = new();

    /// <summary>
    /// The kind of the activity and the chest, as in OnObjectiveCompleted, but raised only for a
    /// claim that passed the checks in ClaimObjectiveReward.
    /// </summary>
    public SceneEvent<string, string> OnRewardClaimed { get; } = new();

    /// <summary>
    /// The name of the chosen ShortcutType, raised by the shortcut rows themselves when one is
    /// tapped.
    /// </summary>
    public SceneEvent<string> OnShortcutUsed { get; } = new();

    public SceneEvent OnDisableDailyChallenge { get; } = new();

    public SceneEvent OnEnableDailyChallenge { get; } = new();

    /// While it is off, nothing counts.
    public bool IsDailyChallengeActive { get; private set; } = true;

    /// As it was before the latest report, so that the change can be shown.
    public DailyChallengeData? PreviousData { get; private set; }

    /// <summary>
    /// Both the date given to a new challenge and the minutes told on completion come from this one
    /// local clock, so they can be subtracted from each other.
    /// </summary>
    private static DateTime Now => Stage.Running.Clock.LocalNow.DateTime;

    /// None before the learner's own is known.
    public IMutableObservable<DailyChallengeData>? GetChallengeObservable() => _challenge;

    public void SetDailyChallengeActive(bool enabled)
    {
        // Set before the event is raised, so that whoever listens already reads the new state.
        IsDailyChallengeActive = enabled;
        (enabled ? OnEnableDailyChallenge : OnDisableDailyChallenge).Raise();
    }

    public void CheckAndGenerateNewChallenge()
    {
        // Before Begin has fetched the cursor the comparison is with null, and nothing is
        // generated.
        if (_challenge?.Value.ShouldGenerateNew == true)
            ForceGenerateNewChallenge();
    }

    public void ForceGenerateNewChallenge()
    {
        // The generator gets the whole core model, and the new day is dated with midnight, which
        // the minutes in TellOfProgress are later counted from.
        var objectives = DailyChallengeGenerator.GenerateNewChallenge(CoreModelLocator.CoreModel.Value);
        _challenge?.Swap(today => today.WithNewChallenge(Now.Date, objectives));
    }

    /// Counts for the first objective of this kind that is still open.
    public void ProgressChallenge(ChallengeType type, int amount, bool popUrlOnDismiss = false)
    {
        if (!IsDailyChallengeActive || _challenge is null)
            return;
        // Filled in by the swap below, so that what follows compares the very data that was
        // changed with its result, not a value read at some other time.
        DailyChallengeData before = _challenge.Value, after = before;
        DailyChallengeObjective? counted = null;
        // The learner may be elsewhere by the time that it counts.
        var place = _page;
        _challenge.Swap(
            today =>
            {
                before = today;
                // Only one objective gets the amount, even if two of the same kind are open. With
                // "One song" and "Three songs" both open, a song counts for whichever stands first
                // in the list.
                counted = today.Objectives.Find(objective => objective.Type == type && !objective.IsCompleted);
                return after = counted is null ? today
                    : today.WithObjectiveProgress(counted.Id, counted.CurrentProgress + amount);
            },
            () =>
            {
                // Nothing of this kind was open, so there is no event, no popup, and no return to
                // the page before either, even if popUrlOnDismiss is set.
                if (counted is null)
                    return;
                TellOfProgress(before, after, counted);
                ShowInTime(before, place, IsNews(after, counted));
                if (popUrlOnDismiss)
                    ShowDailyChallengeUpdatePopup(popUrlOnDismiss);
            });
    }

    public void ClaimObjectiveReward(string objectiveId)
    {
        // The pattern also fails on null, so a challenge not yet loaded, an unknown id, an
        // unfinished objective and a second claim all end in the warning.
        if (_challenge?.Value.Objectives.Find(objective => objective.Id == objectiveId)
            is not { IsCompleted: true, IsClaimed: false } objective)
        {
            Log.Warning($"The reward of {objectiveId} can't be claimed now.");
            return;
        }

        _challenge.Swap(today => today.WithIsClaimed(objectiveId, true));
        OnRewardClaimed.Raise($"{objective.Type}", $"{objective.Tier}");
    }

    /// Whether a song is one of those that the page of songs features.
    public async Task<bool> CheckIfSongIsFromFeaturedPlaylist(string songId)
    {
        if (!IsDailyChallengeActive)
            return false;
        var page = await PageAssets.Json("play.json");
        var index = await ServiceManager.DependOn<MusicContentIndex>(typeof(DailyChallengeManager));
        // The list is recognised by its type and its id in play.json, and the ids of its
        // categories serve as keywords in the index. If the page gives that list another id, no
        // song counts as featured.
        return page["content"].Items
            .Where(static item => item["type"].AsText == "horizontal_list" && item["id"].AsText == "play_page_item_4")
            .SelectMany(static list => list["content"].Items)
            .Any(category => index.SongsByKeyword(category["id"].AsText).Contains(songId));
    }

    /// The song that was played last.
    public void CountFeaturedSong() => CountFeaturedSong(
        CoreModelLocator.CoreModel.Value.TirrookeData.currentSongId ?? "").LogErrors();

    private async Task CountFeaturedSong(string song)
    {
        if (await CheckIfSongIsFromFeaturedPlaylist(song))
            ProgressChallenge(ChallengeType.PlaySongFromFeaturedCollection, 1);
    }

    protected override void OnAwake() => Begin().LogErrors();

    protected override void OnEnterForeground()
    {
        base.OnEnterForeground();
        CheckAndGenerateNewChallenge();
    }

    private async Task Begin()
    {
        if (TirroLogic.Instance is { } logic)
            await logic.AppReadyPromise;
        if (!Exists)
            return;
        // Taken only after the wait, and PreviousData is read before a new challenge can replace
        // the stored one.
        _challenge = CoreModelLocator.CoreModel.DailyChallengeDataCursor();
        PreviousData = _challenge.Value;
        CheckAndGenerateNewChallenge();
    }

    private void TellOfProgress(
        DailyChallengeData before, DailyChallengeData after, DailyChallengeObjective objective)
    {
        // Looked up again by id, because the objective handed over dates from before the change
        // and is still open there.
        if (after.Objectives.Find(now => now.Id == objective.Id)?.IsCompleted == true)
            OnObjectiveCompleted.Raise($"{objective.Type}", $"{objective.Tier}");
        // Only the step from incomplete to complete counts. A day finished at 09:30 gives "570.0",
        // with a point whatever the learner's language.
        if (after.IsCompleted && !before.IsCompleted)
            OnChallengeCompleted.Raise(
                (Now - after.ChallengeDate).TotalMinutes.ToString("F1", CultureInfo.InvariantCulture),
                after.StreakCount.ToString(CultureInfo.InvariantCulture));
    }
}
