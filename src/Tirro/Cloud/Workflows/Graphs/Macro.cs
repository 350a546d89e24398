using Orvo.Core.Extensions;
using Orvo.Workflow.Instructions;

namespace Orvo.Workflow;

/// <summary>Adds the steps from which the types of nodes are built. A step's name is part of its address, and the
/// address is stored for each fiber (one run of a workflow) that has arrived there, so names must not change.</summary>
public static class Macro
{
    private const string DispatchEvent = "%" + State.FiberDispatchEventKey;

    private static readonly TimeSpan MaxSleep = TimeSpan.FromHours(1);

    /// <summary>Returns the address of the first step of another node in the same workflow.</summary>
    public static string JumpLocal(string? relativeAddress, string sourceMapAddress) =>
        $"{sourceMapAddress.Split('/')[0]}/{relativeAddress}/";

    /// <summary>Adds a step that does nothing, as the target of jumps to this address.</summary>
    public static void Label(ITargetMachine machine, string labelId) =>
        machine.AppendAt(labelId, new MachineInstruction(static _ => true));

    /// <summary>Jumps to an address. A fork or a spawn starts another fiber there, and this one continues with the next
    /// step.</summary>
    public static void Jump(ITargetMachine machine, string? target, ExecutionJumpMode mode) =>
        Do(machine, "go_" + target?.Split('/')[^1], engine =>
        {
            engine.Jump(target, mode);
            return mode != ExecutionJumpMode.Jump;
        });

    /// <summary>Ends the fiber.</summary>
    public static void EndThread(ITargetMachine machine) => Do(machine, "end", static engine =>
    {
        engine.Jump(null, ExecutionJumpMode.Jump);
        return false;
    });

    /// <summary>Adds a step that calls an action, and continues with the next step.</summary>
    public static void Do(ITargetMachine machine, string label, Action<IExecutionEngine> action) =>
        machine.Append(label, new MachineInstruction(action));

    /// <summary>Adds a step that calls a function, and continues with the next step if it returns true. If not, the
    /// function has jumped elsewhere, or is called again later.</summary>
    public static void Do(ITargetMachine machine, string label, Func<IExecutionEngine, bool> predicate) =>
        machine.Append(label, new MachineInstruction(predicate));

    /// <summary>Adds steps that are named after their types.</summary>
    public static void Append(ITargetMachine machine, params ReadOnlySpan<Instruction> nodes)
    {
        foreach (var node in nodes)
            machine.Append(node.GetType().Name.ToSnakeCase(), node);
    }

    public static void Set(ITargetMachine machine, string variable, Func<IExecutionEngine, string?> setter) =>
        Do(machine, "set_" + variable, engine => engine.SetVariable(variable, setter(engine)));

    public static void Set(ITargetMachine machine, string variable, string? value) =>
        Set(machine, variable, engine => engine.InterpolateString(value));

    /// <summary>Adds a number to a variable.</summary>
    public static void Add(ITargetMachine machine, string variable, Func<IExecutionEngine, string?> rhs) =>
        machine.Append("add_" + variable, new BinaryOperation(Opcode.NumberAdd, variable, rhs));

    public static void WaitUntil(ITargetMachine machine, Func<IExecutionEngine, string?> deadline) =>
        machine.Append("wait", new WaitUntil(deadline));

    /// <summary>Jumps to the label if the test holds. Without a label, the fiber ends.</summary>
    public static void Branch(
        ITargetMachine machine, Opcode test, Func<IExecutionEngine, string?> lhs, Func<IExecutionEngine, string?> rhs,
        string? label, bool invert = false) =>
        machine.Append("branch", new Branch(test, lhs, rhs, label, invert));

    /// <summary>Runs the steps of one branch if the comparison holds, and those of the other, if there is one, if it
    /// doesn't.</summary>
    public static void If(
        ITargetMachine machine, Opcode comparison, Func<IExecutionEngine, string?> lhs,
        Func<IExecutionEngine, string?> rhs, Action thenBranch, Action? elseBranch = null)
    {
        var elseLabel = machine.DeclareLabel("else");
        var endLabel = elseBranch is null ? elseLabel : machine.DeclareLabel("endif");
        machine.Append("test", new Branch(comparison, lhs, rhs, elseLabel, invert: true));
        thenBranch();
        if (elseBranch is not null)
        {
            Jump(machine, endLabel, ExecutionJumpMode.Jump);
            Label(machine, elseLabel);
            elseBranch();
        }

        Label(machine, endLabel);
    }

    /// <summary>Runs the emitted steps in a new fiber, while this one continues.</summary>
    public static void OnThread(
        ITargetMachine machine, ExecutionJumpMode mode, Action emitThread,
        Func<IExecutionEngine, IReadOnlyDictionary<string, string?>>? fiberVariables = null)
    {
        var threadLabel = machine.DeclareLabel("thread");
        var continueLabel = machine.DeclareLabel("continue");
        Jump(machine, continueLabel, ExecutionJumpMode.Jump);
        Label(machine, threadLabel);
        emitThread();
        EndThread(machine);
        machine.AppendAt(continueLabel, new MachineInstruction(
            engine => engine.Jump(threadLabel, mode, fiberVariables?.Invoke(engine))));
    }

    public static void OnThread(ITargetMachine machine, ExecutionJumpMode mode, Action emitThread, string fiberName) =>
        OnThread(machine, mode, emitThread, _ => new Dictionary<string, string?> { [State.FiberNameKey] = fiberName });

    /// <summary>Waits for an event, whose parameters then become variables of the fiber.</summary>
    public static void WaitForEvent(ITargetMachine machine, string? eventName)
    {
        Set(machine, DispatchEvent, eventName);
        Append(machine, new MachineInstruction(static engine =>
        {
            // The machine clears the variable when the event has come.
            if (engine.GetVariable(DispatchEvent).Length == 0)
                return true;
            engine.Yield(engine.GetLogicalTime(ExecutionSideEffects.Idempotent) + MaxSleep);
            return false;
        }));
    }
}
