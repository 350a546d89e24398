using Orvo.Workflow.Instructions;

namespace Orvo.Workflow.V1;

/// <summary>Waits until an event has occurred a number of times. All runs of the workflow (fibers) share the
/// count.</summary>
internal sealed class WaitForEvent(NodeFields fields) : IMacro
{
    private readonly string _eventName = fields.Text("eventName", "");
    private readonly string _accumulate = fields.Text("accumulate", "1");
    private readonly string _threshold = fields.Text("threshold", "1");

    /// <summary>Whether only events count that occur while the fiber waits.</summary>
    private readonly bool _fromNow = fields.Bool("fromNow");

    public void Emit(string name, ITargetMachine tm)
    {
        var sum = tm.GenSym("accum");
        var waiters = tm.GenSym("ref");
        var target = "%" + tm.GenSym("accum_target");
        var done = tm.DeclareLabel("done");
        var bump = tm.DeclareLabel("bump");
        Macro.Do(tm, "set_thres", engine => engine.SetVariable(target, engine.InterpolateString(_threshold)));
        if (_fromNow)
            Macro.Add(tm, target, engine => engine.GetVariable(sum));
        Macro.Add(tm, waiters, static _ => "1");
        Macro.Append(tm, new MachineInstruction(engine =>
            !new BinaryExpression(Opcode.NumberLt).IsTrueFor(engine.GetVariable(sum), engine.GetVariable(target))));
        Macro.Jump(tm, done, ExecutionJumpMode.Jump);

        // Each event starts a fiber of its own here.
        tm.AddTriggerEvent(_eventName, bump);
        Macro.Label(tm, bump);
        Macro.Add(tm, sum, engine => HasNone(engine, waiters) ? "0" : engine.InterpolateString(_accumulate));
        Macro.Jump(tm, null, ExecutionJumpMode.Jump);

        tm.AppendAt(done, new BinaryOperation(Opcode.NumberSubtract, waiters, static _ => "1"));
        Macro.Append(tm, new MachineInstruction(engine =>
        {
            engine.SetVariable(target, null);
            if (!HasNone(engine, waiters))
                return;
            engine.SetVariable(waiters, null);
            engine.SetVariable(sum, null);
        }));
    }

    private static bool HasNone(IExecutionEngine engine, string waiters) => engine.GetVariable(waiters) is "" or "0";
}

/// <summary>Waits until an event has occurred a number of times since this run of the workflow came here.</summary>
internal sealed class WaitForNextEvent(NodeFields fields) : IMacro
{
    private readonly string? _eventName = fields.Text("eventName");
    private readonly string _accumulate = fields.Text("accumulate", "1");
    private readonly string _threshold = fields.Text("threshold", "1");

    public void Emit(string name, ITargetMachine tm)
    {
        var missing = "%" + tm.GenSym("counter");
        var loop = tm.DeclareLabel("loop");
        Macro.Append(tm, new MachineInstruction(
            engine => engine.SetVariable(missing, engine.InterpolateString(_threshold))));
        Macro.Label(tm, loop);
        Macro.WaitForEvent(tm, _eventName);
        Macro.Append(tm, new BinaryOperation(
            Opcode.NumberSubtract, missing, engine => engine.InterpolateString(_accumulate)));
        Macro.Branch(tm, Opcode.NumberGt, engine => engine.GetVariable(missing), static _ => "0", loop);
        Macro.Append(tm, new MachineInstruction(engine => engine.SetVariable(missing, null)));
    }
}

/// <summary>Waits until a comparison holds.</summary>
internal sealed class WaitForCondition(NodeFields fields) : IMacro
{
    private static readonly TimeSpan CheckInterval = TimeSpan.FromHours(1);

    private readonly string? _lhs = fields.Text("lhs");
    private readonly string? _rhs = fields.Text("rhs");
    private readonly BinaryExpression _condition = new(fields.Operation("condition"));

    public void Emit(string name, ITargetMachine tm) => Macro.Append(tm, new MachineInstruction(engine =>
    {
        if (_condition.IsTrueFor(engine.InterpolateString(_lhs), engine.InterpolateString(_rhs)))
            return true;
        engine.Yield(engine.GetLogicalTime(ExecutionSideEffects.Idempotent) + CheckInterval);
        return false;
    }));
}
