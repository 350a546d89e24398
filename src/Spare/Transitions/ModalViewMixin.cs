/*
 * Takes a modal view through its lifecycle calls around an optional animation, and remembers where
 * to navigate on closing. Appear and Disappear make the Will call, hand over to PlayAnimation, and
 * finish in a callback that makes the Did call. OnWillAppear of the view stores a bookmark, which
 * Close uses up.
 */
namespace Spare;

/// <summary>Shows and hides the view on its object with the animation that is on the same object.</summary>
public sealed class ModalViewMixin : ViewOcclusion
{
    private IReadOnlyList<string>? _historyBookmark;

    private View View =>
        Object.Get<View>() ?? throw new InvalidOperationException($"{Object.Name} has no view to show.");

    public void Appear(bool animated) => RunAndLogErrors(() =>
    {
        Object.Active = true;
        var view = View;
        view.Active = view.Visible = true;
        // Input stays off until Arrive, so that the view can't be used halfway through its
        // animation.
        view.Interactive = false;
        view.WillAppear(animated);
        view.PrepareAppear();
        PlayAnimation(
            static animator => animator.Appear, static animator => animator.AppearImmediate(), animated, Arrive);

        void Arrive(bool isAnimated)
        {
            view.DidAppear(isAnimated);
            view.Interactive = true;
        }
    });

    public void Disappear(bool animated) => RunAndLogErrors(() =>
    {
        var view = View;
        view.Interactive = false;
        view.WillDisappear(animated);
        PlayAnimation(
            static animator => animator.Disappear, static animator => animator.DisappearImmediate(), animated, Leave);

        void Leave(bool isAnimated)
        {
            view.DidDisappear(isAnimated);
            // Hiding waits for the callback, since the view has to be visible while it animates
            // out.
            view.Visible = view.Active = false;
        }
    });

    /// <summary>Goes back to the URL before the view was opened.</summary>
    public void Close()
    {
        if (_historyBookmark is not { } bookmark)
            return;
        // Cleared first, so a second Close does nothing until a bookmark is stored again.
        _historyBookmark = null;
        if (bookmark.Count > 0)
            RouterSingleton.Bookmark = bookmark;
        else
            Disappear(true);
    }

    /// <summary>Stores the URL to go back to. If the view was opened from several, the one nearest to the first page is
    /// used.</summary>
    public void SetBookmark()
    {
        // With at most one entry in the router this list is empty, and Close then hides the view
        // directly.
        IReadOnlyList<string> bookmark = [.. RouterSingleton.Bookmark.Skip(1)];
        // If two entries are stored, a new list of three is ignored, and a new list of one
        // replaces them.
        if (_historyBookmark is null || bookmark.Count < _historyBookmark.Count)
            _historyBookmark = bookmark;
        Log.Message($"Pushing bookmark {string.Join(", ", _historyBookmark)}");
    }

    protected override void WakeStep()
    {
        base.WakeStep();
        SubscribeUntilDestroy(View.OnWillAppear, SetBookmark);
    }

    private static void RunAndLogErrors(Action act)
    {
        try
        {
            act();
        }
        catch (Exception error)
        {
            Log.Error(error);
        }
    }

    private void PlayAnimation(
        Func<ISimpleAnimator, Action<Action?>> play, Action<ISimpleAnimator> jump, bool animated, Action<bool> done)
    {
        var animator = Object.Get<ISimpleAnimator>();
        if (animator is not null && animated)
        {
            play(animator)(() => done(true));
            return;
        }

        // Without an animation, done runs before this method returns and gets false, even if
        // animated was true but no animator exists.
        if (animator is not null)
            jump(animator);
        done(false);
    }
}
