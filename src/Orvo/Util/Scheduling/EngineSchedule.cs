using System.Diagnostics;

namespace Orvo.Core;

/// <summary>Runs actions from any thread at a chosen point of the frame. Those that are added while others run wait for
/// the next frame. If one throws, the rest still run.</summary>
public abstract class EngineSchedule<T> : SingletonBehaviour<T> where T : EngineSchedule<T>
{
    /// <summary>Whether the actions are spread over several frames if they take too long.</summary>
    public bool AmortizeScheduledQueue { get; set; }

    /// <summary>The time in seconds after which the remaining actions wait for the next frame.</summary>
    public float FrameSkipThresholdTime { get; set; } = 0.05f;

    private static State Current => Stage.GetState<State>();

    public static void ExecuteInStart(Action? action) => Add(Current.Start, action);

    public static void ExecuteInUpdate(Action? action) => Add(Current.Update, action);

    public static void ExecuteInLateUpdate(Action? action) => Add(Current.LateUpdate, action);

    protected override void OnStart() => ProcessActionQueue(Current.Start, false, 0);

    protected override void UpdateStep() =>
        ProcessActionQueue(Current.Update, AmortizeScheduledQueue, FrameSkipThresholdTime);

    protected override void LateStep() =>
        ProcessActionQueue(Current.LateUpdate, AmortizeScheduledQueue, FrameSkipThresholdTime);

    /// <summary>Warns about actions that will never run, except at the end of the program, where that is
    /// normal.</summary>
    protected override void DisableStep()
    {
        if (IsQuitting)
            return;
        WarnIfPending(Current.Update, "update");
        WarnIfPending(Current.LateUpdate, "late update");
    }

    internal static void ProcessActionQueue(List<Action?> actions, bool amortize, float timeBudget)
    {
        Action?[] batch;
        lock (actions)
        {
            if (actions.Count == 0)
                return;
            batch = [.. actions];
            actions.Clear();
        }

        var start = Stopwatch.GetTimestamp();
        for (var i = 0; i < batch.Length; i++)
        {
            try
            {
                batch[i]?.Invoke();
            }
            catch (Exception error)
            {
                Log.Error(error);
                continue;
            }

            if (!amortize)
                continue;
            var elapsed = (long)Stopwatch.GetElapsedTime(start).TotalMilliseconds;
            if (elapsed <= timeBudget * 1000)
                continue;
            LogOutput.Write(
                LogLevel.Message,
                $"[Dispatch] Deferring {batch.Length - i - 1} actions after spending {elapsed}ms on {i + 1}");
            lock (actions)
                actions.AddRange(batch[(i + 1)..]);
            return;
        }
    }

    private static void Add(List<Action?> queue, Action? action)
    {
        lock (queue)
            queue.Add(action);
        Stage.Current?.RequestFrame();
    }

    private void WarnIfPending(List<Action?> queue, string kind)
    {
        lock (queue)
        {
            if (queue.Count > 0)
            {
                LogOutput.Write(
                    LogLevel.Warning, $"[EngineSchedule] Disabling {Name} while {queue.Count} {kind} actions pending");
            }
        }
    }

    private sealed class State
    {
        public List<Action?> Start { get; } = [];
        public List<Action?> Update { get; } = [];
        public List<Action?> LateUpdate { get; } = [];
    }
}

/// <summary>Runs actions before all other behaviours in every step.</summary>
public sealed class EngineFirst : EngineSchedule<EngineFirst>
{
    protected override StepOrder Order => StepOrder.First;
}

/// <summary>Runs actions after all other behaviours in every step.</summary>
public sealed class EngineLast : EngineSchedule<EngineLast>
{
    protected override StepOrder Order => StepOrder.Last;
}
