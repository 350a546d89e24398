/*
 * Carries out what a workflow node requests during one step, editing the maps in the shared State
 * and reporting changes through DidModify. Variable names are resolved first, then FindScope picks
 * the fiber's, the workflow's or the learner's map by the first character. A plain jump is itself
 * a variable write, to the fiber's program counter, while forks and joins add and remove entries
 * in state.Fibers. Effects are queued in the state, not run here. ResetFiber goes through the host
 * instead, as it may be called long after the step.
 */
using Orvo.Core.Extensions;
using Orvo.Core.Utility;

namespace Orvo.Workflow;

using LogLevel = WorkflowVirtualMachine.LogLevel;
using StateMap = Dictionary<string, object?>;

/// <summary>Executes one step of a fiber, which is one run of a workflow.</summary>
internal sealed class Fiber(
    WorkflowVirtualMachine host, State state, string fiberId, string workflowId, DateTime logicalTime)
    : IExecutionEngine
{
    /// <summary>Limits values, since a loop could make them grow without end.</summary>
    private const int MaxValueLength = 100_000;

    /// <summary>The number of characters of a name that become part of a new fiber's id.</summary>
    private const int MaxNameLength = 8;
    private const string NowVariable = "@datetime";

    /// <summary>
    /// Captured when the step begins, so that ResetFiber can tell later whether host.UserId has
    /// changed.
    /// </summary>
    private readonly string _userId = host.UserId;

    /// <summary>Whether the step has jumped to another one, or to itself.</summary>
    public bool HasJumped { get; private set; }

    /// <summary>Whether the fiber waits until a certain time.</summary>
    public bool HasYielded { get; private set; }

    public string FiberId => fiberId;

    public string WorkflowId => workflowId;

    public IReadOnlyDictionary<string, string?> FiberState =>
        Variables.ToDictionary(static v => v.Key, static v => v.Value is null ? null : State.ToText(v.Value));

    /// <summary>
    /// Looked up on each use, because ForkAndDropEnvironment replaces the fiber's map. A fiber that
    /// is gone reads as an empty map that isn't part of the state.
    /// </summary>
    private StateMap Variables => state.Get(State.FiberKey, fiberId) ?? [];

    public string GetVariable(string variable)
    {
        // Goes through GetLogicalTime so that reading the clock marks the step as unsafe to
        // repeat.
        if (variable == NowVariable)
            return GetLogicalTime(ExecutionSideEffects.Unsafe).ToRoundTripString();
        if (GetBuiltInVariable(variable) is { } builtIn)
            return builtIn;
        var name = DereferenceVariable(variable);
        var (scope, key, _) = FindScope(name);
        // A stored value wins, even a null one. The host's user id is used only while the key is
        // absent.
        return scope.TryGetValue(key, out var value) ? State.ToText(value)
            : name == "@private_user_id" ? host.UserId
            : "";
    }

    public void SetVariable(string variable, string? value)
    {
        if (variable == NowVariable || GetBuiltInVariable(variable) is not null)
            return;
        // Checked before anything is changed. Exactly 100,000 characters still pass.
        if (value?.Length > MaxValueLength)
            throw new InvalidOperationException($"The value of \"{variable}\" is too long.");
        var name = DereferenceVariable(variable);
        var (scope, key, modified) = FindScope(name);
        var before = scope.GetValueOrDefault(key);
        // An equal text causes no write, log line or tracking. Setting an absent key to null does
        // count as a change.
        if (scope.ContainsKey(key) && (before is null ? value is null : State.ToText(before) == value))
            return;
        scope[key] = value;
        host.LogInfo?.Invoke($"{fiberId}: {name} = {State.StateToString(value)}", LogLevel.Instruction);
        if (modified == StateModified.FiberScope)
        {
            state.DidModify(modified, State.FiberKey, fiberId);
            return;
        }

        if (modified == StateModified.GlobalScope)
            state.DidModify(modified, State.GlobalKey, key);
        else
            state.DidModify(modified, State.FlowKey, workflowId, key);
        host.Track(
            modified == StateModified.GlobalScope ? name[1..] : "$" + name,
            new() { ["value"] = value, ["old_value"] = before is null ? null : State.ToText(before) }, logicalTime);
    }

    public string DereferenceVariable(string variable) => VariableNames.Dereference(this, variable);

    public string InterpolateString(string? template) => VariableNames.Interpolate(this, template);

    public void RequestExternalSideEffect(Action<IWorkflowEffectDelegate>? effect)
    {
        host.StepLimiter.CountEffect();
        state.AddSideEffect(
            effect is null ? null : host.StepLimiter.AttributeToCurrentCascade(effect), requireTransaction: true);
    }

    public void Jump(
        string? destination, ExecutionJumpMode mode, IReadOnlyDictionary<string, string?>? newFiberVariables = null)
    {
        if (mode == ExecutionJumpMode.Jump)
        {
            // The "%" makes FindScope choose the fiber's own map. A jump to the current address
            // changes no value there, so HasJumped is the only sign of it.
            SetVariable("%" + State.FiberProgramCounterKey, destination);
            HasJumped = true;
            return;
        }

        // Must come before the variables are dropped, since StartFiber copies them. Without a
        // destination no fiber starts, but ForkAndDropEnvironment still clears this one.
        if (destination is not null)
            StartFiber(destination, mode, newFiberVariables);
        if (mode != ExecutionJumpMode.ForkAndDropEnvironment)
            return;
        var variables = Variables;
        // Keeps the address, so the fiber stays where it is, and the group, so that Join still
        // finds it among its siblings.
        state.Fibers[fiberId] = variables
            .Where(static v => v.Key is State.FiberProgramCounterKey or State.FiberGroupKey)
            .ToDictionary();
        state.DidModify(StateModified.FiberScope, State.FiberKey, fiberId);
    }

    public void Yield(DateTime deadline)
    {
        // A deadline that equals the logical time has already passed: the fiber doesn't sleep and
        // HasYielded stays false.
        if (deadline <= logicalTime)
            return;
        Variables[State.FiberPriorityKey] = WorkflowVirtualMachine.ToPriority(deadline);
        state.YieldUntil(deadline);
        HasYielded = true;
    }

    public DateTime GetLogicalTime(ExecutionSideEffects effects)
    {
        // Added to the state directly, so unlike RequestExternalSideEffect it doesn't count as an
        // effect in the step limiter.
        if (effects == ExecutionSideEffects.Unsafe)
            state.AddSideEffect(null, requireTransaction: true);
        return logicalTime;
    }

    public bool Join(ExecutionJoinMode mode)
    {
        var group = GroupOf(Variables);
        // The slash keeps similar ids apart: for "quiz", "quiz/start" matches but "quiz2/start"
        // doesn't. The result is copied to a list because RemoveFiber changes state.Fibers during
        // the loops below.
        var siblings = state.Fibers.Where(f => f.Value is StateMap map && (mode == ExecutionJoinMode.CollapseAll
            ? AddressOf(map)?.StartsWith(workflowId + "/", StringComparison.Ordinal) == true
            : GroupOf(map) == group)).Select(static f => f.Key).ToList();
        if (mode is ExecutionJoinMode.Collapse or ExecutionJoinMode.CollapseAll)
        {
            foreach (var other in siblings.Where(id => id != fiberId))
                RemoveFiber(other);
            return true;
        }

        if (mode != ExecutionJoinMode.Merge)
            throw new ArgumentOutOfRangeException(nameof(mode), mode, "Unknown join mode");
        if (siblings is [var only] && only == fiberId)
            return true;
        var here = AddressOf(Variables);
        // Ordering by id makes the same fiber survive whichever one executes the join. If a, b and
        // c wait here with x = 1, 2 and 3, a ends up with x = 3, and b and c are removed, even if
        // one of them is executing.
        var arrived = siblings.Where(id => AddressOf(MapOf(id)) == here).Order(StringComparer.Ordinal).ToList();
        foreach (var other in arrived.Skip(1))
        {
            foreach (var (key, value) in MapOf(other))
                MapOf(arrived[0])[key] = value;
            state.DidModify(StateModified.WorkflowScope, State.FiberKey, arrived[0]);
            RemoveFiber(other);
        }

        // False even when the last fibers have just been merged. The survivor gets true when it
        // executes the join again and finds itself alone in the group.
        return false;
    }

    public void SchedulePushMessage(DateTime timeToSend, string waitAddress, object? notification) =>
        host.SchedulePushMessage(timeToSend, fiberId, waitAddress, notification);

    /// <summary>Changes the stored fiber. Ignored if another learner has signed in meanwhile.</summary>
    public void ResetFiber(IReadOnlyDictionary<string, string?> changed, string? spawnAs = null)
    {
        if (host.UserId == _userId)
        {
            host.ResetFiber(
                spawnAs ?? fiberId, changed.ToDictionary(static v => v.Key, static object? (v) => v.Value));
        }
    }

    private static string? AddressOf(StateMap fiber) => fiber.GetValueOrDefault(State.FiberProgramCounterKey) as string;

    private static string GroupOf(StateMap fiber) => State.ToText(fiber.GetValueOrDefault(State.FiberGroupKey));

    private StateMap MapOf(string id) => state.Get(State.FiberKey, id) ?? [];

    private (StateMap Scope, string Key, StateModified Modified) FindScope(string name) => name is ['%' or '@', ..]
        ? name[0] == '%'
            ? (Variables, VariableNames.ToKey(name[1..]), StateModified.FiberScope)
            : (state.Get(State.GlobalKey) ?? [], VariableNames.ToKey(name[1..]), StateModified.GlobalScope)
        : (state.Get(State.FlowKey, workflowId) ?? [], VariableNames.ToKey(name), StateModified.WorkflowScope);

    /// <summary>
    /// Null means that the name isn't built in. SetVariable uses this too, to ignore writes to
    /// these names.
    /// </summary>
    private static string? GetBuiltInVariable(string name) => name switch
    {
        "@app_name" => Stage.Running.Host.Program.Name,
        "@app_version" => Stage.Running.Host.Program.Version,
        "@app_os" => Stage.Running.Host.Device.System,
        "@app_device" => Stage.Running.Host.Device.Model,
        "@app_platform" => Stage.Running.Host.Device.Platform,
        _ => null,
    };

    private void StartFiber(
        string destination, ExecutionJumpMode mode, IReadOnlyDictionary<string, string?>? newFiberVariables)
    {
        // A copy, so that the two fibers' variables change independently from here on.
        StateMap newFiber = mode == ExecutionJumpMode.Spawn
            ? new() { [State.FiberGroupKey] = GroupOf(Variables) }
            : new(Variables);
        var name = $"{fiberId}-{destination.Split('/')[^1]}";
        foreach (var (key, value) in newFiberVariables ?? new Dictionary<string, string?>())
        {
            // The name shapes the new id and is also stored as a variable below.
            if (key == State.FiberNameKey)
                name = value ?? "";
            newFiber[key] = value;
        }

        // Set after the passed variables, so they can't override the destination.
        newFiber[State.FiberProgramCounterKey] = destination;
        // Cut before encoding, so an escape sequence is never split, though the result may exceed
        // eight characters. A fork named "reminder-7" gets an id that starts with
        // "Fork-reminder_".
        var prefix = VariableNames.PercentEncode(name[..Math.Min(MaxNameLength, name.Length)]);
        var id = $"{mode}-{prefix}_{UniqueIdentifier.Generate()}";
        host.StepLimiter.JoinCascade(id, host.StepLimiter.CurrentCascade);
        state.RecordAddress(id);
        state.Fibers[id] = newFiber;
        state.DidModify(StateModified.FiberScope, State.FiberKey, id);
    }

    private void RemoveFiber(string other)
    {
        // Comes before the removal, while the fiber's address can still be looked up.
        state.RecordAddress(other);
        state.Fibers.Remove(other);
        state.DidModify(StateModified.WorkflowScope, State.FiberKey, other);
    }
}
