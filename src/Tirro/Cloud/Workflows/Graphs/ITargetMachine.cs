using Orvo.Workflow.Instructions;

namespace Orvo.Workflow;

/// A node type: turns itself into steps.
public interface IMacro
{
    /// <param name="name">The node's key in its graph.</param>
    void Emit(string name, ITargetMachine tm);
}

/// Among whom a name is the only one of its kind.
public enum WorkflowSymbolScope
{
    /// All workflows.
    Global,
    Workflow,
}

/// What steps are written for. Learners' states name them by their addresses, so the same graph always gets the same.
public interface ITargetMachine
{
    /// "workflow/node" for the node whose turn it is.
    string SourceMapAddress { get; }

    /// A name that nothing else there has.
    string GenSym(string baseName, WorkflowSymbolScope scope = WorkflowSymbolScope.Workflow);

    /// The next step of the node.
    void Append(string name, Instruction opcode);

    /// The next step, at a declared address.
    void AppendAt(string labelId, Instruction opcode);

    /// An address within the node, for a step that comes later.
    string DeclareLabel(string qualifier);

    /// Such an event starts a run at this address.
    void AddTriggerEvent(string eventSpec, string labelId);
}
