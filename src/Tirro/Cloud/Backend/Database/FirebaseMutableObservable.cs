using Backend;

namespace Tamsil.Firebase;

using Orvo.Core;

/// <summary>An observable copy of a node in the database. Its changes are visible at once, and sent together at most
/// every half second.</summary>
public sealed class FirebaseMutableObservable : IDisposableMutableObservable<FirebaseNodeState>
{
    private static readonly TimeSpan CoolDown = TimeSpan.FromMilliseconds(500);

    private readonly IObservable<DatabaseReference?> _databaseRef;
    private readonly TimeProvider _time = Stage.Running.Clock.Provider;
    private FirebaseNodeState _data = FirebaseNodeState.Empty;
    private PendingUpdates _updates = new();
    private DatabaseReference? _trackedNode;

    /// <summary>Whether a node was ever tracked. Changes made before that are sent to the first node.</summary>
    private bool _hadNode;
    private Task _coolDown = Task.CompletedTask;

    public FirebaseMutableObservable(IObservable<DatabaseReference?> databaseRef)
    {
        _databaseRef = databaseRef;
        databaseRef.Subscribe(TrackChanges, ObservableSubscription.Hot);
    }

    public Action<FirebaseNodeState>? OnValueChanged { get; set; }

    public FirebaseNodeState Value
    {
        get => _data;
        private set
        {
            if (value == _data)
                return;
            // Before the node has arrived, observers aren't told of local changes.
            var isReported = _data.Synchronized || value.Synchronized;
            _data = value;
            if (!isReported)
                return;
            try
            {
                OnValueChanged.InvokeAll(value);
            }
            catch (Exception error)
            {
                // The change is sent even if an observer fails.
                Log.Error(error);
            }
        }
    }

    public static IDisposableMutableObservable<FirebaseNodeState> FromDatabaseReference(
        IObservable<DatabaseReference?> databaseRef) => new FirebaseMutableObservable(databaseRef);

    public static JsonNode ToJson(object? value) => value switch
    {
        null => JsonNode.Null(),
        IAssocable<string, object?> map => JsonNode.Object(map.Select(static m => (m.Key, ToJson(m.Value)))),
        int number => number,
        long number => number,
        float number => number,
        double number => number,
        _ => value.ToString(),
    };

    public void Swap(Func<FirebaseNodeState, FirebaseNodeState> updateFunction) =>
        SwapAsync(updateFunction).LogErrors();

    public void Swap(Func<FirebaseNodeState, FirebaseNodeState> updateFunction, Action? completion)
    {
        SwapAndComplete().LogErrors();

        async Task SwapAndComplete()
        {
            await SwapAsync(updateFunction);
            completion?.Invoke();
        }
    }

    /// <summary>Changes the copy, and completes when the change was sent. If that fails, it is sent with the next
    /// change.</summary>
    public async Task SwapAsync(Func<FirebaseNodeState, FirebaseNodeState> updateFunction)
    {
        var data = updateFunction(_data).Data;
        if (Equals(data, _data.Data))
            return;
        var updates = _updates;
        var reference = _trackedNode;
        updates.CollectUpdates("", _data.Data, data);
        Value = _data with { Data = data };
        if (updates.IsEmpty || reference is null)
            return;
        await _coolDown;
        _coolDown = Task.Delay(CoolDown, _time);
        if (updates.IsEmpty)
            return;
        var version = updates.Version;
        await reference.UpdateChildrenAsync(updates.Copy());
        updates.Confirm(version);
    }

    public void Dispose()
    {
        _databaseRef.Unsubscribe(TrackChanges);
        TrackChanges(null);
    }

    private void TrackChanges(DatabaseReference? reference)
    {
        if (Equals(reference, _trackedNode))
            return;
        _trackedNode?.ChildAdded -= UpdateChild;
        _trackedNode?.ChildChanged -= UpdateChild;
        _trackedNode?.ChildRemoved -= RemoveChild;
        _trackedNode?.ValueChanged -= OnFirstValue;
        // Changes of one node must not be sent to another. Those made before there was a node go to the first.
        if (_hadNode)
            _updates = new();
        _trackedNode = reference;
        if (reference is null)
            return;
        _hadNode = true;
        Value = _data with { Synchronized = false };
        // Subscribed in this order, so that no change between the first value and the children's events is missed.
        reference.ChildAdded += UpdateChild;
        reference.ChildChanged += UpdateChild;
        reference.ChildRemoved += RemoveChild;
        reference.ValueChanged += OnFirstValue;
    }

    private void OnFirstValue(DatabaseEvent change)
    {
        if (ReadSnapshot(change) is not { } node)
            return;
        node.Reference.ValueChanged -= OnFirstValue;
        Value = new(true, ToTrie(node) as IAssocable<string, object?> ?? FirebaseNodeState.Empty.Data);
    }

    private void UpdateChild(DatabaseEvent change)
    {
        if (ReadSnapshot(change) is not { Key: { } name } child || !_data.Synchronized)
            return;
        // The node also reports changes that were made here, which are no news.
        if (child.Exists && ToTrie(child) is var value && !Equals(_data.Data.Get(name), value))
            Value = _data with { Data = _data.Data.Assoc(name, value) };
        else if (!child.Exists)
            RemoveChild(change);
    }

    private void RemoveChild(DatabaseEvent change)
    {
        if (ReadSnapshot(change) is { Key: { } name } && _data.Synchronized)
            Value = _data with { Data = _data.Data.Dissoc(name) };
    }

    private static DataSnapshot? ReadSnapshot(DatabaseEvent change)
    {
        // Another learner has signed in, whose node comes next.
        if (change.Error is { Code: CloudError.PermissionDenied } refused)
        {
            Log.Message("[RTDB] The node is no longer observed: " + refused.Message);
        }
        else if (change.Error is { } error)
        {
            Log.Error(
                $"[RTDB] While tracking database changes: E{(int)error.Code}: {error.Message}\n" +
                error.InnerException?.Message);
        }

        return change.Snapshot;
    }

    /// <summary>Converts a node to a map. Lists become maps, too, since their changes are reported by child.</summary>
    private static object? ToTrie(DataSnapshot node) => node.HasChildren
        ? node.Children.Select(static c => new KeyValuePair<string, object?>(c.Key!, ToTrie(c))).ToTrie()
        : node.Value;
}
