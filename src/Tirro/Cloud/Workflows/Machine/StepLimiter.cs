namespace Orvo.Workflow;

/// <summary>A workflow asks for more than a device can give.</summary>
internal sealed class EndlessWorkflowException(string message) : Exception(message);

/// <summary>Finds workflows that never rest. All that comes of one start shares its steps, until it waits for
/// something.</summary>
internal sealed class StepLimiter
{
    public const int MaxSteps = 2000;

    /// <summary>Workflows that start one another by events would else do a lot before they are found.</summary>
    public const int StepsPerStart = 100;

    /// <summary>Whoever looks on would see a message a thousand times.</summary>
    private const int StepsPerEffect = 100;

    private readonly Dictionary<string, Run> _runs = [];

    /// <summary>Whose doing it is what happens now; none for a person's.</summary>
    public Run? Current { get; private set; }

    public Run RunOf(string fiberId) => _runs.GetValueOrDefault(fiberId) ?? new();

    /// <summary>Until the result is disposed, everything is this run's doing.</summary>
    public Scope EnterRun(Run? run)
    {
        Scope scope = new(this, Current);
        Current = run;
        return scope;
    }

    /// <exception cref="EndlessWorkflowException">It has gone on for too long.</exception>
    public void CountStep(string fiberId, Run run, bool hasMoved)
    {
        if (!hasMoved)
        {
            _runs.Remove(fiberId);
            return;
        }

        _runs[fiberId] = run;
        run.Steps++;
        if (run.Steps > MaxSteps)
            throw new EndlessWorkflowException($"it has taken {MaxSteps} steps without waiting for anything");
    }

    /// <summary>The present run shows, sends or asks something.</summary>
    public void CountEffect()
    {
        if (Current is not null)
            Current.Steps += StepsPerEffect;
    }

    /// <summary>The new fiber has come of this run.</summary>
    public void Follow(string newFiberId, Run? cause, int steps = 0)
    {
        if (cause is null)
            return;
        cause.Steps += steps;
        _runs[newFiberId] = cause;
    }

    public void RemoveRun(string fiberId) => _runs.Remove(fiberId);

    /// <summary>What the effect leads to counts as the workflow's own doing.</summary>
    public Action<IWorkflowEffectDelegate> AttributeToCurrentRun(Action<IWorkflowEffectDelegate> effect)
    {
        var cause = Current;
        return effects =>
        {
            using (EnterRun(cause))
                effect(effects);
        };
    }

    internal sealed class Run
    {
        public int Steps { get; set; }
    }

    internal readonly struct Scope(StepLimiter owner, Run? outer) : IDisposable
    {
        public void Dispose() => owner.Current = outer;
    }
}
