using System.Runtime.ExceptionServices;

namespace Orvo.Core;

/// The one update batch of the process. Every write to the learner's model waits here until it is applied, in passes:
/// first all updates, then all notifications, so that handlers always see a model in which every update has been made.
public static class MutableObservable
{
    private static List<(Action Mutator, Action Commit)> _queue = [];
    private static List<(Action Mutator, Action Commit)> _spare = [];
    private static List<Action> _completions = [];

    /// At the start of every pass.
    public static Action? OnWillApplyUpdates { get; set; }

    /// Between the updates and the notifications of every pass.
    public static Action? OnWillCommitUpdates { get; set; }

    /// After the notifications of every pass.
    public static Action? OnDidApplyUpdates { get; set; }

    /// An update was queued into an empty batch; somebody has to apply it.
    public static Action? OnUpdateQueued { get; set; }

    /// Runs passes until nothing is queued. A fault in one callback does not take the writes of others along: all run,
    /// each fault is logged, and the first one reaches the caller at the end.
    public static void ApplyUpdateBatch()
    {
        ExceptionDispatchInfo? first = null;
        while (_queue.Count > 0)
        {
            var updates = _queue;
            _queue = _spare;
            Run(OnWillApplyUpdates, ref first);
            foreach (var (mutator, _) in updates)
                Run(mutator, ref first);
            Run(OnWillCommitUpdates, ref first);
            // Completions of swaps that the notifications make belong to the next pass.
            var completions = _completions;
            _completions = [];
            foreach (var (_, commit) in updates)
                Run(commit, ref first);
            foreach (var completion in completions)
                Run(completion, ref first);
            Run(OnDidApplyUpdates, ref first);
            updates.Clear();
            _spare = updates;
        }

        first?.Throw();
    }

    public static void Queue(Action mutator, Action commit)
    {
        _queue.Add((mutator, commit));
        if (_queue.Count == 1)
            OnUpdateQueued?.Invoke();
    }

    internal static void AddCompletion(Action completion) => _completions.Add(completion);

    /// For tests: an empty batch that nobody flushes.
    internal static void Reset()
    {
        _queue.Clear();
        _completions.Clear();
        OnWillApplyUpdates = OnWillCommitUpdates = OnDidApplyUpdates = OnUpdateQueued = null;
    }

    private static void Run(Action? callback, ref ExceptionDispatchInfo? first)
    {
        try
        {
            callback?.Invoke();
        }
        catch (Exception error)
        {
            Log.Error(error);
            first ??= ExceptionDispatchInfo.Capture(error);
        }
    }
}
