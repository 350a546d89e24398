/*
 * Evaluates both operands anew on each execution, then makes one jump, either to the branch label
 * or to the inherited ContinueAddress.
 */
namespace Orvo.Workflow.Instructions;

/// <summary>Jumps if a comparison holds, or, if inverted, if it doesn't.</summary>
public sealed class Branch(
    Opcode operation, Func<IExecutionEngine, string?> left, Func<IExecutionEngine, string?> right, string? branchLabel,
    bool invert = false) : Instruction
{
    private readonly BinaryExpression _expr = new(operation);

    public override void Execute(IExecutionEngine engine)
    {
        // With invert set, a comparison that fails gives false != true, so it jumps.
        if (_expr.IsTrueFor(left(engine), right(engine)) != invert)
            engine.Jump(branchLabel, ExecutionJumpMode.Jump);
        else
            base.Execute(engine);
    }
}
