using System.Diagnostics;

namespace Orvo.Core;

/// <summary>Work that any thread may put at a chosen point of the frame. What an action posts waits for the next pass,
/// and one that fails does not stop the others.</summary>
public abstract class EngineSchedule<T> : SingletonBehaviour<T> where T : EngineSchedule<T>
{
    /// <summary>Spreads a burst of work over several frames.</summary>
    public bool AmortizeScheduledQueue { get; set; }

    /// <summary>Seconds for each queue in each frame.</summary>
    public float FrameSkipThresholdTime { get; set; } = 0.05f;

    private static State Own => Stage.GetState<State>();

    public static void ExecuteInStart(Action? action) => Add(Own.Start, action);

    public static void ExecuteInUpdate(Action? action) => Add(Own.Update, action);

    public static void ExecuteInLateUpdate(Action? action) => Add(Own.LateUpdate, action);

    protected override void OnStart() => ProcessActionQueue(Own.Start, false, 0);

    protected override void UpdateStep() =>
        ProcessActionQueue(Own.Update, AmortizeScheduledQueue, FrameSkipThresholdTime);

    protected override void LateStep() =>
        ProcessActionQueue(Own.LateUpdate, AmortizeScheduledQueue, FrameSkipThresholdTime);

    /// <summary>No frame comes after the end of the program, and whoever still has something to save does it by
    /// itself.</summary>
    protected override void DisableStep()
    {
        if (IsQuitting)
            return;
        Warn(Own.Update, "update");
        Warn(Own.LateUpdate, "late update");
    }

    internal static void ProcessActionQueue(List<Action?> actions, bool amortize, float timeBudget)
    {
        Action?[] taken;
        lock (actions)
        {
            if (actions.Count == 0)
                return;
            taken = [.. actions];
            actions.Clear();
        }

        var start = Stopwatch.GetTimestamp();
        for (var i = 0; i < taken.Length; i++)
        {
            try
            {
                taken[i]?.Invoke();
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
                $"[Dispatch] Deferring {taken.Length - i - 1} actions after spending {elapsed}ms on {i + 1}");
            lock (actions)
                actions.AddRange(taken[(i + 1)..]);
            return;
        }
    }

    private static void Add(List<Action?> queue, Action? action)
    {
        lock (queue)
            queue.Add(action);
        Stage.Current?.RequestFrame();
    }

    private void Warn(List<Action?> queue, string kind)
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

/// <summary>Before all others in every step.</summary>
public sealed class EngineFirst : EngineSchedule<EngineFirst>
{
    protected override StepOrder Order => StepOrder.First;
}

/// <summary>After all others in every step.</summary>
public sealed class EngineLast : EngineSchedule<EngineLast>
{
    protected override StepOrder Order => StepOrder.Last;
}
