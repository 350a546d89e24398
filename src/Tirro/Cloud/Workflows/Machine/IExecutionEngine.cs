namespace Orvo.Workflow;

public enum ExecutionJumpMode
{
    Jump,

    /// <summary>A new fiber with all that this one knows.</summary>
    Fork,

    /// <summary>A new fiber that only belongs to the same group.</summary>
    Spawn,

    /// <summary>The new fiber takes everything along.</summary>
    ForkAndDropEnvironment,
}

public enum ExecutionJoinMode
{
    /// <summary>Ends the others of the group.</summary>
    Collapse,

    /// <summary>Makes one of the group, when all have come.</summary>
    Merge,

    /// <summary>Ends the others of the workflow.</summary>
    CollapseAll,
}

/// <summary>Whether what is read may be read again with another result.</summary>
public enum ExecutionSideEffects
{
    Unsafe,
    Idempotent,
}

/// <summary>What a step can do for the fiber that it runs for. Names that begin with "@" belong to the learner, with
/// "%" to the fiber, and all others to the workflow.</summary>
public interface IExecutionEngine
{
    string FiberId { get; }

    string WorkflowId { get; }

    IReadOnlyDictionary<string, string?> FiberState { get; }

    void SetVariable(string variable, string? value);

    /// <summary>Empty where there is none.</summary>
    string GetVariable(string variable);

    /// <summary>The full name of a variable with a subscript.</summary>
    string DereferenceVariable(string variable);

    /// <summary>Happens once the state that led to it is stored. Without an effect it only asks for the state to be
    /// stored.</summary>
    void RequestExternalSideEffect(Action<IWorkflowEffectDelegate>? effect);

    /// <summary>Without a destination the fiber ends.</summary>
    void Jump(
        string? destination, ExecutionJumpMode mode, IReadOnlyDictionary<string, string?>? newFiberVariables = null);

    void Yield(DateTime deadline);

    DateTime GetLogicalTime(ExecutionSideEffects effects);

    /// <summary>False while there are others to wait for.</summary>
    bool Join(ExecutionJoinMode mode);

    /// <summary>Puts the values of variables in the place of ${name} and ${name:default}.</summary>
    string InterpolateString(string? template);

    void SchedulePushMessage(DateTime timeToSend, string waitAddress, object? notification);

    /// <summary>Writes into this fiber, or into the one with that id, from outside of a tick.</summary>
    void ResetFiber(IReadOnlyDictionary<string, string?> state, string? spawnAs = null);
}

/// <summary>A step of a program as the machine sees it.</summary>
public interface IWorkflowNode
{
    string? ContinueAddress { get; }

    void Execute(IExecutionEngine engine);
}
