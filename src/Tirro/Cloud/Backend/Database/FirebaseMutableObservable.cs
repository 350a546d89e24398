using Backend;

namespace Tamsil.Firebase;

using Orvo.Core;

/// <summary>A local copy of one node of the database, which can be changed like any other state. Changes show at once,
/// and are sent together, at most every half second.</summary>
public sealed class FirebaseMutableObservable : IDisposableMutableObservable<FirebaseNodeState>
{
    private static readonly TimeSpan CoolDown = TimeSpan.FromMilliseconds(500);

    private readonly IObservable<DatabaseReference?> _databaseRef;
    private readonly TimeProvider _time = Stage.Running.Clock.Provider;
    private FirebaseNodeState _data = FirebaseNodeState.Empty;
    private NodeUpdates _updates = new();
    private DatabaseReference? _trackedRef;
    private bool _hasTracked;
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
            var isHeard = _data.Synchronized || value.Synchronized;
            _data = value;
            if (!isHeard)
                return;
            try
            {
                OnValueChanged.InvokeAll(value);
            }
            catch (Exception error)
            {
                // A change is sent whatever its observers make of it.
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

    /// <summary>Ends when the change was sent. What could not be sent goes out with the next change.</summary>
    public async Task SwapAsync(Func<FirebaseNodeState, FirebaseNodeState> updateFunction)
    {
        var data = updateFunction(_data).Data;
        if (Equals(data, _data.Data))
            return;
        var (updates, reference) = (_updates, _trackedRef);
        updates.CollectUpdates("", _data.Data, data);
        Value = _data with { Data = data };
        if (updates.IsEmpty || reference is null)
            return;
        await _coolDown;
        _coolDown = Task.Delay(CoolDown, _time);
        if (updates.IsEmpty)
            return;
        var sent = updates.Copy();
        await reference.UpdateChildrenAsync(sent);
        updates.Confirm(sent);
    }

    public void Dispose()
    {
        _databaseRef.Unsubscribe(TrackChanges);
        TrackChanges(null);
    }

    private void TrackChanges(DatabaseReference? reference)
    {
        if (Equals(reference, _trackedRef))
            return;
        _trackedRef?.ChildAdded -= UpdateChild;
        _trackedRef?.ChildChanged -= UpdateChild;
        _trackedRef?.ChildRemoved -= RemoveChild;
        _trackedRef?.ValueChanged -= Begin;
        // What was changed in one node never goes to another; what was changed before there was any goes to the first.
        if (_hasTracked)
            _updates = new();
        _trackedRef = reference;
        if (reference is null)
            return;
        _hasTracked = true;
        Value = _data with { Synchronized = false };
        // In this order nothing that happens between the first value and the first event of a child is missed.
        reference.ChildAdded += UpdateChild;
        reference.ChildChanged += UpdateChild;
        reference.ChildRemoved += RemoveChild;
        reference.ValueChanged += Begin;
    }

    private void Begin(DatabaseEvent first)
    {
        if (Read(first) is not { } node)
            return;
        node.Reference.ValueChanged -= Begin;
        Value = new(true, ToTrie(node) as IAssocable<string, object?> ?? FirebaseNodeState.Empty.Data);
    }

    private void UpdateChild(DatabaseEvent change)
    {
        if (Read(change) is not { Key: { } name } child || !_data.Synchronized)
            return;
        // The echo of a change that was made here finds nothing new.
        if (child.Exists && ToTrie(child) is var value && !Equals(_data.Data.Get(name), value))
            Value = _data with { Data = _data.Data.Assoc(name, value) };
        else if (!child.Exists)
            RemoveChild(change);
    }

    private void RemoveChild(DatabaseEvent change)
    {
        if (Read(change) is { Key: { } name } && _data.Synchronized)
            Value = _data with { Data = _data.Data.Dissoc(name) };
    }

    private static DataSnapshot? Read(DatabaseEvent told)
    {
        // Somebody else has just signed in: their own node comes next.
        if (told.Error is { Code: CloudError.PermissionDenied } refused)
            Log.Message("[RTDB] No longer followed: " + refused.Message);
        else if (told.Error is { } error)
        {
            Log.Error(
                $"[RTDB] While tracking database changes: E{(int)error.Code}: {error.Message}\n" +
                error.InnerException?.Message);
        }

        return told.Snapshot;
    }

    /// <summary>Lists become maps, as their children are told one by one as well.</summary>
    private static object? ToTrie(DataSnapshot node) => node.HasChildren
        ? node.Children.Select(static c => new KeyValuePair<string, object?>(c.Key!, ToTrie(c))).ToTrie()
        : node.Value;
}
