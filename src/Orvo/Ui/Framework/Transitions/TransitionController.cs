namespace Orvo.UI;

/// <summary>Runs transitions: notifies both views of each step, and passes the progress to their animators. If a new
/// transition needs a view that is still in one, the older transition jumps to its end.</summary>
public sealed class TransitionController : BasicBehaviour
{
    private readonly List<Animation> _animations = [];

    /// <summary>A running transition.</summary>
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

        public void End(bool animated)
        {
            try
            {
                // First the animators, because listeners of the views may start another transition with them.
                Presenter?.Finish();
                Dismissal?.Finish();
                Dismissal?.View.DidDisappear(animated);
            }
            finally
            {
                try
                {
                    // Runs even if the old view has thrown. Otherwise the new view could never be used.
                    Presenter?.View.DidAppear(animated);
                }
                finally
                {
                    // Runs even if a view has thrown. Otherwise the caller could never open another page.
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

    /// <summary>Runs a transition. The callback gets true at its end, or false if it was cancelled.</summary>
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
            // If the new view fails, the old one stays.
            animation.Cancel();
            throw;
        }

        if (animated)
        {
            _animations.Add(animation);
            EndIfDone(animation);
            return;
        }

        animation.End(false);
    }

    /// <summary>Immediately ends the transition that shows or hides this view.</summary>
    public void Clear(View view)
    {
        if (_animations.Find(a => a.Dismissal?.View == view || a.Presenter?.View == view) is { } animation)
            ForceEnd(animation);
    }

    protected override void UpdateStep()
    {
        if (_animations.Count == 0)
            return;
        // Iterates over a copy, since listeners may start and end transitions.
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
                ForceEnd(animation);
        }
    }

    private void Begin(Animation animation, bool animated)
    {
        var dismissal = animation.Dismissal;
        var presenter = animation.Presenter;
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
            // It would otherwise throw again in each frame.
            if (_animations.Remove(animation))
                animation.End(true);
            throw;
        }

        EndIfDone(animation);
    }

    private void EndIfDone(Animation animation)
    {
        var state = animation.Driver.State;
        if (state is not (TransitionState.Completed or TransitionState.Canceled) || !_animations.Remove(animation))
            return;
        if (state == TransitionState.Completed)
            animation.End(true);
        else
            animation.Cancel();
    }

    /// <summary>Ends the transition now, as if it had run to its end.</summary>
    private void ForceEnd(Animation animation)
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
