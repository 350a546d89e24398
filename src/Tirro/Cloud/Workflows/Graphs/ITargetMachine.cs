using Orvo.Workflow.Instructions;

namespace Orvo.Workflow;

/// <summary>A type of node, which compiles itself into steps.</summary>
public interface IMacro
{
    /// <summary>Adds the node's steps to the machine.</summary>
    /// <param name="name">The node's key in its graph.</param>
    void Emit(string name, ITargetMachine machine);
}

/// <summary>The scope in which a name is unique.</summary>
public enum WorkflowSymbolScope
{
    /// <summary>All workflows.</summary>
    Global,
    Workflow,
}

/// <summary>Receives the steps that nodes are compiled to. Learners' states refer to steps by their addresses, so a
/// graph always has to get the same ones.</summary>
public interface ITargetMachine
{
    /// <summary>The address of the node that is being compiled, as "workflow/node".</summary>
    string SourceMapAddress { get; }

    /// <summary>Returns a name that is unique in the scope.</summary>
    string GenSym(string baseName, WorkflowSymbolScope scope = WorkflowSymbolScope.Workflow);

    /// <summary>Adds the node's next step.</summary>
    void Append(string name, Instruction opcode);

    /// <summary>Adds the node's next step at a declared address.</summary>
    void AppendAt(string labelId, Instruction opcode);

    /// <summary>Declares an address within the node for a later step.</summary>
    string DeclareLabel(string qualifier);

    /// <summary>Lets an event start a run at this address.</summary>
    void AddTriggerEvent(string eventSpec, string labelId);
}
