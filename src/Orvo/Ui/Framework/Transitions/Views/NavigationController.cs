namespace Orvo.UI;

/// <summary>No view stands for nothing that would come.</summary>
public sealed class EngineEventWithView : SceneEvent<View?>;

public enum BoolOverride
{
    None,
    True,
    False,
}

/// <summary>Owns views and decides which of them is shown. Every change is one transition, with a time limit.</summary>
public abstract class NavigationController : BasicBehaviour
{
    private ITransitionDriver? _transitionDriver;
    private Routine? _timeLimit;
    private View? _target;
    private int _navigations;

    /// <summary>Each of the three hears the view that is to come.</summary>
    public EngineEventWithView OnBeginTransition { get; } = new();

    public EngineEventWithView OnCancelTransition { get; } = new();

    public EngineEventWithView OnEndTransition { get; } = new();

    public required TransitionController TransitionController { get; init; }

    /// <summary>For views without one of their own.</summary>
    public required BasicTransition DefaultTransition { get; init; }

    /// <summary>In seconds.</summary>
    public float TimeOutDelay { get; init; } = 0.4f;

    public TransitionState State => _transitionDriver?.State ?? TransitionState.None;

    public abstract View? CurrentView { get; }

    /// <summary>Decides for the next navigation whether it is animated.</summary>
    public BoolOverride OverrideAnimatedOnce { get; set; }

    public void SetOverrideAnimatedOnce(string value) => OverrideAnimatedOnce = Enum.Parse<BoolOverride>(value, true);

    /// <summary>A driver handed in follows a finger, which may take its time.</summary>
    public void Transition(
        View? source, View? target, bool animated, Action<bool>? complete = null,
        ContinuousTransitionDriver? finger = null)
    {
        OnBeginTransition.Raise(target);
        target?.PrepareAppear();
        if (OverrideAnimatedOnce != BoolOverride.None)
            animated = OverrideAnimatedOnce == BoolOverride.True;
        OverrideAnimatedOnce = BoolOverride.None;

        var driver = (animated ? finger ?? ChooseDriver(source, target) : null) ?? new ImmediateTransitionDriver();
        var navigation = ++_navigations;
        _transitionDriver = driver;
        _target = target ?? source;
        _timeLimit?.Stop();
        _timeLimit = finger is null ? CoroutineHost.InvokeDelayed(TimeOutDelay, () => TimeOut(target)) : null;
        TransitionController.Transition(Dismissal(source, target), Presenter(source, target), driver, ended =>
        {
            // Whoever is told may navigate again, and an older navigation may end within a newer one.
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

    /// <summary>Brings a running navigation to its end, so that the next one starts from where it leads.</summary>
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

    /// <summary>A target with a transition of its own also decides how the source leaves.</summary>
    private ITransitionAnimator? Dismissal(View? source, View? target) => source is null
        ? null
        : (target?.Transition ?? source.Transition)?.DismissalAnimator(source, target)
            ?? DefaultTransition.DismissalAnimator(source, target);

    private ITransitionDriver? ChooseDriver(View? source, View? target) =>
        target?.Transition is null && source?.Transition is null
            ? DefaultTransition.Driver(target, source)
            : target?.Transition?.Driver(target, source) ?? source?.Transition?.Driver(target, source);
}
