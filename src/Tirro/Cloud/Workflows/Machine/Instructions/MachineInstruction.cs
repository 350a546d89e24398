namespace Orvo.Workflow.Instructions;

/// <summary>Does something, and moves on when it says so; otherwise it is asked again in a later tick.</summary>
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
