namespace Orvo.Workflow.Instructions;

/// Does something, and moves on when it says so; otherwise it is asked again in a later tick.
public sealed class MachineInstruction(Func<IExecutionEngine, bool> operation) : Instruction
{
    private readonly bool _sleepsAlone;

    public MachineInstruction(Action<IExecutionEngine> operation)
        : this(engine =>
        {
            operation(engine);
            return true;
        })
    {
    }

    public override bool SleepsAlone => _sleepsAlone;

    /// For an operation that waits for nothing but a time or a change of its own fiber.
    public static MachineInstruction Sleeping(Func<IExecutionEngine, bool> operation) => new(operation, true);

    public override void Execute(IExecutionEngine engine)
    {
        if (operation(engine))
            base.Execute(engine);
    }

    private MachineInstruction(Func<IExecutionEngine, bool> operation, bool sleepsAlone)
        : this(operation) => _sleepsAlone = sleepsAlone;
}
