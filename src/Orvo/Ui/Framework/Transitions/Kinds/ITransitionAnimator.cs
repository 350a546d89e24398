namespace Orvo.UI;

/// <summary>Draws one view at each phase of a transition.</summary>
public interface ITransitionAnimator
{
    View View { get; }

    void Begin();

    void Apply(float phase);

    void Cancel();

    void Finish();
}
