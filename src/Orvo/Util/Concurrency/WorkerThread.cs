using System.Collections.Concurrent;

namespace Orvo.Concurrency;

/// <summary>One named thread that runs queued actions one at a time. What was scheduled before the stop still
/// runs.</summary>
public sealed class WorkerThread
{
    private readonly WorkerState _state = new();

    public WorkerThread(string name)
    {
        var state = _state;
        new Thread(() => Work(state, name)) { Name = name, IsBackground = true }.Start();
    }

    ~WorkerThread() => _state.Stop();

    /// <summary>Whoever stops the thread may just meet its end, so the event is left to the collector.</summary>
    private sealed class WorkerState
    {
        private volatile bool _stop;

        public ConcurrentQueue<Action> WorkUnits { get; } = new();
        public AutoResetEvent TaskQueued { get; } = new(false);
        public bool IsStopped => _stop;

        public void Schedule(Action task)
        {
            if (_stop)
                throw new InvalidOperationException("Worker thread is already stopped.");
            WorkUnits.Enqueue(task);
            TaskQueued.Set();
        }

        public void Stop()
        {
            if (_stop)
                return;
            _stop = true;
            TaskQueued.Set();
        }
    }

    public void Schedule(Action task) => _state.Schedule(task);

    /// <summary>Runs the function on the worker; the promise settles on the main thread.</summary>
    public Promise<T> ScheduleAndReturnToMainThread<T>(Func<T> task)
    {
        var promise = new Promise<T>();
        try
        {
            Schedule(() =>
            {
                try
                {
                    var result = task();
                    EngineMainThread.Invoke(() => promise.Resolve(result));
                }
                catch (Exception error)
                {
                    EngineMainThread.Invoke(() => promise.Reject(error));
                }
            });
        }
        catch (InvalidOperationException error)
        {
            promise.Reject(error);
        }

        return promise;
    }

    public void Stop() => _state.Stop();

    private static void Work(WorkerState state, string name)
    {
        var id = Environment.CurrentManagedThreadId;
        EngineMainThread.Invoke(() => Log.Message($"[Worker Thread] Started {name} ({id})"));
        while (true)
        {
            if (state.WorkUnits.TryDequeue(out var action))
                Run(action);
            else if (state.IsStopped)
                break;
            else
                state.TaskQueued.WaitOne();
        }

        EngineMainThread.Invoke(() => Log.Message($"[Worker Thread] Stopped {name} ({id})"));
    }

    private static void Run(Action action)
    {
        try
        {
            action();
        }
        catch (Exception error)
        {
            EngineMainThread.Invoke(() => Log.Error($"[Worker Thread]: {error}"));
        }
    }
}
