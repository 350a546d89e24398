using System.Collections.Concurrent;

namespace Orvo.Concurrency;

/// <summary>A named thread that runs queued actions one at a time. Actions that were queued before it is stopped still
/// run.</summary>
public sealed class WorkerThread
{
    private readonly WorkerState _state = new();

    public WorkerThread(string name)
    {
        var state = _state;
        new Thread(() => RunQueue(state, name)) { Name = name, IsBackground = true }.Start();
    }

    ~WorkerThread() => _state.Stop();

    /// <summary>The thread's queue, which is an object of its own so that a forgotten <see cref="WorkerThread"/> can be
    /// finalised while its thread still runs.</summary>
    private sealed class WorkerState
    {
        private volatile bool _stop;

        public ConcurrentQueue<Action> WorkUnits { get; } = new();

        /// <summary>Wakes the thread. Never disposed, since the thread may end just while another one stops
        /// it.</summary>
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

    /// <summary>Runs the function on the worker thread. The promise is settled on the main thread.</summary>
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

    private static void RunQueue(WorkerState state, string name)
    {
        var id = Environment.CurrentManagedThreadId;
        EngineMainThread.Invoke(() => Log.Message($"[Worker Thread] Started {name} ({id})"));
        while (true)
        {
            if (state.WorkUnits.TryDequeue(out var action))
                RunAction(action);
            else if (state.IsStopped)
                break;
            else
                state.TaskQueued.WaitOne();
        }

        EngineMainThread.Invoke(() => Log.Message($"[Worker Thread] Stopped {name} ({id})"));
    }

    private static void RunAction(Action action)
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
