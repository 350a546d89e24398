using Orvo.Core.Utility;

namespace Orvo.Workflow.V1;

/// <summary>Something that is asked outside of the workflow. Its answer moves the run on, which stands still until
/// then.</summary>
internal static class Question
{
    private const string AskedBy = "%_asked_by";

    private static readonly TimeSpan CheckInterval = TimeSpan.FromMinutes(10);

    /// <param name="step">The name of the step that asks.</param>
    /// <param name="prepare">Gives the question, with what the run knows now.</param>
    /// <param name="unanswered">Where the run goes on if the program has ended before the answer came.</param>
    public static void Emit(
        ITargetMachine tm, string step, Func<IExecutionEngine, Func<IWorkflowEffectDelegate, Task>> prepare,
        string unanswered)
    {
        Macro.Do(tm, step, engine =>
        {
            var question = prepare(engine);
            engine.SetVariable(AskedBy, Stage.GetState<Launch>().Id);
            engine.RequestExternalSideEffect(effects => question(effects).LogErrors());
        });
        Macro.Do(tm, "hold", engine =>
        {
            if (engine.GetVariable(AskedBy) == Stage.GetState<Launch>().Id)
                engine.Yield(engine.GetLogicalTime(ExecutionSideEffects.Idempotent) + CheckInterval);
            else
                engine.Jump(unanswered, ExecutionJumpMode.Jump);
            return false;
        });
    }

    /// <summary>From one start of the program to its end.</summary>
    private sealed class Launch
    {
        public string Id { get; } = UniqueIdentifier.Generate();
    }
}
