namespace Orvo.UI;

/// <summary>Animates one of the two views during a transition.</summary>
public interface ITransitionAnimator
{
    View View { get; }

    void Begin();

    /// <summary>Shows the view as it looks at this progress, from 0 to 1.</summary>
    void Apply(float phase);

    /// <summary>Leaves the view as it was before the transition.</summary>
    void Cancel();

    /// <summary>Leaves the view as it stays after the transition.</summary>
    void Finish();
}
