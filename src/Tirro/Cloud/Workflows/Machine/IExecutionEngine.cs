namespace Orvo.Workflow;

public enum ExecutionJumpMode
{
    Jump,

    /// A new fiber with all that this one knows.
    Fork,

    /// A new fiber that only belongs to the same group.
    Spawn,

    /// The new fiber takes everything along.
    ForkAndDropEnvironment,
}

public enum ExecutionJoinMode
{
    /// Ends the others of the group.
    Collapse,

    /// Makes one of the group, when all have come.
    Merge,

    /// Ends the others of the workflow.
    CollapseAll,
}

/// Whether what is read may be read again with another result.
public enum ExecutionSideEffects
{
    Unsafe,
    Idempotent,
}

/// What a step can do for the fiber that it runs for. Names that begin with "@" belong to the learner, with "%" to the
/// fiber, and all others to the workflow.
public interface IExecutionEngine
{
    string FiberId { get; }

    string WorkflowId { get; }

    IReadOnlyDictionary<string, string?> FiberState { get; }

    void SetVariable(string variable, string? value);

    /// Empty where there is none.
    string GetVariable(string variable);

    /// The full name of a variable with a subscript.
    string DereferenceVariable(string variable);

    /// Happens once the state that led to it is stored. Without an effect it only asks for the state to be stored.
    void RequestExternalSideEffect(Action<IWorkflowEffectDelegate>? effect);

    /// Without a destination the fiber ends.
    void Jump(
        string? destination, ExecutionJumpMode mode, IReadOnlyDictionary<string, string?>? newFiberVariables = null);

    void Yield(DateTime deadline);

    DateTime GetLogicalTime(ExecutionSideEffects effects);

    /// False while there are others to wait for.
    bool Join(ExecutionJoinMode mode);

    /// Puts the values of variables in the place of ${name} and ${name:default}.
    string InterpolateString(string? template);

    void SchedulePushMessage(DateTime timeToSend, string waitAddress, object? notification);

    /// Writes into this fiber, or into the one with that id, from outside of a tick.
    void ResetFiber(IReadOnlyDictionary<string, string?> state, string? spawnAs = null);
}

/// A step of a program as the machine sees it.
public interface IWorkflowNode
{
    string? ContinueAddress { get; }

    void Execute(IExecutionEngine engine);
}
