/*
 * Turns one node of a workflow graph into the macro that its "type" field names. ParseWorkflowNode
 * first compares the qualifier with the one namespace supported here, then looks up the type in a
 * table of factories, and passes the chosen factory the node wrapped in NodeFields. A mismatch in
 * either step ends in the same FormatException, which carries the qualifier and the node's JSON.
 */
namespace Orvo.Workflow.V1;

/// <summary>The types of nodes that a graph can contain. A graph with any other type is refused.</summary>
internal static class NodeTypes
{
    /// <summary>
    /// Compared exactly with the qualifier that the caller passes. If it differs, the node's type
    /// isn't even looked up.
    /// </summary>
    private const string Namespace = "Orvo.Workflow.V1";

    /// <summary>
    /// Keys are the type names as graphs spell them, including case, so renaming one makes stored
    /// graphs with the old name fail. For example, "Set" runs new Set(f), while "set" is refused.
    /// Each call creates a new macro. Factories that discard their argument belong to types whose
    /// fields are ignored.
    /// </summary>
    private static readonly Dictionary<string, Func<NodeFields, IMacro>> Types = new()
    {
        ["Halt"] = static _ => new Halt(),
        ["Set"] = static f => new Set(f),
        ["SetVariable"] = static f => new SetVariable(f),
        ["Filter"] = static f => new Filter(f),
        ["SubstringReplace"] = static f => new SubstringReplace(f),
        ["SetGroup"] = static f => new SetGroup(f),
        ["CollapseGroup"] = static f => new CollapseGroup(f),
        ["MergeGroup"] = static f => new MergeGroup(f),
        ["CollapseWorkflow"] = static _ => new CollapseWorkflow(),
        ["Join"] = static _ => new Join(),
        ["Fork"] = static f => new Fork(f),
        ["Park"] = static f => new Park(f),
        ["Wait"] = static f => new Wait(f),
        ["FrequencyCap"] = static f => new FrequencyCap(f),
        ["IntervalCap"] = static f => new IntervalCap(f),
        ["RepeatCap"] = static f => new RepeatCap(f),
        ["WaitForRepeat"] = static f => new WaitForRepeat(f),
        ["Throttle"] = static f => new Throttle(f),
        ["Accumulate"] = static f => new Accumulate(f),
        ["WaitForEvent"] = static f => new WaitForEvent(f),
        ["WaitForNextEvent"] = static f => new WaitForNextEvent(f),
        ["WaitForCondition"] = static f => new WaitForCondition(f),
        ["AppCondition"] = static f => new AppCondition(f),
        ["ReadConfiguration"] = static f => new ReadConfiguration(f),
        ["Toast"] = static f => new Toast(f),
        ["Popup"] = static f => new Popup(f),
        ["OpenUrl"] = static f => new OpenUrl(f),
        ["SendEvent"] = static f => new SendEvent(f),
        ["SetUserProperty"] = static f => new SetUserProperty(f),
        ["ExperimentAssign"] = static f => new ExperimentAssign(f),
        ["ExperimentActivate"] = static f => new ExperimentActivate(f),
        ["CloudTask"] = static f => new CloudTask(f),
        ["CloudMessage"] = static f => new CloudMessage(f),
    };

    /// <exception cref="FormatException">There is no such type, or a field has another kind of value.</exception>
    public static IMacro ParseWorkflowNode(JsonNode node, string typeQualifier) =>
        typeQualifier == Namespace && Types.TryGetValue(node["type"].AsText, out var create)
            ? create(new(node))
            : throw new FormatException($"Invalid workflow graph node [{typeQualifier}] {node.ToJson()}");
}
