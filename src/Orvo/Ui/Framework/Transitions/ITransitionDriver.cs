namespace Orvo.UI;

/// Says how far a transition is.
public interface ITransitionDriver
{
    TransitionState State { get; }

    /// Linear, from 0 to 1.
    float Phase { get; }

    void Begin();

    void Cancel();
}
