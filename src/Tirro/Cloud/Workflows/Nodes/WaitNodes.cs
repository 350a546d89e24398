using Orvo.Core.Extensions;
using Orvo.Workflow.Instructions;

namespace Orvo.Workflow.V1;

/// <summary>Waits until a certain time.</summary>
internal sealed class Wait(NodeFields fields) : IMacro
{
    private readonly Deadline _deadline = new(fields);

    public void Emit(string name, ITargetMachine machine)
    {
        var deadline = "%" + machine.GenSym(name + " deadline");
        Macro.Do(machine, "set_deadline", engine => _deadline.ComputeDeadline(engine, deadline));
        Macro.WaitUntil(machine, engine => engine.GetVariable(deadline));
    }
}

/// <summary>Lets a fiber, which is one run of a workflow, pass if the number of visits in a window of time lies between
/// two limits. Otherwise it ends.</summary>
internal sealed class FrequencyCap(NodeFields fields) : IMacro
{
    private const string ExpiryVariable = "%counter_expires";

    private readonly Deadline _deadline = new(fields);
    private readonly string _minimum = $"{fields.Int("minimum", int.MinValue)}";
    private readonly string _maximum = $"{fields.Int("maximum", int.MaxValue)}";

    public void Emit(string name, ITargetMachine machine)
    {
        var counter = machine.GenSym(name + " counter");
        var ownCounter = "%" + machine.GenSym(name + " local_counter");
        Macro.Add(machine, counter, static _ => "1");
        // Keep the count of this visit, since other runs may change it before the comparison.
        Macro.Do(machine, "grab_counter", engine => engine.SetVariable(ownCounter, engine.GetVariable(counter)));
        Macro.OnThread(machine, ExecutionJumpMode.Spawn, () =>
        {
            Detach(machine);
            Macro.Do(machine, "expire_deadline", engine => _deadline.ComputeDeadline(engine, ExpiryVariable));
            Macro.WaitUntil(machine, static engine => engine.GetVariable(ExpiryVariable));
            Macro.Add(machine, counter, static _ => "-1");
        });
        Macro.Branch(machine, Opcode.NumberGt, engine => engine.GetVariable(ownCounter), _ => _maximum, null);
        Macro.Branch(machine, Opcode.NumberLt, engine => engine.GetVariable(ownCounter), _ => _minimum, null);
    }

    /// <summary>Takes the fiber that waits for the end of the window out of the group, so that it doesn't end with the
    /// others.</summary>
    public static void Detach(ITargetMachine machine) =>
        Macro.Do(machine, "detach", static engine => engine.SetVariable("%" + State.FiberGroupKey, ""));
}

/// <summary>Lets one run of the workflow pass, and ends all others that come until a certain time.</summary>
internal sealed class IntervalCap(NodeFields fields) : IMacro
{
    private readonly Deadline _deadline = new(fields);

    public void Emit(string name, ITargetMachine machine)
    {
        var blockedUntil = machine.GenSym(name + " block_until");
        var ownDeadline = "%" + machine.GenSym(name + " block_until_local");
        // Keep the time as it is now, since other runs may change it before the comparison.
        Macro.Do(machine, "grab_deadline", engine => engine.SetVariable(ownDeadline, engine.GetVariable(blockedUntil)));
        Macro.Branch(
            machine, Opcode.DateLe,
            static engine => engine.GetLogicalTime(ExecutionSideEffects.Idempotent).ToRoundTripString(),
            engine => engine.GetVariable(ownDeadline), null);
        Macro.Do(machine, "set_cooldown", engine => _deadline.ComputeDeadline(engine, blockedUntil));
    }
}

/// <summary>Lets a number of runs of the workflow pass, and ends all later ones.</summary>
internal sealed class RepeatCap(NodeFields fields) : IMacro
{
    private readonly string _count = $"{fields.Int("count", 1)}";

    public void Emit(string name, ITargetMachine machine)
    {
        var count = machine.GenSym("count");
        Macro.Branch(machine, Opcode.NumberGe, engine => engine.GetVariable(count), _ => _count, null);
        Macro.Add(machine, count, static _ => "1");
    }
}

/// <summary>Lets every n-th run of the workflow pass, and ends the others.</summary>
internal sealed class WaitForRepeat(NodeFields fields) : IMacro
{
    private readonly int _count = fields.Int("count", 1);
    private readonly bool _allowFirstTime = fields.Bool("allowFirstTime");

    public void Emit(string name, ITargetMachine machine)
    {
        var counter = machine.GenSym(name + " visit_count");
        var ownCounter = "%" + machine.GenSym(name + " visit_local");
        // If the first run may pass, the next _count runs end here, and the one after them passes.
        var (requiredVisits, reset) = _allowFirstTime ? ("1", $"{-(long)_count}") : ($"{_count}", "0");
        Macro.Add(machine, counter, static _ => "1");
        Macro.Do(machine, "grab_counter", engine => engine.SetVariable(ownCounter, engine.GetVariable(counter)));
        Macro.Branch(machine, Opcode.NumberLt, engine => engine.GetVariable(ownCounter), _ => requiredVisits, null);
        Macro.Do(machine, "reset_counter", engine => engine.SetVariable(counter, reset));
    }
}

/// <summary>Lets one run of the workflow pass, and lets the others wait here until a certain time.</summary>
internal sealed class Throttle(NodeFields fields) : IMacro
{
    private static readonly TimeSpan CheckInterval = TimeSpan.FromHours(1);

    private readonly Deadline _deadline = new(fields);
    private readonly string? _throttleKey = fields.Text("ThrottleKey");

    public void Emit(string name, ITargetMachine machine)
    {
        var key = _throttleKey ?? machine.GenSym("throttle");
        Macro.Append(machine, new MachineInstruction(engine =>
        {
            var now = engine.GetLogicalTime(ExecutionSideEffects.Idempotent);
            if (new BinaryExpression(Opcode.DateLe).IsTrueFor(now.ToRoundTripString(), engine.GetVariable(key)))
            {
                engine.Yield(now + CheckInterval);
                return false;
            }

            _deadline.ComputeDeadline(engine, key);
            return true;
        }));
    }
}

/// <summary>Adds to a variable, and optionally subtracts the same at a certain time.</summary>
internal sealed class Accumulate(NodeFields fields) : IMacro
{
    private readonly Deadline _deadline = new(fields);
    private readonly string _symbol = fields.Text("symbol", "");
    private readonly string _constant = fields.Text("constant", "1");

    public void Emit(string name, ITargetMachine machine)
    {
        Macro.Add(machine, _symbol, engine => engine.InterpolateString(_constant));
        if (!_deadline.HasTime)
            return;
        var deadline = "%" + machine.GenSym("expire_deadline");
        Macro.OnThread(machine, ExecutionJumpMode.Spawn, () =>
        {
            FrequencyCap.Detach(machine);
            Macro.Do(machine, "set_deadline", engine => _deadline.ComputeDeadline(engine, deadline));
            Macro.WaitUntil(machine, engine => engine.GetVariable(deadline));
            machine.Append("cancel_accum", new BinaryOperation(
                Opcode.NumberSubtract, static engine => engine.GetVariable("%accum"),
                static engine => engine.GetVariable("%delta")));
        }, engine => new Dictionary<string, string?>
        {
            ["delta"] = engine.InterpolateString(_constant), ["accum"] = engine.DereferenceVariable(_symbol),
        });
    }
}
