namespace Orvo.UI;

public abstract class BasicTransitionDriver : BasicBehaviour, ITransitionDriver
{
    public TransitionState State { get; protected set; }

    public abstract float Phase { get; }

    public abstract void Begin();

    public abstract void Cancel();
}
