namespace Orvo.Core;

/// <summary>The one update batch of the process. Every write to the learner's model waits here until it is applied, in
/// passes: first all updates, then all notifications, so that handlers always see a model in which every update has
/// been made.</summary>
public static class MutableObservable
{
    private static List<(IBatched Target, object Update)> _queue = [];
    private static List<(IBatched Target, object Update)> _spare = [];
    private static List<Action> _completions = [];
    private static bool _isApplying;

    /// <summary>At the start of every pass.</summary>
    public static Action? OnWillApplyUpdates { get; set; }

    /// <summary>Between the updates and the notifications of every pass.</summary>
    public static Action? OnWillCommitUpdates { get; set; }

    /// <summary>After the notifications of every pass.</summary>
    public static Action? OnDidApplyUpdates { get; set; }

    /// <summary>An update was queued into an empty batch; somebody has to apply it.</summary>
    public static Action? OnUpdateQueued { get; set; }

    /// <summary>Runs passes until nothing is queued. A fault in one callback does not take the writes of others along:
    /// all run, the first fault reaches the caller at the end, and the others are logged.</summary>
    public static void ApplyUpdateBatch()
    {
        // Called from inside a pass, there is nothing to do: the running call goes on until nothing is left.
        if (_isApplying)
            return;
        _isApplying = true;
        ExceptionCollector faults = new();
        while (_queue.Count > 0)
        {
            var updates = _queue;
            _queue = _spare;
            Pass(updates, ref faults);
            updates.Clear();
            _spare = updates;
        }

        _isApplying = false;
        faults.First?.Throw();
    }

    internal static void Queue(IBatched target, object update, Action? didComplete)
    {
        if (didComplete is not null)
            _completions.Add(didComplete);
        _queue.Add((target, update));
        if (_queue.Count == 1)
            OnUpdateQueued?.Invoke();
    }

    /// <summary>For tests: an empty batch that nobody flushes.</summary>
    internal static void Reset()
    {
        _queue.Clear();
        _completions.Clear();
        OnWillApplyUpdates = OnWillCommitUpdates = OnDidApplyUpdates = OnUpdateQueued = null;
    }

    private static void Pass(List<(IBatched Target, object Update)> updates, ref ExceptionCollector faults)
    {
        Run(OnWillApplyUpdates, ref faults);
        foreach (var (target, update) in updates)
        {
            try
            {
                target.Apply(update);
            }
            catch (Exception error)
            {
                faults.Add(error);
            }
        }

        Run(OnWillCommitUpdates, ref faults);
        // Completions of swaps that the notifications make belong to the next pass.
        var (completions, didApply) = (_completions, OnDidApplyUpdates);
        _completions = [];
        foreach (var (target, _) in updates)
            target.Commit(ref faults);
        foreach (var completion in completions)
            Run(completion, ref faults);
        Run(didApply, ref faults);
    }

    private static void Run(Action? callback, ref ExceptionCollector faults)
    {
        try
        {
            callback?.Invoke();
        }
        catch (Exception error)
        {
            faults.Add(error);
        }
    }
}
