namespace Orvo.Core;

/// <summary>Collects the changes of the learner's model. They are queued and applied in passes: first all updates, then
/// all notifications, so that handlers always see a completely updated model.</summary>
public static class MutableObservable
{
    private static List<(IBatched Target, object Update)> _queue = [];

    /// <summary>The list for updates that are queued during the pass. The two lists take turns.</summary>
    private static List<(IBatched Target, object Update)> _nextQueue = [];
    private static List<Action> _completions = [];
    private static bool _isApplying;

    /// <summary>Called at the start of each pass.</summary>
    public static Action? OnWillApplyUpdates { get; set; }

    /// <summary>Called between the updates and the notifications of each pass.</summary>
    public static Action? OnWillCommitUpdates { get; set; }

    /// <summary>Called after the notifications of each pass.</summary>
    public static Action? OnDidApplyUpdates { get; set; }

    /// <summary>Called when the first update is queued, so that a pass can be scheduled.</summary>
    public static Action? OnUpdateQueued { get; set; }

    /// <summary>Runs passes until the queue is empty. If callbacks throw, the others still run; then the first
    /// exception is thrown, and the rest are logged.</summary>
    public static void ApplyUpdateBatch()
    {
        // During a pass there is nothing to do, since the running call continues until the queue is empty.
        if (_isApplying)
            return;
        _isApplying = true;
        ExceptionCollector exceptions = new();
        while (_queue.Count > 0)
        {
            var updates = _queue;
            _queue = _nextQueue;
            RunPass(updates, ref exceptions);
            updates.Clear();
            _nextQueue = updates;
        }

        _isApplying = false;
        exceptions.First?.Throw();
    }

    internal static void Queue(IBatched target, object update, Action? didComplete)
    {
        if (didComplete is not null)
            _completions.Add(didComplete);
        _queue.Add((target, update));
        if (_queue.Count == 1)
            OnUpdateQueued?.Invoke();
    }

    /// <summary>Empties the batch and its callbacks, for tests.</summary>
    internal static void Reset()
    {
        _queue.Clear();
        _completions.Clear();
        OnWillApplyUpdates = OnWillCommitUpdates = OnDidApplyUpdates = OnUpdateQueued = null;
    }

    private static void RunPass(List<(IBatched Target, object Update)> updates, ref ExceptionCollector exceptions)
    {
        Invoke(OnWillApplyUpdates, ref exceptions);
        foreach (var (target, update) in updates)
        {
            try
            {
                target.Apply(update);
            }
            catch (Exception error)
            {
                exceptions.Add(error);
            }
        }

        Invoke(OnWillCommitUpdates, ref exceptions);
        // Completions that are added by the notifications belong to the next pass.
        var completions = _completions;
        var didApply = OnDidApplyUpdates;
        _completions = [];
        foreach (var (target, _) in updates)
            target.Commit(ref exceptions);
        foreach (var completion in completions)
            Invoke(completion, ref exceptions);
        Invoke(didApply, ref exceptions);
    }

    private static void Invoke(Action? callback, ref ExceptionCollector exceptions)
    {
        try
        {
            callback?.Invoke();
        }
        catch (Exception error)
        {
            exceptions.Add(error);
        }
    }
}
