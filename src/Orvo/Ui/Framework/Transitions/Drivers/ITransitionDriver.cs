namespace Orvo.UI;

/// <summary>Says how far a transition is.</summary>
public interface ITransitionDriver
{
    TransitionState State { get; }

    /// <summary>Linear, from 0 to 1.</summary>
    float Phase { get; }

    void Begin();

    void Cancel();
}
