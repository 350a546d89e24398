namespace Orvo.UI;

/// <summary>Is at the end as soon as it begins.</summary>
public sealed class ImmediateTransitionDriver : ITransitionDriver
{
    public TransitionState State { get; private set; }

    public float Phase { get; private set; }

    public void Begin() => (Phase, State) = (1, TransitionState.Completed);

    public void Cancel() => (Phase, State) = (0, TransitionState.Canceled);
}
