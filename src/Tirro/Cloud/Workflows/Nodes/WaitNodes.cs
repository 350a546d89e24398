using Orvo.Core.Extensions;
using Orvo.Workflow.Instructions;

namespace Orvo.Workflow.V1;

/// <summary>Waits until a certain time.</summary>
internal sealed class Wait(NodeFields fields) : IMacro
{
    private readonly Deadline _deadline = new(fields);

    public void Emit(string name, ITargetMachine tm)
    {
        var deadline = "%" + tm.GenSym(name + " deadline");
        Macro.Do(tm, "set_deadline", engine => _deadline.ComputeDeadline(engine, deadline));
        Macro.WaitUntil(tm, engine => engine.GetVariable(deadline));
    }
}

/// <summary>Lets a fiber pass if the number of visits in a window of time lies between two limits.</summary>
internal sealed class FrequencyCap(NodeFields fields) : IMacro
{
    private const string ExpiryVariable = "%counter_expires";

    private readonly Deadline _deadline = new(fields);
    private readonly string _minimum = $"{fields.Int("minimum", int.MinValue)}";
    private readonly string _maximum = $"{fields.Int("maximum", int.MaxValue)}";

    public void Emit(string name, ITargetMachine tm)
    {
        var counter = tm.GenSym(name + " counter");
        var local = "%" + tm.GenSym(name + " local_counter");
        Macro.Add(tm, counter, static _ => "1");
        Macro.Do(tm, "grab_counter", engine => engine.SetVariable(local, engine.GetVariable(counter)));
        Macro.OnThread(tm, ExecutionJumpMode.Spawn, () =>
        {
            Detach(tm);
            Macro.Do(tm, "expire_deadline", engine => _deadline.ComputeDeadline(engine, ExpiryVariable));
            Macro.WaitUntil(tm, static engine => engine.GetVariable(ExpiryVariable));
            Macro.Add(tm, counter, static _ => "-1");
        });
        Macro.Branch(tm, Opcode.NumberGt, engine => engine.GetVariable(local), _ => _maximum, null);
        Macro.Branch(tm, Opcode.NumberLt, engine => engine.GetVariable(local), _ => _minimum, null);
    }

    /// <summary>Takes the fiber that waits for the end of the window out of the group.</summary>
    public static void Detach(ITargetMachine tm) =>
        Macro.Do(tm, "detach", static engine => engine.SetVariable("%" + State.FiberGroupKey, ""));
}

/// <summary>Lets a fiber pass, and then none until a certain time.</summary>
internal sealed class IntervalCap(NodeFields fields) : IMacro
{
    private readonly Deadline _deadline = new(fields);

    public void Emit(string name, ITargetMachine tm)
    {
        var blocked = tm.GenSym(name + " block_until");
        var local = "%" + tm.GenSym(name + " block_until_local");
        Macro.Do(tm, "grab_deadline", engine => engine.SetVariable(local, engine.GetVariable(blocked)));
        Macro.Branch(
            tm, Opcode.DateLe,
            static engine => engine.GetLogicalTime(ExecutionSideEffects.Idempotent).ToRoundTripString(),
            engine => engine.GetVariable(local), null);
        Macro.Do(tm, "set_cooldown", engine => _deadline.ComputeDeadline(engine, blocked));
    }
}

/// <summary>Lets a number of fibers pass, and then none ever.</summary>
internal sealed class RepeatCap(NodeFields fields) : IMacro
{
    private readonly string _count = $"{fields.Int("count", 1)}";

    public void Emit(string name, ITargetMachine tm)
    {
        var count = tm.GenSym("count");
        Macro.Branch(tm, Opcode.NumberGe, engine => engine.GetVariable(count), _ => _count, null);
        Macro.Add(tm, count, static _ => "1");
    }
}

/// <summary>Lets every n-th fiber pass.</summary>
internal sealed class WaitForRepeat(NodeFields fields) : IMacro
{
    private readonly int _count = fields.Int("count", 1);
    private readonly bool _allowFirstTime = fields.Bool("allowFirstTime");

    public void Emit(string name, ITargetMachine tm)
    {
        var counter = tm.GenSym(name + " visit_count");
        var local = "%" + tm.GenSym(name + " visit_local");
        // If the first fiber may pass, as many as the count are held after it, and then the next one passes.
        var (requiredVisits, reset) = _allowFirstTime ? ("1", $"{-(long)_count}") : ($"{_count}", "0");
        Macro.Add(tm, counter, static _ => "1");
        Macro.Do(tm, "grab_counter", engine => engine.SetVariable(local, engine.GetVariable(counter)));
        Macro.Branch(tm, Opcode.NumberLt, engine => engine.GetVariable(local), _ => requiredVisits, null);
        Macro.Do(tm, "reset_counter", engine => engine.SetVariable(counter, reset));
    }
}

/// <summary>Lets a fiber pass, and holds the others until a certain time.</summary>
internal sealed class Throttle(NodeFields fields) : IMacro
{
    private static readonly TimeSpan CheckInterval = TimeSpan.FromHours(1);

    private readonly Deadline _deadline = new(fields);
    private readonly string? _throttleKey = fields.Text("ThrottleKey");

    public void Emit(string name, ITargetMachine tm)
    {
        var key = _throttleKey ?? tm.GenSym("throttle");
        Macro.Append(tm, new MachineInstruction(engine =>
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

    public void Emit(string name, ITargetMachine tm)
    {
        Macro.Add(tm, _symbol, engine => engine.InterpolateString(_constant));
        if (!_deadline.HasTime)
            return;
        var deadline = "%" + tm.GenSym("expire_deadline");
        Macro.OnThread(tm, ExecutionJumpMode.Spawn, () =>
        {
            FrequencyCap.Detach(tm);
            Macro.Do(tm, "set_deadline", engine => _deadline.ComputeDeadline(engine, deadline));
            Macro.WaitUntil(tm, engine => engine.GetVariable(deadline));
            tm.Append("cancel_accum", new BinaryOperation(
                Opcode.NumberSubtract, static engine => engine.GetVariable("%accum"),
                static engine => engine.GetVariable("%delta")));
        }, engine => new Dictionary<string, string?>
        {
            ["delta"] = engine.InterpolateString(_constant), ["accum"] = engine.DereferenceVariable(_symbol),
        });
    }
}
