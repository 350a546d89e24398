namespace Orvo.UI;

/// <summary>The view is null if none follows.</summary>
public sealed class EngineEventWithView : SceneEvent<View?>;

/// <summary>Replaces a boolean, or leaves it as it is.</summary>
public enum BoolOverride
{
    None,
    True,
    False,
}

/// <summary>Owns several views, of which one is shown. Each change is a transition with a time limit.</summary>
public abstract class NavigationController : BasicBehaviour
{
    private ITransitionDriver? _transitionDriver;
    private Routine? _timeLimit;

    /// <summary>The view that will be shown after the running transition.</summary>
    private View? _target;

    /// <summary>Counts the transitions, so that an older one that ends late is recognised.</summary>
    private int _navigations;

    /// <summary>Raised with the next view before a transition begins.</summary>
    public EngineEventWithView OnBeginTransition { get; } = new();

    public EngineEventWithView OnCancelTransition { get; } = new();

    public EngineEventWithView OnEndTransition { get; } = new();

    public required TransitionController TransitionController { get; init; }

    /// <summary>The transition of views that have none of their own.</summary>
    public required BasicTransition DefaultTransition { get; init; }

    /// <summary>The time limit of a transition in seconds.</summary>
    public float TimeOutDelay { get; init; } = 0.4f;

    public TransitionState State => _transitionDriver?.State ?? TransitionState.None;

    public abstract View? CurrentView { get; }

    /// <summary>Overrides for the next navigation whether it is animated.</summary>
    public BoolOverride OverrideAnimatedOnce { get; set; }

    public void SetOverrideAnimatedOnce(string value) => OverrideAnimatedOnce = Enum.Parse<BoolOverride>(value, true);

    /// <summary>Changes to another view. A transition with a driver follows a drag, and has no time limit.</summary>
    public void Transition(
        View? source, View? target, bool animated, Action<bool>? complete = null,
        ContinuousTransitionDriver? dragDriver = null)
    {
        OnBeginTransition.Raise(target);
        target?.PrepareAppear();
        if (OverrideAnimatedOnce != BoolOverride.None)
            animated = OverrideAnimatedOnce == BoolOverride.True;
        OverrideAnimatedOnce = BoolOverride.None;

        var driver = (animated ? dragDriver ?? ChooseDriver(source, target) : null) ?? new ImmediateTransitionDriver();
        var navigation = ++_navigations;
        _transitionDriver = driver;
        _target = target ?? source;
        _timeLimit?.Stop();
        _timeLimit = dragDriver is null ? CoroutineHost.InvokeDelayed(TimeOutDelay, () => TimeOut(target)) : null;
        TransitionController.Transition(Dismissal(source, target), Presenter(source, target), driver, ended =>
        {
            // Listeners may navigate again, and an older navigation may end during a newer one.
            if (navigation == _navigations)
            {
                _timeLimit?.Stop();
                _transitionDriver = null;
                _target = null;
            }

            complete?.Invoke(ended);
            (ended ? OnEndTransition : OnCancelTransition).Raise(target);
        });
    }

    /// <summary>Completes a running navigation, so that the next one starts from its target.</summary>
    protected void CompleteRunning()
    {
        if (_target is { } view)
            TransitionController.Clear(view);
    }

    private void TimeOut(View? target)
    {
        if (_transitionDriver is null)
            return;
        _transitionDriver = null;
        Log.Warning("[NavigationController] Transition timed out");
        OnCancelTransition.Raise(target);
    }

    private ITransitionAnimator? Presenter(View? source, View? target) => target is null
        ? null
        : target.Transition?.PresenterAnimator(target, source) ?? DefaultTransition.PresenterAnimator(target, source);

    /// <summary>Returns the animator that hides the source. If the target has a transition of its own, that
    /// decides.</summary>
    private ITransitionAnimator? Dismissal(View? source, View? target) => source is null
        ? null
        : (target?.Transition ?? source.Transition)?.DismissalAnimator(source, target)
            ?? DefaultTransition.DismissalAnimator(source, target);

    private ITransitionDriver? ChooseDriver(View? source, View? target) =>
        target?.Transition is null && source?.Transition is null
            ? DefaultTransition.Driver(target, source)
            : target?.Transition?.Driver(target, source) ?? source?.Transition?.Driver(target, source);
}
