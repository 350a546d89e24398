namespace Orvo.Workflow.Instructions;

/// <summary>Calls a function, and continues with the next step if it returns true. If it returns false, it has jumped
/// elsewhere, or is called again in a later tick.</summary>
public sealed class MachineInstruction(Func<IExecutionEngine, bool> operation) : Instruction
{
    public MachineInstruction(Action<IExecutionEngine> operation)
        : this(engine =>
        {
            operation(engine);
            return true;
        })
    {
    }

    public override void Execute(IExecutionEngine engine)
    {
        if (operation(engine))
            base.Execute(engine);
    }
}
