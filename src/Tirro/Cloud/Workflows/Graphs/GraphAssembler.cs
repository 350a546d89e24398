/*
 * Turns each node of a graph into a chain of steps, linked by addresses instead of references. The
 * static Assemble sets the current node's address and lets its macro emit; the macro calls back
 * into Append, AppendAt and DeclareLabel, which name each step and link it to the one before.
 * SourceMapAddress and the implicit predecessor are the state shared by these calls, so nodes are
 * compiled strictly one after the other.
 */
using Orvo.Workflow.Instructions;
using Orvo.Workflow.V1;

namespace Orvo.Workflow;

/// <summary>Compiles the published graph of a workflow into steps, and into triggers: the events that start
/// it.</summary>
public sealed class GraphAssembler : ITargetMachine
{
    private readonly string _workflowId;
    private readonly Dictionary<string, IWorkflowNode> _programNodes = [];
    private readonly List<EventTrigger> _triggers = [];
    /// <summary>
    /// The caller's own set, not a copy: names made in the global scope are added to it, and so are
    /// taken for the next workflow that is assembled with it.
    /// </summary>
    private readonly HashSet<string> _uniqueNamesGlobal;
    private readonly HashSet<string> _uniqueNamesWorkflow = [];

    /// <summary>The node's last step so far, which continues with the next one that is added.</summary>
    private Instruction? _implicitPredecessor;

    private GraphAssembler(string workflowId, HashSet<string> uniqueNamesGlobal)
    {
        _workflowId = workflowId;
        SourceMapAddress = workflowId;
        _uniqueNamesGlobal = uniqueNamesGlobal;
    }

    public string SourceMapAddress { get; private set; }

    /// <summary>Compiles a graph. Its nodes are in the order of their keys, in which the cloud delivers them.</summary>
    /// <param name="uniqueNamesGlobal">The names that other workflows use.</param>
    /// <exception cref="Exception">The graph can't be understood.</exception>
    public static WorkflowProgram Assemble(string workflowId, JsonNode graph, HashSet<string> uniqueNamesGlobal)
    {
        GraphAssembler assembler = new(workflowId, uniqueNamesGlobal);
        var types = graph["namespace"] is { Kind: JsonKind.Text } namespaceNode
            ? namespaceNode.AsText
            : throw new FormatException($"The graph of {workflowId} has no namespace.");
        foreach (var (key, node) in graph["workflow"].Members)
            assembler.Assemble(key, types, node);
        foreach (var (pattern, node) in graph["trigger"].Members)
            assembler.AddTrigger(pattern, $"{workflowId}/{node.AsText}");
        return new()
        {
            Id = workflowId,
            Deploy = WorkflowDeployment.FromJson(graph["deploy"]),
            ProgramNodes = assembler._programNodes,
            Triggers = assembler._triggers,
        };
    }

    /// <summary>
    /// Takes the lowest free number, so the result depends on the order of calls: the second
    /// "w/a/wait" becomes "w/a/wait§2". Emitting another step of that name earlier would shift the
    /// numbers, and with them the addresses that fibers have stored.
    /// </summary>
    public string GenSym(string baseName, WorkflowSymbolScope scope = WorkflowSymbolScope.Workflow)
    {
        var usedNames = scope switch
        {
            WorkflowSymbolScope.Global => _uniqueNamesGlobal,
            WorkflowSymbolScope.Workflow => _uniqueNamesWorkflow,
            _ => throw new ArgumentOutOfRangeException(nameof(scope), scope, "Unknown scope"),
        };
        for (var n = 1; ; n++)
        {
            if ($"{baseName}§{n}" is var name && usedNames.Add(name))
                return name;
        }
    }

    public string DeclareLabel(string qualifier) => GenSym($"{SourceMapAddress}/{qualifier}");

    /// <summary>
    /// A node's first step gets the bare address, such as "w/a/", which triggers, forks and other
    /// nodes can target without knowing its name. Later steps get a numbered one, such as
    /// "w/a/wait§1".
    /// </summary>
    public void Append(string name, Instruction opcode) =>
        AppendAt(_implicitPredecessor is null ? SourceMapAddress + "/" : DeclareLabel(name), opcode);

    /// <summary>
    /// Linking comes first, while the predecessor is still the previous step. An address that is
    /// already taken throws an ArgumentException, since two steps can't share one.
    /// </summary>
    public void AppendAt(string labelId, Instruction opcode)
    {
        _implicitPredecessor?.ContinueAddress = labelId;
        _programNodes.Add(labelId, opcode);
        _implicitPredecessor = opcode;
    }

    public void AddTriggerEvent(string eventSpec, string labelId)
    {
        EventTrigger trigger = new(eventSpec, labelId);
        if (!_triggers.Contains(trigger))
            _triggers.Add(trigger);
    }

    /// <summary>Lets an event start a run at this node.</summary>
    private void AddTrigger(string pattern, string nodeAddress) => AddTriggerEvent(pattern, nodeAddress + "/");

    private void Assemble(string key, string types, JsonNode node)
    {
        SourceMapAddress = $"{_workflowId}/{key}";
        // Without this reset, the last step of the previous node would run on into this one, and
        // this node's first step would not get the bare address.
        _implicitPredecessor = null;
        var macro = NodeTypes.ParseWorkflowNode(node, types);
        if (node["trigger"] is { Exists: true } trigger)
            AddTrigger(trigger.AsText, SourceMapAddress);
        foreach (var otherTrigger in node["_triggers"].Items.Where(static t => !t.IsNull))
            AddTrigger(otherTrigger.AsText, SourceMapAddress);
        // Emitted before the macro, so this step takes the node's bare address and the label is
        // set before the node does its work. Adding or removing a label thus changes the address
        // of the macro's first step.
        if (node["tov"]["name"] is { Exists: true } label)
            Macro.Set(this, "%" + State.FiberNodeLAbel, label.AsText);
        macro.Emit(key, this);
        // Forks follow the macro's own steps, so they start only when the fiber gets past these.
        foreach (var fork in node["_fork"].Items.Where(static f => !f.IsNull))
        {
            var target = $"{_workflowId}/{fork.AsText}/";
            Macro.Do(this, "fork", engine => engine.Jump(target, ExecutionJumpMode.Fork));
        }

        // Links whichever step was added last, including a fork. Only the address is stored, so
        // the next node may come later in the graph.
        if (node["next"] is { Exists: true } next)
            _implicitPredecessor?.ContinueAddress = $"{_workflowId}/{next.AsText}/";
    }
}
