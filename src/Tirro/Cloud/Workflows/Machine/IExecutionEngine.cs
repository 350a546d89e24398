namespace Orvo.Workflow;

/// <summary>Whether a jump moves the fiber itself, which is one run of a workflow, or starts another one.</summary>
public enum ExecutionJumpMode
{
    Jump,

    /// <summary>Starts a new fiber with a copy of this one's variables.</summary>
    Fork,

    /// <summary>Starts a new fiber without variables, in the same group.</summary>
    Spawn,

    /// <summary>Starts a new fiber with this one's variables, and removes them here.</summary>
    ForkAndDropEnvironment,
}

/// <summary>What happens to the other fibers when one arrives at a node that joins them.</summary>
public enum ExecutionJoinMode
{
    /// <summary>Ends all other fibers of the group.</summary>
    Collapse,

    /// <summary>Waits for all fibers of the group, and merges them into one.</summary>
    Merge,

    /// <summary>Ends all other fibers of the workflow.</summary>
    CollapseAll,
}

/// <summary>Whether a step could give another result when it is repeated.</summary>
public enum ExecutionSideEffects
{
    /// <summary>The result could differ, so the state is stored before any effect is executed.</summary>
    Unsafe,
    Idempotent,
}

/// <summary>What a step can do to its fiber. Names that begin with "@" are variables of the learner, those with "%" of
/// the fiber, and all others of the workflow.</summary>
public interface IExecutionEngine
{
    string FiberId { get; }

    string WorkflowId { get; }

    /// <summary>The fiber's variables.</summary>
    IReadOnlyDictionary<string, string?> FiberState { get; }

    void SetVariable(string variable, string? value);

    /// <summary>The variable's value, or "" if it isn't set.</summary>
    string GetVariable(string variable);

    /// <summary>Resolves the subscript in a variable's name.</summary>
    string DereferenceVariable(string variable);

    /// <summary>Queues an effect until the state is stored. Without an effect the state is only stored.</summary>
    void RequestExternalSideEffect(Action<IWorkflowEffectDelegate>? effect);

    /// <summary>Jumps to an address. Without one the fiber ends.</summary>
    void Jump(
        string? destination, ExecutionJumpMode mode, IReadOnlyDictionary<string, string?>? newFiberVariables = null);

    /// <summary>Lets the fiber sleep until this time, or until a variable changes.</summary>
    void Yield(DateTime deadline);

    /// <summary>The time of the current tick. If the step's result depends on it, pass <see
    /// cref="ExecutionSideEffects.Unsafe"/>: then the state is stored before any effect.</summary>
    DateTime GetLogicalTime(ExecutionSideEffects effects);

    /// <summary>Ends or merges other fibers. False while there are fibers to wait for.</summary>
    bool Join(ExecutionJoinMode mode);

    /// <summary>Replaces ${name} and ${name:default} by the variables' values.</summary>
    string InterpolateString(string? template);

    /// <summary>Schedules a message from the cloud, which is only sent if the fiber still waits at this
    /// address.</summary>
    void SchedulePushMessage(DateTime timeToSend, string waitAddress, object? notification);

    /// <summary>Sets variables of this fiber, or of the one with the id <paramref name="spawnAs"/>, which is created if
    /// needed. May be called long after the step, such as when a popup was answered.</summary>
    void ResetFiber(IReadOnlyDictionary<string, string?> state, string? spawnAs = null);
}

/// <summary>A step of a program.</summary>
public interface IWorkflowNode
{
    string? ContinueAddress { get; }

    void Execute(IExecutionEngine engine);
}
