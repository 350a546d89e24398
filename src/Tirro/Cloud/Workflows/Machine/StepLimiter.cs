namespace Orvo.Workflow;

/// <summary>Thrown if a workflow takes too many steps without waiting.</summary>
internal sealed class EndlessWorkflowException(string message) : Exception(message);

/// <summary>Finds workflows that never wait, and would run in circles. All fibers (runs of workflows) and effects that
/// result from one start are a cascade. They share a count of steps, until they wait for something.</summary>
internal sealed class StepLimiter
{
    public const int MaxSteps = 2000;

    /// <summary>The steps that a start by an event counts for, so that workflows that start one another are found
    /// early.</summary>
    public const int StepsPerStart = 100;

    /// <summary>The steps that an effect counts for, so that a learner doesn't see a message a thousand
    /// times.</summary>
    private const int StepsPerEffect = 100;

    private readonly Dictionary<string, Cascade> _cascades = [];

    /// <summary>The cascade that causes the current changes, or null if the learner does.</summary>
    public Cascade? CurrentCascade { get; private set; }

    public Cascade CascadeOf(string fiberId) => _cascades.GetValueOrDefault(fiberId) ?? new();

    /// <summary>Sets the current cascade until the result is disposed.</summary>
    public Scope EnterCascade(Cascade? cascade)
    {
        Scope scope = new(this, CurrentCascade);
        CurrentCascade = cascade;
        return scope;
    }

    /// <summary>Counts a step of a fiber. A fiber that hasn't moved waits, and starts a new count.</summary>
    /// <exception cref="EndlessWorkflowException">The cascade has taken too many steps.</exception>
    public void CountStep(string fiberId, Cascade cascade, bool hasMoved)
    {
        if (!hasMoved)
        {
            _cascades.Remove(fiberId);
            return;
        }

        _cascades[fiberId] = cascade;
        cascade.Steps++;
        if (cascade.Steps > MaxSteps)
            throw new EndlessWorkflowException($"it has taken {MaxSteps} steps without waiting for anything");
    }

    /// <summary>Counts an effect of the current cascade.</summary>
    public void CountEffect()
    {
        if (CurrentCascade is not null)
            CurrentCascade.Steps += StepsPerEffect;
    }

    /// <summary>Lets a new fiber share the count of the cascade that caused it.</summary>
    public void JoinCascade(string newFiberId, Cascade? cause, int steps = 0)
    {
        if (cause is null)
            return;
        cause.Steps += steps;
        _cascades[newFiberId] = cause;
    }

    public void RemoveFiber(string fiberId) => _cascades.Remove(fiberId);

    /// <summary>Wraps an effect, so that what it causes counts for the current cascade.</summary>
    public Action<IWorkflowEffectDelegate> AttributeToCurrentCascade(Action<IWorkflowEffectDelegate> effect)
    {
        var cause = CurrentCascade;
        return effects =>
        {
            using (EnterCascade(cause))
                effect(effects);
        };
    }

    /// <summary>Counts the steps of all fibers and effects that result from one start.</summary>
    internal sealed class Cascade
    {
        public int Steps { get; set; }
    }

    /// <summary>Restores the previous cascade when it is disposed.</summary>
    internal readonly struct Scope(StepLimiter owner, Cascade? outer) : IDisposable
    {
        public void Dispose() => owner.CurrentCascade = outer;
    }
}
