namespace Orvo.UI;

/// <summary>The base of drivers whose transitions take some time.</summary>
public abstract class BasicTransitionDriver : BasicBehaviour, ITransitionDriver
{
    public TransitionState State { get; protected set; }

    public abstract float Phase { get; }

    public abstract void Begin();

    public abstract void Cancel();
}
