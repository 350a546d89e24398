using System.Globalization;
using Orvo.Remoting.Storage;
using Tirro.Model;
using Tirro.Shell;

namespace Tirro.Challenge;

/// <summary>Gives each day its challenge, and counts what the learner does towards it.</summary>
public sealed class DailyChallengeManager : SingletonBehaviour<DailyChallengeManager>, IDailyChallengeManager
{
    private readonly ChallengePopups _popups;
    private Task? _initialization;
    private IMutableObservable<DailyChallengeData>? _challenge;

    public DailyChallengeManager() => _popups = new(this);

    public required IAssetProvider PageAssets { get; init; }

    public required IDailyChallengeGenerator ChallengeGenerator { get; init; }

    /// <summary>Loads the lessons, which the generator needs. The first challenge waits for them.</summary>
    public Func<Task> LoadContent { get; init; } = static () => Task.CompletedTask;

    /// <summary>Raised with the type of the objective and the tier of its chest.</summary>
    public SceneEvent<string, string> OnObjectiveCompleted { get; } = new();

    /// <summary>Raised with the minutes since midnight and the length of the streak in days.</summary>
    public SceneEvent<string, string> OnChallengeCompleted { get; } = new();

    /// <summary>Raised with the type of the objective and the tier of its chest when the chest is opened.</summary>
    public SceneEvent<string, string> OnRewardClaimed { get; } = new();

    /// <summary>Raised with the name of the reward, such as "GoldCompletionChords", and the URL under which it is
    /// recorded.</summary>
    public SceneEvent<string, string> OnRewarded { get; } = new();

    /// <summary>Raised with true as a popup with chests opens, and with false as it closes.</summary>
    public SceneEvent<bool> OnPopupShown { get; } = new();

    /// <summary>Raised with the type of the link by which the learner goes from the challenge to an activity.</summary>
    public SceneEvent<string> OnShortcutUsed { get; } = new();

    public SceneEvent OnDisableDailyChallenge { get; } = new();

    public SceneEvent OnEnableDailyChallenge { get; } = new();

    /// <summary>While this is false, no progress counts.</summary>
    public bool IsDailyChallengeActive { get; private set; } = true;

    private static DateTime Now => Stage.Running.Clock.LocalNow.DateTime;

    public void Initialize() => _initialization ??= LoadChallenge();

    public IMutableObservable<DailyChallengeData>? GetChallengeObservable() => _challenge;

    /// <summary>Switches the challenge on or off until the program ends.</summary>
    public void SetDailyChallengeActive(bool enabled)
    {
        IsDailyChallengeActive = enabled;
        (enabled ? OnEnableDailyChallenge : OnDisableDailyChallenge).Raise();
    }

    public void CheckAndGenerateNewChallenge()
    {
        if (_challenge is not { } today)
            return;
        if (ChallengeGenerator.ShouldGenerateNewChallenge(today.Value))
            ForceGenerateNewChallenge();
        else if (today.Value.Objectives.Exists(today.Value.IsLeftOver))
            ClaimLeftOver(today);
    }

    /// <summary>Creates a new challenge, even if today's isn't over. Full chests of the old one are paid out.</summary>
    public void ForceGenerateNewChallenge()
    {
        try
        {
            var newChallenge = ChallengeGenerator.GenerateNewChallenge(CoreModelLocator.CoreModel.Value);
            List<DailyChallengeObjective> oldObjectives = [];
            _challenge?.Swap(
                today =>
                {
                    oldObjectives = today.Objectives;
                    return today.WithNewChallenge(newChallenge.ChallengeDate, newChallenge.Objectives);
                },
                () => _popups.ClaimExpired(oldObjectives));
            _popups.ClearPending();
        }
        catch (Exception error)
        {
            Log.Error($"Failed to generate new daily challenge: {error}");
        }
    }

    /// <summary>Replaces the objectives that can't be reached any more. Called when the learner has changed to another
    /// path, on which they may not be far enough for them.</summary>
    public void ReplaceImpossibleObjectives() => _challenge?.Swap(today => today.ShouldGenerateNew ? today
        : today.WithObjectives(ChallengeGenerator.ReplaceImpossibleObjectives(
            CoreModelLocator.CoreModel.Value with { DailyChallengeData = today })));

    public void ProgressChallenge(ChallengeType type, int amount, bool popUrlOnDismiss = false)
    {
        if (!IsDailyChallengeActive || _popups.IsClaimingExpired)
            return;
        if (_challenge is null)
        {
            Log.Warning("DailyChallengeManager: Cannot progress challenge - observable not initialized");
            return;
        }

        DailyChallengeData before = _challenge.Value, after = before;
        DailyChallengeObjective? progressed = null;
        // The model updates later, when the learner may have left the page.
        var activityUrl = _popups.CurrentPageUrl;
        _challenge.Swap(
            today =>
            {
                before = today;
                progressed = today.Objectives.Find(objective => objective.Type == type && !objective.IsCompleted);
                after = progressed is null ? today
                    : today.WithObjectiveProgress(progressed.Id, progressed.CurrentProgress + amount);
                return after;
            },
            () =>
            {
                if (progressed is null)
                    return;
                Log.Message(
                    $"Daily challenge progress: {type} +{amount} " +
                    $"({progressed.CurrentProgress + amount}/{progressed.TargetValue})");
                NotifyProgress(before, after, progressed);
                _popups.ShowWhenIdle(before, after, progressed, activityUrl);
                if (popUrlOnDismiss)
                    ShowDailyChallengeUpdatePopup(popUrlOnDismiss);
            });
    }

    public void OnPageOpened(string url) => _popups.OnPageOpened(url);

    public void ShowDailyChallengeUpdatePopup(bool popUrlOnDismiss = false) =>
        _popups.ShowUpdate(popUrlOnDismiss).LogErrors();

    /// <summary>Shows the popups that open full chests, without the overview of all chests.</summary>
    public void ShowDailyChallengeClaimOnly() => _popups.ShowChests().LogErrors();

    public bool ClaimObjectiveReward(string objectiveId)
    {
        if (_challenge is not { } challenge)
            return false;
        var objective = challenge.Value.Objectives.Find(objective => objective.Id == objectiveId);
        if (objective is not { IsCompleted: true, IsClaimed: false })
        {
            Log.Warning(
                objective is null ? $"Objective with ID {objectiveId} not found"
                : objective.IsCompleted ? $"Reward already claimed for objective: {objective.Title}"
                : $"Cannot claim reward for incomplete objective: {objective.Title}");
            return false;
        }

        challenge.Swap(today => today.WithIsClaimed(objectiveId, true));
        Log.Message(
            $"Claimed reward for objective: {objective.Title} ({objective.rewardType}: {objective.rewardAmount})");
        OnRewardClaimed.Raise($"{objective.Type}", $"{objective.Tier}");
        return true;
    }

    /// <summary>Returns whether the Songs tab features a song. Always false while the challenge is switched
    /// off.</summary>
    public async Task<bool> CheckIfSongIsFromFeaturedPlaylist(string songId) =>
        IsDailyChallengeActive && await FeaturedSongs.Contains(songId, PageAssets);

    /// <summary>Adds the song that was played last to the challenge, if it is a featured one.</summary>
    public void CountFeaturedSong() => CountFeaturedSong(
        CoreModelLocator.CoreModel.Value.TirrookeData.currentSongId ?? "").LogErrors();

    /// <summary>Pays out yesterday's full chests that another device has left beside today's, unless they were paid
    /// out there.</summary>
    private void ClaimLeftOver(IMutableObservable<DailyChallengeData> challenge)
    {
        List<DailyChallengeObjective> leftOver = [];
        challenge.Swap(
            today =>
            {
                leftOver = today.Objectives.FindAll(today.IsLeftOver);
                return today.WithObjectives([.. today.Objectives.Except(leftOver)]);
            },
            () =>
            {
                var recorded = Progression.ProgressionData.Value.ProgressionEvents.Values
                    .Select(static done => done.id).ToHashSet();
                _popups.ClaimExpired(leftOver.Where(chest => !recorded.Contains(chest.GetRewardUrl())));
            });
    }

    private async Task CountFeaturedSong(string song)
    {
        try
        {
            if (await CheckIfSongIsFromFeaturedPlaylist(song))
                ProgressChallenge(ChallengeType.PlaySongFromFeaturedCollection, 1);
        }
        catch (Exception error)
        {
            Log.Error("Error checking featured playlist: " + error.GetBaseException().Message);
        }
    }

    protected override void OnAwake() => Initialize();

    protected override void OnEnterForeground()
    {
        base.OnEnterForeground();
        CheckAndGenerateNewChallenge();
    }

    private async Task LoadChallenge()
    {
        try
        {
            if (TirroLogic.Instance is { } logic)
                await logic.AppReadyPromise;
            if (!Exists)
                return;
            _challenge = CoreModelLocator.CoreModel.DailyChallengeDataCursor();
            _popups.PreviousData = _challenge.Value;
            NoticeQueue.Cleared.AddListener(_popups.ClearPending);
            // Without the content there are fewer kinds of objectives to choose from.
            await Task.WhenAny(LoadContent());
            if (Exists)
                CheckAndGenerateNewChallenge();
            Log.Message("DailyChallengeManager initialized successfully");
        }
        catch (Exception error)
        {
            Log.Error($"DailyChallengeManager initialization failed: {error}");
        }
    }

    private void NotifyProgress(
        DailyChallengeData before, DailyChallengeData after, DailyChallengeObjective objective)
    {
        if (after.Objectives.Find(now => now.Id == objective.Id)?.IsCompleted == true)
        {
            Log.Message("Daily challenge objective completed: " + objective.Title);
            OnObjectiveCompleted.Raise($"{objective.Type}", $"{objective.Tier}");
        }

        if (!after.IsCompleted || before.IsCompleted)
            return;
        OnChallengeCompleted.Raise(
            (Now - after.ChallengeDate).TotalMinutes.ToString("F1", CultureInfo.InvariantCulture),
            after.StreakCount.ToString(CultureInfo.InvariantCulture));
        Log.Message("Daily challenge completed!");
    }
}
