using System.Globalization;

namespace Orvo.Workflow.Instructions;

/// <summary>Waits until a date has passed.</summary>
public sealed class WaitUntil(Func<IExecutionEngine, string?> valueFrom) : Instruction
{
    /// <summary>A variable that tells developers who read the stored state what this run of the workflow waits
    /// for.</summary>
    private const string CommentVariable = "%_comment";

    /// <summary>Added to the time at which the fiber wakes, so that the date has surely passed.</summary>
    private static readonly TimeSpan Margin = TimeSpan.FromSeconds(0.25);

    public override void Execute(IExecutionEngine engine)
    {
        if (!TryToDate(valueFrom(engine), out var date))
        {
            Log.Warning($"A workflow waits for \"{valueFrom(engine)}\", which is no date.");
            base.Execute(engine);
            return;
        }

        var deadline = date.ToUniversalTime();
        if (engine.GetLogicalTime(ExecutionSideEffects.Idempotent) > deadline)
        {
            base.Execute(engine);
            engine.SetVariable(CommentVariable, null);
            return;
        }

        engine.SetVariable(
            CommentVariable, deadline.ToString("'until 'HH:mm MM/dd/yyyy", CultureInfo.InvariantCulture));
        engine.Yield(deadline + Margin);
    }
}
