using Modules.Init;
using Modules.Scheduler;
using Orvo.Core.Extensions;
using Orvo.Workflow.Instructions;

namespace Orvo.Workflow.V1;

/// <summary>Schedules a task in the cloud, and waits until its time has passed. If this run of the workflow has ended
/// or moved on by then, the cloud drops the task.</summary>
internal sealed class CloudTask(NodeFields fields) : IMacro
{
    /// <summary>How long this run of the workflow waits beyond the deadline, since the cloud may act late.</summary>
    private static readonly TimeSpan GracePeriod = TimeSpan.FromMinutes(15);

    private readonly Deadline _deadline = new(fields);
    private readonly IReadOnlyDictionary<string, string?> _task =
        fields.Texts("Task") ?? new Dictionary<string, string?>();

    public void Emit(string name, ITargetMachine machine) =>
        EmitWait(machine, _deadline, GracePeriod, (engine, deadline, label) =>
        {
            GenericTask task = new(_task.ToDictionary(static t => t.Key, t => engine.InterpolateString(t.Value)));
            var variable = $"{State.FiberKey}/{engine.FiberId}/{State.FiberProgramCounterKey}";
            engine.RequestExternalSideEffect(_ => Schedule(deadline, task, variable, label).LogErrors());
        });

    /// <summary>Schedules something for the deadline, and waits until shortly after it, when it should have
    /// happened.</summary>
    public static void EmitWait(
        ITargetMachine machine, Deadline target, TimeSpan grace, Action<IExecutionEngine, DateTime, string> schedule)
    {
        var deadline = "%" + machine.GenSym("deadline");
        var wait = machine.DeclareLabel("wait");
        Macro.Do(machine, "set_deadline", engine => target.ComputeDeadline(engine, deadline));
        Macro.Do(
            machine, "schedule_fcm",
            engine => schedule(engine, Instruction.ToDate(engine.GetVariable(deadline)), wait));
        machine.AppendAt(wait, new WaitUntil(
            engine => (Instruction.ToDate(engine.GetVariable(deadline)) + grace).ToRoundTripString()));
    }

    private static async Task Schedule(
        DateTime deadline, GenericTask taskParams, string variablePath, string variableValue)
    {
        var scheduler = await ServiceManager.Get<IScheduler>();
        var id = await scheduler.Add(
            deadline, taskParams, scheduler.CheckWorkflowVariable(variablePath, variableValue));
        Log.Message($"[Scheduler] Created task {id}");
    }
}

/// <summary>Schedules a message from the cloud, like <see cref="CloudTask"/>.</summary>
internal sealed class CloudMessage(NodeFields fields) : IMacro
{
    private static readonly TimeSpan GracePeriod = TimeSpan.FromMinutes(1);

    private readonly Deadline _deadline = new(fields);
    private readonly JsonNode _notification = JsonNode.Object(
        (fields.Map("notification") ?? []).Select(static n => (n.Key, n.Value)));

    public void Emit(string name, ITargetMachine machine) => CloudTask.EmitWait(
        machine, _deadline, GracePeriod, (engine, deadline, label) => engine.RequestExternalSideEffect(
            _ => engine.SchedulePushMessage(deadline, label, _notification)));
}
