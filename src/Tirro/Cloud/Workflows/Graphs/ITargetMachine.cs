using Orvo.Workflow.Instructions;

namespace Orvo.Workflow;

/// <summary>A node type: turns itself into steps.</summary>
public interface IMacro
{
    /// <param name="name">The node's key in its graph.</param>
    void Emit(string name, ITargetMachine tm);
}

/// <summary>Among whom a name is the only one of its kind.</summary>
public enum WorkflowSymbolScope
{
    /// <summary>All workflows.</summary>
    Global,
    Workflow,
}

/// <summary>What steps are written for. Learners' states name them by their addresses, so the same graph always gets
/// the same.</summary>
public interface ITargetMachine
{
    /// <summary>"workflow/node" for the node whose turn it is.</summary>
    string SourceMapAddress { get; }

    /// <summary>A name that nothing else there has.</summary>
    string GenSym(string baseName, WorkflowSymbolScope scope = WorkflowSymbolScope.Workflow);

    /// <summary>The next step of the node.</summary>
    void Append(string name, Instruction opcode);

    /// <summary>The next step, at a declared address.</summary>
    void AppendAt(string labelId, Instruction opcode);

    /// <summary>An address within the node, for a step that comes later.</summary>
    string DeclareLabel(string qualifier);

    /// <summary>Such an event starts a run at this address.</summary>
    void AddTriggerEvent(string eventSpec, string labelId);
}
