namespace Orvo.UI;

/// <summary>Turns the phase of a transition into the picture of one view.</summary>
public interface ITransitionAnimator
{
    View View { get; }

    void Begin();

    void Apply(float phase);

    void Cancel();

    void Finish();
}
