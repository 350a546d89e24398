using Orvo.Core.Extensions;
using Orvo.Workflow.Instructions;

namespace Orvo.Workflow;

/// <summary>Adds the steps from which the types of nodes are built. The names of steps are part of their addresses, at
/// which runs of workflows are stored, so they must not change.</summary>
public static class Macro
{
    private const string DispatchEvent = "%" + State.FiberDispatchEventKey;

    private static readonly TimeSpan MaxSleep = TimeSpan.FromHours(1);

    /// <summary>The address of the first step of another node in the same workflow.</summary>
    public static string JumpLocal(string? relativeAddress, string sourceMapAddress) =>
        $"{sourceMapAddress.Split('/')[0]}/{relativeAddress}/";

    public static void Label(ITargetMachine tm, string labelId) =>
        tm.AppendAt(labelId, new MachineInstruction(static _ => true));

    /// <summary>Jumps to an address. A fork or a spawn starts another run (fiber) there, and this one continues with
    /// the next step.</summary>
    public static void Jump(ITargetMachine tm, string? target, ExecutionJumpMode mode) =>
        Do(tm, "go_" + target?.Split('/')[^1], engine =>
        {
            engine.Jump(target, mode);
            return mode != ExecutionJumpMode.Jump;
        });

    public static void EndThread(ITargetMachine tm) => Do(tm, "end", static engine =>
    {
        engine.Jump(null, ExecutionJumpMode.Jump);
        return false;
    });

    public static void Do(ITargetMachine tm, string label, Action<IExecutionEngine> action) =>
        tm.Append(label, new MachineInstruction(action));

    public static void Do(ITargetMachine tm, string label, Func<IExecutionEngine, bool> predicate) =>
        tm.Append(label, new MachineInstruction(predicate));

    /// <summary>Adds steps that are named after their types.</summary>
    public static void Append(ITargetMachine tm, params ReadOnlySpan<Instruction> nodes)
    {
        foreach (var node in nodes)
            tm.Append(node.GetType().Name.ToSnakeCase(), node);
    }

    public static void Set(ITargetMachine tm, string variable, Func<IExecutionEngine, string?> setter) =>
        Do(tm, "set_" + variable, engine => engine.SetVariable(variable, setter(engine)));

    public static void Set(ITargetMachine tm, string variable, string? value) =>
        Set(tm, variable, engine => engine.InterpolateString(value));

    public static void Add(ITargetMachine tm, string variable, Func<IExecutionEngine, string?> rhs) =>
        tm.Append("add_" + variable, new BinaryOperation(Opcode.NumberAdd, variable, rhs));

    public static void WaitUntil(ITargetMachine tm, Func<IExecutionEngine, string?> deadline) =>
        tm.Append("wait", new WaitUntil(deadline));

    /// <summary>Jumps to the label if the test holds. Without a label, this run of the workflow ends.</summary>
    public static void Branch(
        ITargetMachine tm, Opcode test, Func<IExecutionEngine, string?> lhs, Func<IExecutionEngine, string?> rhs,
        string? label, bool invert = false) =>
        tm.Append("branch", new Branch(test, lhs, rhs, label, invert));

    public static void If(
        ITargetMachine tm, Opcode comparison, Func<IExecutionEngine, string?> lhs, Func<IExecutionEngine, string?> rhs,
        Action thenBranch, Action? elseBranch = null)
    {
        var elseLabel = tm.DeclareLabel("else");
        var endLabel = elseBranch is null ? elseLabel : tm.DeclareLabel("endif");
        tm.Append("test", new Branch(comparison, lhs, rhs, elseLabel, invert: true));
        thenBranch();
        if (elseBranch is not null)
        {
            Jump(tm, endLabel, ExecutionJumpMode.Jump);
            Label(tm, elseLabel);
            elseBranch();
        }

        Label(tm, endLabel);
    }

    /// <summary>Runs the emitted steps in a new run of the workflow (a fiber), while this one continues.</summary>
    public static void OnThread(
        ITargetMachine tm, ExecutionJumpMode mode, Action emitThread,
        Func<IExecutionEngine, IReadOnlyDictionary<string, string?>>? fiberVariables = null)
    {
        var threadLabel = tm.DeclareLabel("thread");
        var continueLabel = tm.DeclareLabel("continue");
        Jump(tm, continueLabel, ExecutionJumpMode.Jump);
        Label(tm, threadLabel);
        emitThread();
        EndThread(tm);
        tm.AppendAt(continueLabel, new MachineInstruction(engine => engine.Jump(threadLabel, mode, fiberVariables?.Invoke(engine))));
    }

    public static void OnThread(ITargetMachine tm, ExecutionJumpMode mode, Action emitThread, string fiberName) =>
        OnThread(tm, mode, emitThread, _ => new Dictionary<string, string?> { [State.FiberNameKey] = fiberName });

    /// <summary>Waits for an event. When it has come, the machine clears the variable, and stores the event's
    /// parameters as variables of the fiber, which is this run of the workflow.</summary>
    public static void WaitForEvent(ITargetMachine tm, string? eventName)
    {
        Set(tm, DispatchEvent, eventName);
        Append(tm, new MachineInstruction(static engine =>
        {
            if (engine.GetVariable(DispatchEvent).Length == 0)
                return true;
            engine.Yield(engine.GetLogicalTime(ExecutionSideEffects.Idempotent) + MaxSleep);
            return false;
        }));
    }
}
