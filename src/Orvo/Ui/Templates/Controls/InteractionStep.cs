namespace Orvo.UI.Visual;

/// <summary>One of several steps that replace each other on the same screen.</summary>
public sealed class InteractionStep : BasicBehaviour
{
    private SimpleAnimator? _animator;
    private Promise? _disappearance;

    /// <summary>Raised to go to the next step.</summary>
    public SceneEvent NextStep { get; init; } = new();

    /// <summary>Raised with the name of the step's object.</summary>
    public EngineEventWithString OnAppear { get; } = new();

    /// <summary>The animator of the step, by default the one on its own object.</summary>
    public SimpleAnimator? TransitionAnimation
    {
        get => _animator ??= Object.Get<SimpleAnimator>();
        set => _animator = value;
    }

    public bool Skip { get; set; }

    /// <summary>Whether the next step appears only after this one has disappeared.</summary>
    public bool SequentialTransitions { get; set; }

    private bool IsLeaving => _disappearance is { IsPending: true };

    /// <summary>Goes to another step. A second press meanwhile is ignored.</summary>
    public void NavigateTo(InteractionStep nextStep)
    {
        if (IsLeaving)
            return;
        Disappear();
        nextStep.Enter();
    }

    /// <summary>Shows the step, or goes on to the next one if it is skipped.</summary>
    public void Enter()
    {
        if (Skip)
            NextStep.Raise();
        else
            Appear();
    }

    public Promise Appear()
    {
        _disappearance = null;
        Object.Active = true;
        if (TransitionAnimation is not { } animator)
            return Promise.Resolved();
        Promise promise = new();
        animator.Appear(() => promise.TryResolve());
        return promise.Then(() => OnAppear.Raise(Object.Name));
    }

    public Promise Disappear()
    {
        var promise = _disappearance = new();
        if (TransitionAnimation is { } animator)
            animator.Disappear(() => promise.TryResolve());
        else
            promise.Resolve();
        return promise.Then(() => Object.Active = false).Then(static _ => { });
    }

    /// <summary>Goes on to the next step.</summary>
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

/// <summary>A button that goes to another step.</summary>
public class NavigationButton : Behaviour
{
    public required InteractionStep NavigateFrom { get; set; }

    public required InteractionStep NavigateTo { get; set; }

    protected virtual InteractionStep ChooseNextStep() => NavigateTo;

    protected override void WakeStep() =>
        Object.Get<SimpleButton>()?.OnClick.AddListener(() => NavigateFrom.NavigateTo(ChooseNextStep()));
}

/// <summary>A button with two possible next steps.</summary>
public sealed class ConditionalNavigationButton : NavigationButton
{
    public required InteractionStep NavigateToAlternative { get; set; }

    public bool UseAlternative { get; set; }

    protected override InteractionStep ChooseNextStep() => UseAlternative ? NavigateToAlternative : NavigateTo;
}
