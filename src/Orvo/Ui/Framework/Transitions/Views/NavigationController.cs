namespace Orvo.UI;

/// <summary>An event with the next view, or null if none follows.</summary>
public sealed class EngineEventWithView : SceneEvent<View?>;

/// <summary>A value that replaces a boolean, or None, which leaves it as it is.</summary>
public enum BoolOverride
{
    None,
    True,
    False,
}

/// <summary>The base of controllers that own several views, of which one is shown. Each change is a transition with a
/// time limit.</summary>
public abstract class NavigationController : BasicBehaviour
{
    private ITransitionDriver? _transitionDriver;
    private Routine? _timeLimit;

    /// <summary>The view that will be shown after the running transition.</summary>
    private View? _target;

    /// <summary>Counts the transitions, so that an older one that ends late is recognised.</summary>
    private int _transitionCount;

    /// <summary>Raised with the next view before a transition begins.</summary>
    public EngineEventWithView OnBeginTransition { get; } = new();

    public EngineEventWithView OnCancelTransition { get; } = new();

    public EngineEventWithView OnEndTransition { get; } = new();

    public required TransitionController TransitionController { get; init; }

    /// <summary>The transition of views that have none of their own.</summary>
    public required BasicTransition DefaultTransition { get; init; }

    /// <summary>The time limit of a transition in seconds. After it, the transition counts as cancelled.</summary>
    public float TimeOutDelay { get; init; } = 0.4f;

    public TransitionState State => _transitionDriver?.State ?? TransitionState.None;

    public abstract View? CurrentView { get; }

    /// <summary>Decides for the next transition whether it is animated, whatever the caller wants.</summary>
    public BoolOverride OverrideAnimatedOnce { get; set; }

    public void SetOverrideAnimatedOnce(string value) => OverrideAnimatedOnce = Enum.Parse<BoolOverride>(value, true);

    /// <summary>Changes to another view.</summary>
    /// <param name="source">The view that is hidden, or null.</param>
    /// <param name="target">The view that is shown, or null.</param>
    /// <param name="animated">Whether the change takes time.</param>
    /// <param name="complete">Gets true at the end, or false if the transition was cancelled.</param>
    /// <param name="dragDriver">Lets the transition follow a drag. Then it has no time limit.</param>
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
        var navigation = ++_transitionCount;
        _transitionDriver = driver;
        _target = target ?? source;
        _timeLimit?.Stop();
        _timeLimit = dragDriver is null ? CoroutineHost.InvokeDelayed(TimeOutDelay, () => TimeOut(target)) : null;
        TransitionController.Transition(GetDismissal(source, target), GetPresenter(source, target), driver, ended =>
        {
            // Listeners may navigate again, and an older navigation may end during a newer one.
            if (navigation == _transitionCount)
            {
                _timeLimit?.Stop();
                _transitionDriver = null;
                _target = null;
            }

            complete?.Invoke(ended);
            (ended ? OnEndTransition : OnCancelTransition).Raise(target);
        });
    }

    /// <summary>Ends a running transition at once, so that the next one starts from its target.</summary>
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

    private ITransitionAnimator? GetPresenter(View? source, View? target) => target is null
        ? null
        : target.Transition?.PresenterAnimator(target, source) ?? DefaultTransition.PresenterAnimator(target, source);

    /// <summary>Returns the animator that hides the source. It comes from the transition of the target, or else from
    /// that of the source or the default.</summary>
    private ITransitionAnimator? GetDismissal(View? source, View? target) => source is null
        ? null
        : (target?.Transition ?? source.Transition)?.DismissalAnimator(source, target)
            ?? DefaultTransition.DismissalAnimator(source, target);

    private ITransitionDriver? ChooseDriver(View? source, View? target) =>
        target?.Transition is null && source?.Transition is null
            ? DefaultTransition.Driver(target, source)
            : target?.Transition?.Driver(target, source) ?? source?.Transition?.Driver(target, source);
}
