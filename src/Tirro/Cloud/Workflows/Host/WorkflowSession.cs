using System.Diagnostics;
using Backend;
using Orvo.Core.Extensions;
using Orvo.Workflow;

namespace Ostra.Cloud.Firebase;

using LogLevel = Orvo.Workflow.WorkflowVirtualMachine.LogLevel;
using StateMap = Dictionary<string, object?>;

/// <summary>Runs one learner's workflows. It works on a copy of their state, and stores it before any effect is
/// executed. If another device has stored another state meanwhile, it starts again from that one. One run of a workflow
/// is called a fiber.</summary>
internal sealed class WorkflowSession : IDisposable
{
    /// <summary>The number of steps that each fiber may take before the state is stored.</summary>
    private const int MaxTicks = 32;

    /// <summary>Changes within this time are stored together.</summary>
    private static readonly TimeSpan BatchTime = TimeSpan.FromSeconds(0.1);

    /// <summary>The part of a frame that workflows may take.</summary>
    private static readonly TimeSpan MaxTimePerFrame = TimeSpan.FromMilliseconds(0.4);

    private readonly WorkflowVirtualMachine _machine;
    private readonly DatabaseReference _versionNode;
    private readonly WaitingFibers _waiting = new();
    private readonly Routine _updateRoutine;

    /// <summary>Changes for a state that is still being read.</summary>
    private readonly List<Action<State>> _pendingChanges = [];

    /// <summary>The fibers that were started or woken since the last tick, by id.</summary>
    private Dictionary<string, StateMap> _newFibers = [];
    private State? _state;
    private PendingWrite? _write;
    private PendingWrite? _failedWrite;
    private Backoff _backoff = InitialBackoff;
    private bool _isTicking;

    /// <summary>Whether another device has stored a newer state.</summary>
    private bool _isOutdated;

    /// <summary>The version of the state here.</summary>
    private string? _localVersion;

    /// <summary>The version of the state in the cloud.</summary>
    private string? _cloudVersion;

    /// <summary>The time at which the fibers in <see cref="_newFibers"/> are merged into the state.</summary>
    private DateTime _mergeTime;

    /// <summary>The time at which the next fiber wants to continue.</summary>
    private DateTime _wakeUpTime;

    public WorkflowSession(WorkflowVirtualMachine machine, DatabaseReference node)
    {
        _machine = machine;
        Node = node;
        _versionNode = node.Child(State.SequentialKey);
        _versionNode.ValueChanged += OnSequenceChanged;
        _updateRoutine = CoroutineHost.StartCoroutine(UpdateLoop());
    }

    public DatabaseReference Node { get; }

    /// <summary>Resolves when the state was read.</summary>
    public Promise Started { get; } = new();

    /// <summary>Pauses from 0.1 to 32 seconds.</summary>
    private static Backoff InitialBackoff => new(0.1, 32);

    /// <summary>Whether the fibers have to run. False until there is a page, since they may want to show
    /// something.</summary>
    private bool IsDue => !_machine.SideEffects.TriggerPromise.IsPending &&
        (Now >= _wakeUpTime || (_newFibers.Count > 0 && Now >= _mergeTime));

    private static DateTime Now => Stage.Running.Clock.UtcNow.UtcDateTime;

    public void Dispose()
    {
        _versionNode.ValueChanged -= OnSequenceChanged;
        _updateRoutine.Stop();
        _machine.EventFiberCallbacks = WaitingFibers.None;
    }

    /// <summary>Sets variables of a fiber, or starts it, after <see cref="BatchTime"/>.</summary>
    /// <param name="immediately">Whether to store the change at once, since the program may end.</param>
    public void ResetFiber(string id, StateMap fiberData, bool immediately)
    {
        if (_newFibers.Count == 0)
            _mergeTime = Now + BatchTime;
        _newFibers[id] = fiberData;
        if (!immediately)
            return;
        _mergeTime = Now;
        // The window may be hidden now, so that no frame follows for a long time.
        if (_state is not null && _write is null && !_isTicking)
            Store(_state, ResetFiberBurst(_state));
    }

    /// <summary>Sets a variable of the learner, or removes it if the value is null.</summary>
    public void SetGlobal(string name, string? value)
    {
        // Most values are set again at every start.
        if (_state?.Get(State.GlobalKey)?.TryGetValue(name, out var current) == true && State.ToText(current) == value)
            return;
        if (_state is null)
            _pendingChanges.Add(Change);
        else
            Change(_state);
        _ = Node.Child(State.GlobalKey).Child(name).SetValueAsync(value).LogFailure($"\"@{name}\" was not stored");

        void Change(State state)
        {
            state.Get(State.GlobalKey)?[name] = value;
            state.MarkChanged();
        }
    }

    /// <summary>Lets all fibers check in the next frame whether they can continue.</summary>
    public void Wake()
    {
        _state?.MarkChanged();
        _wakeUpTime = Now;
    }

    private void OnSequenceChanged(DatabaseEvent change)
    {
        if (change.Snapshot is not { } snapshot)
            return;
        _cloudVersion = snapshot.Value as string;
        _isOutdated |= _cloudVersion != _localVersion && (StateVersion.IsReset(_cloudVersion)
            || StateVersion.SequenceCountFromId(_cloudVersion) >= StateVersion.SequenceCountFromId(_localVersion));
    }

    private IEnumerator<Wait> UpdateLoop()
    {
        while (true)
        {
            if (_write is { } write)
            {
                yield return Wait.Until(() => write.Task.IsCompleted);
                if (CompleteWrite(write) != VirtualMachineTransactionOutcome.Commit)
                    yield return Wait.Seconds((float)_backoff.NextPause().TotalSeconds);
            }
            else if (_state is null || _isOutdated)
            {
                _isOutdated = false;
                var reading = Task.Run(Read);
                yield return Wait.Until(() => reading.IsCompleted);
                if (reading.Result is { } state)
                    OnStateRead(state);
                else
                    yield return Wait.Seconds((float)_backoff.NextPause().TotalSeconds);
            }
            else
            {
                yield return Wait.Until(() => _isOutdated || _write is not null || IsDue);
                if (!_isOutdated && _write is null)
                {
                    foreach (var pause in RunTicks(_state))
                        yield return pause;
                }
            }
        }
    }

    /// <summary>Reads the state. Returns null instead of throwing, since the session may have ended by then.</summary>
    private async Task<State?> Read()
    {
        try
        {
            return new((await Node.GetValueAsync()).Value);
        }
        catch (Exception error)
        {
            Log.Warning($"[track] Workflows can't be read: {error.Message}");
            return null;
        }
    }

    private void OnStateRead(State state)
    {
        _state = state;
        _localVersion = state.Sequence;
        _isOutdated &= _cloudVersion != _localVersion;
        _wakeUpTime = Now;
        if (_failedWrite is not null && _failedWrite.Sequence == _localVersion)
        {
            RunEffects(_failedWrite);
        }
        else
        {
            foreach (var (id, data) in _failedWrite?.Merged ?? [])
                _newFibers.TryAdd(id, data);
        }

        _failedWrite = null;
        foreach (var change in _pendingChanges)
            change(state);
        _pendingChanges.Clear();
        UpdateEventFiberCallbacks(state);
        Started.TryResolve();
    }

    /// <summary>Runs the fibers until none moves, or an effect has to be executed. Spread over as many frames as it
    /// takes.</summary>
    private IEnumerable<Wait> RunTicks(State state)
    {
        var merged = ResetFiberBurst(state);
        // "|" and not "||", since the events have to be taken in any case.
        var isModified = merged.Count > 0 | RemoteTriggers.ProcessPending(state, _machine);
        var startTime = Stopwatch.GetTimestamp();
        _isTicking = true;
        for (var ticks = 0; ticks < MaxTicks && state.Fibers.Count > 0; ticks++)
        {
            foreach (var _ in _machine.TickSteps(Now, state))
            {
                if (Stopwatch.GetElapsedTime(startTime) < MaxTimePerFrame)
                    continue;
                yield return Wait.NextFrame;
                startTime = Stopwatch.GetTimestamp();
            }

            isModified |= state.WasModified > StateModified.Unchanged;
            if (state.WasModified == StateModified.Unchanged || state.HasSideEffects)
                break;
        }

        _isTicking = false;
        _wakeUpTime = state.Fibers.Count == 0 ? DateTime.MaxValue : state.DidYieldUntil ?? Now;
        if (isModified)
            Store(state, merged);
    }

    /// <summary>Merges the new fibers into the state, and returns them.</summary>
    private Dictionary<string, StateMap> ResetFiberBurst(State state)
    {
        if (_newFibers.Count > 0)
            _machine.LogInfo?.Invoke($"[ SPAWN {string.Join(';', _newFibers.Keys)} ]", LogLevel.Fiber);
        var merged = _newFibers;
        _newFibers = [];
        foreach (var (id, data) in merged)
            MergeFiber(state, id, data);
        return merged;
    }

    private static void MergeFiber(State state, string id, StateMap data)
    {
        var fiber = state.Fibers.GetValueOrDefault(id) as StateMap;
        var before = fiber?.GetValueOrDefault(State.FiberProgramCounterKey) as string;
        if (data.TryGetValue(State.FiberWokenByKey, out var awaited))
        {
            // The fiber may wait for another event by now.
            if (fiber is null || !Equals(awaited, fiber.GetValueOrDefault(State.FiberDispatchEventKey)))
                return;
            data = new(data) { [State.FiberDispatchEventKey] = null };
            data.Remove(State.FiberWokenByKey);
        }

        StateMap changed = new(fiber ?? []);
        changed.Remove(State.FiberPriorityKey);
        foreach (var (key, value) in data)
            changed[key] = value;
        state.Fibers[id] = changed;
        state.DidModify(StateModified.FiberScope, State.FiberKey, id);
        WorkflowProgressEvent progress =
            new(id, before, changed.GetValueOrDefault(State.FiberProgramCounterKey) as string);
        if (!progress.IsIdentity)
            state.AddSideEffect(effects => effects.SendAnalyticsEvent(progress), requireTransaction: false);
    }

    /// <summary>Starts to store the state. This fails if another device has stored one since it was read.</summary>
    private void Store(State state, Dictionary<string, StateMap> merged)
    {
        var old = state.Sequence;
        _localVersion = StateVersion.GetNextSequentialIdentifier(old);
        state.Root[State.SequentialKey] = _localVersion;
        _machine.LogInfo?.Invoke($"Workflow syncing with backend {old} -> {_localVersion}", LogLevel.Transaction);
        var changes = state.DrainChanges();
        changes[State.SequentialKey] = _localVersion;
        changes["modified"] = Now.ToRoundTripString();
        var storing = Node.UpdateChildrenAsync(changes, State.SequentialKey, old);
        _ = storing.LogFailure("Workflow fiber invocation failed");
        _write = new(_localVersion, state.DrainEffects(), merged, storing);
    }

    /// <summary>Ends a write. If it has failed, the state has to be read again to find out what was stored.</summary>
    private VirtualMachineTransactionOutcome CompleteWrite(PendingWrite write)
    {
        _write = null;
        var outcome = write.Outcome;
        if (outcome == VirtualMachineTransactionOutcome.Commit)
        {
            _backoff = InitialBackoff;
            RunEffects(write);
            return outcome;
        }

        _machine.LogInfo?.Invoke($"Transaction error {write.Task.Exception}", LogLevel.Transaction);
        _machine.LogInfo?.Invoke(
            $"Workflow cycle {write.Sequence} aborted with {outcome}. Restarting.", LogLevel.Cycle);
        _failedWrite = write;
        _state = null;
        return outcome;
    }

    /// <summary>Executes the effects of a state that is stored now.</summary>
    private void RunEffects(PendingWrite write)
    {
        foreach (var effect in write.Effects)
        {
            try
            {
                effect(_machine.SideEffects);
            }
            catch (Exception error)
            {
                Log.Error(error);
            }
        }

        if (_state is not null)
            UpdateEventFiberCallbacks(_state);
    }

    private void UpdateEventFiberCallbacks(State fromState) =>
        _machine.EventFiberCallbacks = _waiting.FindTriggers(fromState);

    /// <summary>A state that is being stored.</summary>
    /// <param name="Merged">The fibers that are merged again if it fails.</param>
    private sealed record PendingWrite(
        string Sequence, IReadOnlyList<Action<IWorkflowEffectDelegate>> Effects, Dictionary<string, StateMap> Merged,
        Task Task)
    {
        public VirtualMachineTransactionOutcome Outcome => Task switch
        {
            { IsCompletedSuccessfully: true } => VirtualMachineTransactionOutcome.Commit,
            { IsCompleted: false } => VirtualMachineTransactionOutcome.Pending,
            { Exception.InnerException: CloudException { Code: CloudError.Aborted } } =>
                VirtualMachineTransactionOutcome.SequentialInconsistency,
            _ => VirtualMachineTransactionOutcome.WriteError,
        };
    }
}
