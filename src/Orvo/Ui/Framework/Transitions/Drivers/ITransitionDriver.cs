namespace Orvo.UI;

/// <summary>Controls the progress of a transition.</summary>
public interface ITransitionDriver
{
    TransitionState State { get; }

    /// <summary>The linear progress from 0 to 1.</summary>
    float Phase { get; }

    void Begin();

    /// <summary>Makes the transition return to its beginning.</summary>
    void Cancel();
}
