using Backend;
using Orvo.Persistence;
using Ostra.Cloud.Firebase;
using Tirro.Model;

namespace Tirro.Shell;

using Orvo.Core;

/// <summary>Loads the learner's model from the profile of whoever is signed in, and saves each change there. A profile
/// that can't be read is tried again, and nothing is written over it meanwhile.</summary>
public sealed class ProfileSync(IMutableObservable<TirroModel> model)
{
    private const int MaxRetrySeconds = 60;

    /// <summary>What a learner has after years is most of their profile.</summary>
    public static readonly IReadOnlyList<YearsCollection> Years =
        [new(ChordHistoryData.Key), new(EventTable.Key, EventTable.NewReader)];

    private readonly TimeProvider _time = Stage.Running.Clock.Provider;
    private readonly GuestProgress _guest = new(model);
    private DatabaseReference? _profileSyncNode;
    private Action<TirroModel>? _serializer;
    private int _loadNumber;
    private Backoff? _retries;

    /// <summary>The profile could not be read. It is tried again by itself.</summary>
    public event Action? Unavailable;

    public event Action? Loaded;

    /// <summary>The first profile is loaded.</summary>
    public Orvo.Core.Promise ModelSyncReady { get; } = new();

    /// <summary>The model is that of whoever is signed in, and each change is saved.</summary>
    public bool IsLoaded => _serializer is not null;

    /// <summary>Ends the pause before the next try.</summary>
    public void TryAgain() => _retries?.EndWait();

    /// <summary>None stops saving, and leaves a new model.</summary>
    /// <param name="node">Where the progress is kept.</param>
    /// <param name="isLeft">Nobody is signed in, and whoever is there goes on without an account.</param>
    public async Task SetProfileRtdbNodeAsync(DatabaseReference? node, bool isLeft = false)
    {
        if (!Equals(node, _profileSyncNode))
            await ChangeProfile(node);
        // Before the first profile there is no page to play on.
        if (isLeft && _profileSyncNode is null && !ModelSyncReady.IsPending)
            await _guest.StartSaving();
    }

    private async Task ChangeProfile(DatabaseReference? node)
    {
        _profileSyncNode = node;
        var load = ++_loadNumber;
        StopSaving();
        // What is left of the last learner goes, and is not saved, for nobody listens any more.
        if (model.Value.ProfileLoaded)
            await model.SwapAndCommit(static current => current.Reset());

        if (node is not null && load == _loadNumber)
            await BeginSyncingModelToDatabase(node, load);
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
        Backoff pauses = new(1, MaxRetrySeconds);
        while (load == _loadNumber)
        {
            try
            {
                var known = model.Value;
                // Each reads its stores once.
                FirebaseModelPersistence profile = new(node, years: Years);
                ModelPersistence persistence = new(
                    [typeof(TirroModel).Assembly], new PlayerPrefsPersistence(), profile);
                var deserialize = await persistence.CreateDeserializer<TirroModel>();
                if (load != _loadNumber)
                    return;
                MutableObservable.ApplyUpdateBatch();
                // Whoever goes on meanwhile has saved something that was not read yet.
                if (known.ProfileLoaded && known != model.Value)
                    continue;
                StopSaving();
                // One that has progress is somebody else's.
                var isForNobody = _guest.Exists && !known.ProfileLoaded
                    && !deserialize(new()).ProgressionData.ProgressionEvents.Any();
                var fill = isForNobody ? MergeGuestProgress(await _guest.Read(), deserialize)
                    : current => deserialize(
                        current.ProfileLoaded || _guest.Exists ? current.Reset() : current);
                _guest.StopSaving();
                await model.SwapAndCommit(current => load == _loadNumber ? Complete(fill(current)) : current);
                if (load != _loadNumber)
                    return;
                _serializer = persistence.CreateSerializer<TirroModel>();
                model.Subscribe(_serializer, ObservableSubscription.Cold);
                if (isForNobody)
                {
                    _serializer(model.Value);
                    _guest.Delete();
                }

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
                var pause = pauses.Next();
                Log.Warning($"[Profile] Tried again in {pause.TotalSeconds} s: {error.Message}");
                Unavailable?.Invoke();
                _retries = pauses;
                await pauses.Wait(pause, _time);
            }
        }
    }

    /// <summary>Who has begun without an account takes their progress along into a new one.</summary>
    private static Func<TirroModel, TirroModel> MergeGuestProgress(
        Func<TirroModel, TirroModel> readNobodys, Func<TirroModel, TirroModel> deserialize) => current =>
    {
        var own = readNobodys(current);
        return deserialize(own) with
        {
            // The cloud's results are read later, and would stand in place of these.
            ChordHistory = own.ChordHistory.HistoryDatapoints.Aggregate(
                deserialize(new()).ChordHistory, static (history, played) => history.With(played)),
        };
    };

    private static TirroModel Complete(TirroModel read) => read with
    {
        ProfileLoaded = true,
        ContentVisits = read.ContentVisits.WithWholeSongs(),
        DailyChallengeData = read.DailyChallengeData.WithOneTaskForEachChest(),
    };

    /// <summary>Whoever began without a network may have gone on elsewhere before.</summary>
    private async Task ReloadIfOutdated(FirebaseModelPersistence profile, DatabaseReference node, int load)
    {
        if (await profile.IsOutdatedAsync() && load == _loadNumber)
            await BeginSyncingModelToDatabase(node, ++_loadNumber);
    }
}
