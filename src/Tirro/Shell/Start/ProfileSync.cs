using Backend;
using Orvo.Persistence;
using Ostra.Cloud.Firebase;
using Tirro.Model;

namespace Tirro.Shell;

/// <summary>Loads the learner's model from their profile in the cloud, and saves each change there. A profile that
/// can't be read is tried again, and not overwritten meanwhile.</summary>
public sealed class ProfileSync(IMutableObservable<TirroModel> model)
{
    private const int MaxBackoffSeconds = 60;

    /// <summary>The collections that grow for years, and hold most of a profile.</summary>
    public static readonly IReadOnlyList<HistoryCollection> HistoryCollections =
        [new(ChordHistoryData.Key), new(EventTable.Key, EventTable.NewReader)];

    private readonly TimeProvider _time = Stage.Running.Clock.Provider;
    private readonly GuestProgress _guest = new(model);
    private DatabaseReference? _profileSyncNode;
    private Action<TirroModel>? _serializer;

    /// <summary>Incremented by each load. An earlier load that is still running ends when it notices that.</summary>
    private int _loadNumber;
    private Backoff? _retryBackoff;

    /// <summary>What the learner takes along to the profile that they are logging in to; null if they leave it
    /// behind.</summary>
    private JsonNode? _keptProgress;

    /// <summary>Raised when the profile couldn't be read. It is tried again by itself.</summary>
    public event Action? Unavailable;

    public event Action? Loaded;

    /// <summary>Raised when a learner can play whose profile doesn't exist yet, or wasn't read yet.</summary>
    public event Action? GuestStarted;

    /// <summary>Resolves when the first profile is loaded.</summary>
    public Orvo.Core.Promise ModelSyncReady { get; } = new();

    /// <summary>Whether the model is that of the profile, and each change is saved.</summary>
    public bool IsLoaded => _serializer is not null;

    /// <summary>Whether a learner has logged out without a network, and what was done since waits for a
    /// profile.</summary>
    public static bool HasGuest => GuestProgress.HasGuest(Stage.Running.Preferences);

    /// <summary>Whether the model is that of a learner, with or without a profile. Between two learners it is
    /// empty.</summary>
    public bool HasLearner => IsLoaded || _guest.IsSaving;

    /// <summary>Tries again at once.</summary>
    public void TryAgain() => _retryBackoff?.EndWait();

    /// <summary>Deletes what learners have done here without an account. The program has to end after that, since it no
    /// longer saves the progress of such learners.</summary>
    /// <param name="keepsAccount">Whether the current account stays. Progress that waits to be merged into its profile
    /// is kept then.</param>
    public void DeleteGuestProgress(bool keepsAccount)
    {
        _keptProgress = null;
        _guest.DeleteAndStopSaving(keepsAccount ? null : _profileSyncNode);
    }

    /// <summary>Sets whether the learner takes along what they have done here to the profile that they are logging in
    /// to. Has to be called before they log in, since their current profile can't be read after that.</summary>
    public void KeepProgress(bool isKept)
    {
        MutableObservable.ApplyUpdateBatch();
        var wasKept = _keptProgress is not null;
        _keptProgress = isKept ? GuestProgress.Serialize(model.Value) : null;
        if (isKept || wasKept)
            _guest.SetTakenAlong(_keptProgress);
    }

    /// <summary>Deletes what the learner would have taken along, once the cloud has confirmed that they still have their
    /// profile. A log-in may have removed it although its answer was lost. Their next one gets the progress
    /// then.</summary>
    public async Task DeleteKeptProgress()
    {
        if (_keptProgress is not { } progress || _profileSyncNode is not { } node)
            return;
        try
        {
            // Waits for a network.
            await node.Child("owner").GetValueAsync();
            // They may be logging in again.
            if (ReferenceEquals(progress, _keptProgress))
                KeepProgress(false);
        }
        catch (CloudException error)
        {
            Log.Message($"[Profile] {node} was left by a log-in without an answer: {error.Message}");
        }
    }

    /// <summary>Loads another profile. Null stops saving, and resets the model.</summary>
    /// <param name="node">The profile's node in the database.</param>
    /// <param name="isSignedOut">Whether nobody is signed in, so that a learner continues without an account.</param>
    /// <param name="hasLoggedIn">Whether the learner has logged in to an earlier account, and has chosen to leave the
    /// guest's progress behind. Otherwise it is merged into the profile.</param>
    public async Task SetProfileRtdbNodeAsync(
        DatabaseReference? node, bool isSignedOut = false, bool hasLoggedIn = false)
    {
        // They have played on since a log-in without an answer, which may have removed their profile.
        if (node is null && _keptProgress is not null && IsLoaded)
            KeepProgress(true);
        var isNewProfile = !Equals(node, _profileSyncNode);
        if (isNewProfile && node is not null && _keptProgress is { } progress)
        {
            _guest.AddTo(node, progress);
            _keptProgress = null;
        }

        if (node is not null && !hasLoggedIn)
        {
            // What is left of an earlier run may belong to a log-in without an answer.
            if (_guest.AssignTo(node) is { } earlierProgress && !_guest.IsSaving)
                _guest.SetTakenAlong(_keptProgress = earlierProgress);
        }
        else if (node is not null && isNewProfile)
        {
            _guest.Delete(null);
        }

        if (isNewProfile)
            await ChangeProfile(node, hasLoggedIn);

        // Before the first profile is loaded no page is open.
        if (isSignedOut && _profileSyncNode is null && !ModelSyncReady.IsPending)
            await StartGuest();
    }

    /// <summary>Lets the guest go on who was here when the program ended, if nobody can be signed in at this start.
    /// They get a profile as soon as there is a network.</summary>
    public async Task ContinueAsGuest()
    {
        if (!HasGuest || _profileSyncNode is not null || !ModelSyncReady.IsPending)
            return;
        await StartGuest();
        ModelSyncReady.TryResolve();
    }

    private async Task ChangeProfile(DatabaseReference? node, bool hasLoggedIn)
    {
        _profileSyncNode = node;
        DeleteKeptProgress().LogErrors();
        var load = ++_loadNumber;
        StopSaving();
        var isOtherGuest = _guest.IsSaving && !_guest.IsCurrentGuest(node);
        if (isOtherGuest)
            _guest.StopSaving();
        // Resets the model. This isn't saved, since nobody observes the model now.
        if (model.Value.ProfileLoaded || isOtherGuest)
        {
            ScrollPosition.Clear();
            await model.SwapAndCommit(static current => current.Reset());
        }

        // Without a network, it can take long until a new learner's profile is read. They can play until then.
        if (node is not null && !hasLoggedIn && !ModelSyncReady.IsPending && load == _loadNumber)
            await StartGuest(node);
        if (node is not null && load == _loadNumber)
            await BeginSyncingModelToDatabase(node, load);
    }

    private async Task StartGuest(DatabaseReference? profile = null)
    {
        await _guest.StartSaving(profile);
        GuestStarted?.Invoke();
    }

    private void StopSaving()
    {
        if (_serializer is not { } former)
            return;
        _serializer = null;
        model.Unsubscribe(former);
    }

    private async Task BeginSyncingModelToDatabase(DatabaseReference node, int load)
    {
        Log.Message($"[Profile] Start syncing with {node}");
        Backoff backoff = new(1, MaxBackoffSeconds);
        while (load == _loadNumber)
        {
            try
            {
                var modelBefore = model.Value;
                // Created again for each attempt, since they read their stores only once.
                FirebaseModelPersistence profile = new(node, historyCollections: HistoryCollections);
                ModelPersistence persistence = new(
                    [typeof(TirroModel).Assembly], new PlayerPrefsPersistence(), profile);
                var deserialize = await persistence.CreateDeserializer<TirroModel>();
                if (load != _loadNumber)
                    return;
                MutableObservable.ApplyUpdateBatch();
                // The model has changed since the profile was read, so it is read again.
                if (modelBefore.ProfileLoaded && modelBefore != model.Value)
                    continue;
                StopSaving();
                var readGuest = _guest.HasProgressFor(node) && !modelBefore.ProfileLoaded
                    ? await _guest.Read(node) : null;
                Func<TirroModel, TirroModel> fill = readGuest is not null
                    ? current => GuestMerge.Merge(readGuest(current), deserialize)
                    : current => deserialize(current.ProfileLoaded ? current.Reset() : current);
                _guest.StopSaving();
                await model.SwapAndCommit(current => load == _loadNumber ? FinishLoading(fill(current)) : current);
                if (load != _loadNumber)
                    return;
                _serializer = persistence.CreateSerializer<TirroModel>();
                model.Subscribe(_serializer, ObservableSubscription.Cold);
                if (readGuest is not null)
                    _serializer(model.Value);
                _guest.Delete(node);

                Log.Message($"[Profile] Loaded from {node}");
                ModelSyncReady.TryResolve();
                Loaded?.Invoke();
                ReloadIfOutdated(profile, node, load).LogErrors();
                return;
            }
            catch (PersistenceUnavailableException error)
            {
                if (load != _loadNumber)
                    return;
                var pause = backoff.NextPause();
                Log.Warning($"[Profile] Tried again in {pause.TotalSeconds} s: {error.Message}");
                Unavailable?.Invoke();
                _retryBackoff = backoff;
                await backoff.Wait(pause, _time);
            }
        }
    }

    private static TirroModel FinishLoading(TirroModel read) => read with
    {
        ProfileLoaded = true,
        ContentVisits = read.ContentVisits.WithMigratedSongKeys(),
        DailyChallengeData = read.DailyChallengeData.WithOneObjectivePerTier(),
    };

    /// <summary>Loads the profile again if it was changed elsewhere while there was no network.</summary>
    private async Task ReloadIfOutdated(FirebaseModelPersistence profile, DatabaseReference node, int load)
    {
        try
        {
            if (await profile.IsOutdatedAsync() && load == _loadNumber)
                await BeginSyncingModelToDatabase(node, ++_loadNumber);
        }
        catch (CloudException error)
        {
            // The learner may have logged out before there was a network.
            Log.Message($"[Profile] {node} wasn't compared with the cloud: {error.Message}");
        }
    }
}
