namespace Orvo.Workflow;

/// <summary>Runs a new fiber, which is one run of a workflow, without storing it, as long as it needs only its own
/// variables. A short run then needs no write at all.</summary>
internal sealed class FiberLocalExecutionEngine(
    Dictionary<string, object?> fiberState, IReadOnlyDictionary<string, IWorkflowNode> programNodes,
    DateTime logicalTime) : IExecutionEngine
{
    private readonly Dictionary<string, object?> _fiberUpdates = [];

    /// <summary>Called after each step that leads to another one, with both addresses.</summary>
    public Action<string, string?>? OnFiberProgress { get; init; }

    public string FiberId => throw NotSupported();

    public string WorkflowId => throw NotSupported();

    public IReadOnlyDictionary<string, string?> FiberState => throw NotSupported();

    /// <summary>Executes one step. False if it was the last. If the step throws, its changes are dropped.</summary>
    /// <exception cref="NotSupportedException">The step needs more than the fiber.</exception>
    public bool TickFiber()
    {
        if (fiberState.GetValueOrDefault(State.FiberProgramCounterKey) is not string address
            || !programNodes.TryGetValue(address, out var node))
        {
            return false;
        }

        _fiberUpdates.Clear();
        _fiberUpdates[State.FiberPriorityKey] = null;
        node.Execute(this);
        foreach (var (key, value) in _fiberUpdates)
            fiberState[key] = value;
        var next = fiberState[State.FiberProgramCounterKey] as string;
        if (next != address)
            OnFiberProgress?.Invoke(address, next);
        return next is not null;
    }

    public string GetVariable(string variable)
    {
        var key = KeyOf(variable);
        return State.ToText(_fiberUpdates.TryGetValue(key, out var value) ? value : fiberState.GetValueOrDefault(key));
    }

    public void SetVariable(string variable, string? value) => _fiberUpdates[KeyOf(variable)] = value;

    public string DereferenceVariable(string variable) => VariableNames.Dereference(this, variable);

    public string InterpolateString(string? template) => VariableNames.Interpolate(this, template);

    public void Jump(
        string? destination, ExecutionJumpMode mode, IReadOnlyDictionary<string, string?>? newFiberVariables = null)
    {
        if (mode != ExecutionJumpMode.Jump)
            throw NotSupported();
        _fiberUpdates[State.FiberProgramCounterKey] = destination;
    }

    public DateTime GetLogicalTime(ExecutionSideEffects effects) => logicalTime;

    public void RequestExternalSideEffect(Action<IWorkflowEffectDelegate>? effect) => throw NotSupported();

    public void Yield(DateTime deadline) => throw NotSupported();

    public bool Join(ExecutionJoinMode mode) => throw NotSupported();

    public void SchedulePushMessage(DateTime timeToSend, string waitAddress, object? notification) =>
        throw NotSupported();

    public void ResetFiber(IReadOnlyDictionary<string, string?> state, string? spawnAs = null) => throw NotSupported();

    private static NotSupportedException NotSupported() => new("A fiber on its own can't do this.");

    private string KeyOf(string variable) =>
        DereferenceVariable(variable) is ['%', .. var name] ? VariableNames.ToKey(name) : throw NotSupported();
}
