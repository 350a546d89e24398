/*
 * Makes a fiber wait for events or for a comparison, by emitting instructions that keep their
 * progress in workflow variables. Names that start with "%" belong to one fiber, the others are
 * shared by the fibers of the workflow. WaitForEvent counts in a shared sum that separate fibers
 * increase, WaitForNextEvent counts down in a variable of its own, and WaitForCondition checks
 * again at intervals.
 */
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

    public void Emit(string name, ITargetMachine machine)
    {
        // The sum and the number of waiters are shared, while the target is the fiber's own, so
        // that fibers can wait for different totals of the same sum.
        var sum = machine.GenSym("accum");
        var waiters = machine.GenSym("ref");
        var target = "%" + machine.GenSym("accum_target");
        var done = machine.DeclareLabel("done");
        var bump = machine.DeclareLabel("bump");
        Macro.Do(machine, "set_thres", engine => engine.SetVariable(target, engine.InterpolateString(_threshold)));
        // Moves the target past what is already counted: with a threshold of 3 and a sum of 2 it
        // becomes 5, so three more events are needed. Otherwise the fiber needs just one more.
        if (_fromNow)
            Macro.Add(machine, target, engine => engine.GetVariable(sum));
        Macro.Add(machine, waiters, static _ => "1");
        // The fiber gets to the jump below only when this returns true, which is when the sum has
        // reached the target.
        Macro.Append(machine, new MachineInstruction(engine =>
            !new BinaryExpression(Opcode.NumberLt).IsTrueFor(engine.GetVariable(sum), engine.GetVariable(target))));
        Macro.Jump(machine, done, ExecutionJumpMode.Jump);

        // Each event starts a fiber of its own here.
        machine.AddTriggerEvent(_eventName, bump);
        Macro.Label(machine, bump);
        // Events that come while nobody waits add 0, so the next first waiter doesn't start with
        // old events.
        Macro.Add(machine, sum, engine => HasNoWaiters(engine, waiters) ? "0" : engine.InterpolateString(_accumulate));
        Macro.Jump(machine, null, ExecutionJumpMode.Jump);

        machine.AppendAt(done, new BinaryOperation(Opcode.NumberSubtract, waiters, static _ => "1"));
        Macro.Append(machine, new MachineInstruction(engine =>
        {
            engine.SetVariable(target, null);
            // The sum must survive while others wait, since their targets refer to it. The last
            // fiber to leave clears it.
            if (!HasNoWaiters(engine, waiters))
                return;
            engine.SetVariable(waiters, null);
            engine.SetVariable(sum, null);
        }));
    }

    /// <summary>
    /// The count is empty before the first waiter and after the cleanup, and "0" right after the
    /// last one has left.
    /// </summary>
    private static bool HasNoWaiters(IExecutionEngine engine, string waiters) =>
        engine.GetVariable(waiters) is "" or "0";
}

/// <summary>Waits until an event has occurred a number of times since this run of the workflow came here.</summary>
internal sealed class WaitForNextEvent(NodeFields fields) : IMacro
{
    private readonly string? _eventName = fields.Text("eventName");
    private readonly string _accumulate = fields.Text("accumulate", "1");
    private readonly string _threshold = fields.Text("threshold", "1");

    public void Emit(string name, ITargetMachine machine)
    {
        var missingEvents = "%" + machine.GenSym("counter");
        var loop = machine.DeclareLabel("loop");
        Macro.Append(machine, new MachineInstruction(
            engine => engine.SetVariable(missingEvents, engine.InterpolateString(_threshold))));
        // The wait comes before the comparison, so even a threshold of 0 takes one event. With a
        // threshold of 3 and steps of 2, the counter goes 3, 1, -1, and the fiber passes after two
        // events.
        Macro.Label(machine, loop);
        Macro.WaitForEvent(machine, _eventName);
        Macro.Append(machine, new BinaryOperation(
            Opcode.NumberSubtract, missingEvents, engine => engine.InterpolateString(_accumulate)));
        Macro.Branch(machine, Opcode.NumberGt, engine => engine.GetVariable(missingEvents), static _ => "0", loop);
        Macro.Append(machine, new MachineInstruction(engine => engine.SetVariable(missingEvents, null)));
    }
}

/// <summary>Waits until a comparison holds.</summary>
internal sealed class WaitForCondition(NodeFields fields) : IMacro
{
    private static readonly TimeSpan CheckInterval = TimeSpan.FromHours(1);

    private readonly string? _lhs = fields.Text("lhs");
    private readonly string? _rhs = fields.Text("rhs");
    private readonly BinaryExpression _condition = new(fields.Operation("condition"));

    public void Emit(string name, ITargetMachine machine) => Macro.Append(machine, new MachineInstruction(engine =>
    {
        if (_condition.IsTrueFor(engine.InterpolateString(_lhs), engine.InterpolateString(_rhs)))
            return true;
        // Returning false keeps the fiber at this instruction, so both sides are interpolated
        // again after the pause, with the values of that time.
        engine.Yield(engine.GetLogicalTime(ExecutionSideEffects.Idempotent) + CheckInterval);
        return false;
    }));
}
