namespace Orvo.UI.Visual;

using Promise = Orvo.Core.Promise;

/// <summary>One step of several on the same screen.</summary>
public sealed class InteractionStep : BasicBehaviour
{
    private SimpleAnimator? _animator;
    private Promise? _leaving;

    /// <summary>The way on.</summary>
    public SceneEvent NextStep { get; init; } = new();

    public EngineEventWithString OnAppear { get; } = new();

    /// <summary>Without one, the animator of the step's own object.</summary>
    public SimpleAnimator? TransitionAnimation
    {
        get => _animator ??= Object.Get<SimpleAnimator>();
        set => _animator = value;
    }

    /// <summary>Goes straight to the next.</summary>
    public bool Skip { get; set; }

    /// <summary>The next step waits until this one is gone.</summary>
    public bool SequentialTransitions { get; set; }

    private bool IsLeaving => _leaving is { IsPending: true };

    /// <summary>Pressed twice, it leads on once.</summary>
    public void NavigateTo(InteractionStep to)
    {
        if (IsLeaving)
            return;
        Disappear();
        to.Enter();
    }

    public void Enter()
    {
        if (Skip)
            NextStep.Raise();
        else
            Appear();
    }

    public Promise Appear()
    {
        _leaving = null;
        Object.Active = true;
        if (TransitionAnimation is not { } animator)
            return Promise.Resolved();
        Promise promise = new();
        animator.Appear(() => promise.TryResolve());
        return promise.Then(() => OnAppear.Raise(Object.Name));
    }

    public Promise Disappear()
    {
        var promise = _leaving = new();
        if (TransitionAnimation is { } animator)
            animator.Disappear(() => promise.TryResolve());
        else
            promise.Resolve();
        return promise.Then(() => Object.Active = false).Then(static _ => { });
    }

    public void Leave()
    {
        if (IsLeaving)
            return;
        if (SequentialTransitions)
            Disappear().Then(NextStep.Raise);
        else
            NextStep.Raise();
    }

    protected override void WakeStep()
    {
        if (TransitionAnimation is { ShownAtStart: true } && Object.Active)
            OnAppear.Raise(Object.Name);
    }
}

/// <summary>Leads from one step to another.</summary>
public class NavigationButton : Behaviour
{
    public required InteractionStep NavigateFrom { get; set; }

    public required InteractionStep NavigateTo { get; set; }

    protected virtual InteractionStep ChooseNextStep() => NavigateTo;

    protected override void WakeStep() =>
        Object.Get<SimpleButton>()?.OnClick.AddListener(() => NavigateFrom.NavigateTo(ChooseNextStep()));
}

public sealed class ConditionalNavigationButton : NavigationButton
{
    public required InteractionStep NavigateToAlternative { get; set; }

    public bool UseAlternative { get; set; }

    protected override InteractionStep ChooseNextStep() => UseAlternative ? NavigateToAlternative : NavigateTo;
}
