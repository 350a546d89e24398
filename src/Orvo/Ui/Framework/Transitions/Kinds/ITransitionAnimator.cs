namespace Orvo.UI;

/// <summary>Animates one of the two views during a transition.</summary>
public interface ITransitionAnimator
{
    View View { get; }

    void Begin();

    /// <summary>Shows the view as it looks at this progress, from 0 to 1.</summary>
    void Apply(float phase);

    /// <summary>Returns the view to its state before the transition.</summary>
    void Cancel();

    /// <summary>Brings the view into its final state.</summary>
    void Finish();
}
