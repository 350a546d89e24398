using Orvo.Core.Utility;

namespace Orvo.Workflow.V1;

/// <summary>Asks something outside of the workflow, such as the learner in a popup. This run of the workflow waits
/// until the answer moves it on.</summary>
internal static class Question
{
    private const string AskedBy = "%_asked_by";

    private static readonly TimeSpan CheckInterval = TimeSpan.FromMinutes(10);

    /// <param name="step">The name of the step that asks.</param>
    /// <param name="prepare">Returns the question. Called with the fiber's current variables.</param>
    /// <param name="unanswered">The address at which the fiber continues if the program ended before the answer
    /// came.</param>
    public static void Emit(
        ITargetMachine machine, string step, Func<IExecutionEngine, Func<IWorkflowEffectDelegate, Task>> prepare,
        string unanswered)
    {
        Macro.Do(machine, step, engine =>
        {
            var question = prepare(engine);
            engine.SetVariable(AskedBy, Stage.GetState<Launch>().Id);
            engine.RequestExternalSideEffect(effects => question(effects).LogErrors());
        });
        Macro.Do(machine, "hold", engine =>
        {
            if (engine.GetVariable(AskedBy) == Stage.GetState<Launch>().Id)
                engine.Yield(engine.GetLogicalTime(ExecutionSideEffects.Idempotent) + CheckInterval);
            else
                engine.Jump(unanswered, ExecutionJumpMode.Jump);
            return false;
        });
    }

    /// <summary>Identifies one run of the program.</summary>
    private sealed class Launch
    {
        public string Id { get; } = UniqueIdentifier.Generate();
    }
}
