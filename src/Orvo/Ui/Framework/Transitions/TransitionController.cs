namespace Orvo.UI;

/// <summary>Runs transitions: tells both views of each step, and their animators of the phase. A view that is wanted
/// again meanwhile jumps to the end of its running transition.</summary>
public sealed class TransitionController : BasicBehaviour
{
    private readonly List<Animation> _animations = [];

    private sealed record Animation(
        ITransitionAnimator? Dismissal, ITransitionAnimator? Presenter, ITransitionDriver Driver,
        Action<bool>? Complete)
    {
        public void Apply(float phase)
        {
            Dismissal?.Apply(phase);
            Dismissal?.View.UpdateDisappear(phase);
            Presenter?.Apply(phase);
            Presenter?.View.UpdateAppear(phase);
        }

        /// <summary>The animators let go first, for whoever hears of the end may show the same views again.</summary>
        public void End(bool animated)
        {
            try
            {
                Presenter?.Finish();
                Dismissal?.Finish();
                Dismissal?.View.DidDisappear(animated);
            }
            finally
            {
                try
                {
                    // Nobody could use it before.
                    Presenter?.View.DidAppear(animated);
                }
                finally
                {
                    // Whoever waits for this page would open no other one.
                    Complete?.Invoke(true);
                }
            }
        }

        public void Cancel()
        {
            Presenter?.Cancel();
            Dismissal?.Cancel();
            Dismissal?.View.CancelDisappear(true);
            Presenter?.View.CancelAppear(true);
            Complete?.Invoke(false);
        }
    }

    /// <summary>The callback hears whether the transition has reached its end, or was cancelled.</summary>
    public void Transition(
        ITransitionAnimator? dismissal, ITransitionAnimator? presenter, ITransitionDriver driver,
        Action<bool>? complete = null)
    {
        driver.Begin();
        var animated = driver.State != TransitionState.Completed && Object.ActiveInTree;
        Animation animation = new(dismissal, presenter, driver, complete);
        try
        {
            Begin(animation, animated);
            animation.Apply(animated ? driver.Phase : 1);
        }
        catch
        {
            // Where the new view can't come, the old one goes on as before.
            animation.Cancel();
            throw;
        }

        if (animated)
        {
            _animations.Add(animation);
            EndWhenDone(animation);
            return;
        }

        animation.End(false);
    }

    /// <summary>Ends the transition at once that shows or hides the view.</summary>
    public void Clear(View view)
    {
        if (_animations.Find(a => a.Dismissal?.View == view || a.Presenter?.View == view) is { } animation)
            Force(animation);
    }

    /// <summary>Those who hear of an end may begin something new, so the list is walked as it was.</summary>
    protected override void UpdateStep()
    {
        if (_animations.Count == 0)
            return;
        foreach (var animation in _animations.ToArray())
        {
            if (_animations.Contains(animation))
                Advance(animation);
        }
    }

    protected override void DisableStep()
    {
        foreach (var animation in _animations.ToArray())
        {
            if (_animations.Contains(animation))
                Force(animation);
        }
    }

    private void Begin(Animation animation, bool animated)
    {
        var (dismissal, presenter) = (animation.Dismissal, animation.Presenter);
        if (dismissal is not null)
        {
            Clear(dismissal.View);
            dismissal.View.WillDisappear(animated);
        }

        if (presenter is not null)
        {
            Clear(presenter.View);
            presenter.View.WillAppear(animated);
        }

        dismissal?.Begin();
        presenter?.Begin();
    }

    private void Advance(Animation animation)
    {
        try
        {
            animation.Apply(animation.Driver.Phase);
        }
        catch
        {
            // Else it would fail in each frame from now on.
            if (_animations.Remove(animation))
                animation.End(true);
            throw;
        }

        EndWhenDone(animation);
    }

    private void EndWhenDone(Animation animation)
    {
        var state = animation.Driver.State;
        if (state is not (TransitionState.Completed or TransitionState.Canceled) || !_animations.Remove(animation))
            return;
        if (state == TransitionState.Completed)
            animation.End(true);
        else
            animation.Cancel();
    }

    private void Force(Animation animation)
    {
        _animations.Remove(animation);
        try
        {
            animation.Apply(1);
        }
        finally
        {
            animation.End(true);
        }
    }
}
