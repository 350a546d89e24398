using System.Globalization;
using Orvo.Workflow.Instructions;

namespace Orvo.Workflow.V1;

/// <summary>Puts the fiber, which is this run of the workflow, into a group, whose fibers can be ended or merged
/// together.</summary>
internal sealed class SetGroup(NodeFields fields) : IMacro
{
    private readonly string? _groupId = fields.Text("groupId", "default");

    public void Emit(string name, ITargetMachine machine) => Emit(machine, _groupId);

    /// <summary>Puts the fiber into a group, unless the name is empty.</summary>
    public static void Emit(ITargetMachine machine, string? groupId) => Macro.Do(machine, "set_group", engine =>
    {
        if (engine.InterpolateString(groupId) is { Length: > 0 } group)
            engine.SetVariable("%" + State.FiberGroupKey, group);
    });
}

/// <summary>Ends the other fibers of the group.</summary>
internal sealed class CollapseGroup(NodeFields fields) : IMacro
{
    private readonly string? _groupId = fields.Text("groupId");

    public void Emit(string name, ITargetMachine machine)
    {
        if (!string.IsNullOrWhiteSpace(_groupId))
            SetGroup.Emit(machine, _groupId);
        Macro.Do(machine, "collapse_group", static engine => engine.Join(ExecutionJoinMode.Collapse));
    }
}

/// <summary>Waits until all fibers of the group have reached this node, and merges them into one.</summary>
internal sealed class MergeGroup(NodeFields fields) : IMacro
{
    private readonly string? _groupId = fields.Text("groupId");

    public void Emit(string name, ITargetMachine machine)
    {
        if (_groupId is not null)
            SetGroup.Emit(machine, _groupId);
        Macro.Do(machine, "merge_group", static engine => engine.Join(ExecutionJoinMode.Merge));
    }
}

/// <summary>Ends the other fibers of the workflow.</summary>
internal sealed class CollapseWorkflow : IMacro
{
    public void Emit(string name, ITargetMachine machine) =>
        Macro.Do(machine, "collapse", static engine => engine.Join(ExecutionJoinMode.CollapseAll));
}

/// <summary>Like <see cref="MergeGroup"/>, for the fiber's current group.</summary>
internal sealed class Join : IMacro
{
    public void Emit(string name, ITargetMachine machine) =>
        Macro.Append(machine, new MachineInstruction(static engine => engine.Join(ExecutionJoinMode.Merge)));
}

/// <summary>Waits for an event in a queue. Only the fiber with the highest priority gets it.</summary>
internal sealed class Park(NodeFields fields) : IMacro
{
    private const string QueueVariable = "%" + State.FiberQueueKey;
    private const string PriorityVariable = "%" + State.FiberQueuePriority;

    private readonly string? _queueId = fields.Text("queueId");
    private readonly int _priority = fields.Int("priority", 0);
    private readonly string? _dequeueEvent = fields.Text("dequeueEvent");

    public void Emit(string name, ITargetMachine machine)
    {
        Macro.Set(machine, QueueVariable, _queueId);
        Macro.Set(machine, PriorityVariable, _priority.ToString(CultureInfo.InvariantCulture));
        Macro.WaitForEvent(machine, _dequeueEvent);
        Macro.Set(machine, QueueVariable, "");
        Macro.Set(machine, PriorityVariable, "");
    }
}
