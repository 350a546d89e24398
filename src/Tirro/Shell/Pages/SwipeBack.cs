namespace Tirro.Shell;

/// <summary>Goes back to the previous page when the learner swipes from the left edge.</summary>
public sealed class SwipeBack : Behaviour
{
    /// <summary>The speed, in logical pixels a second, at which a swipe leads back however short it is.</summary>
    private const float FlickSpeed = 400;

    private readonly ContinuousTransitionDriver _driver = new();
    private readonly GestureArea _gestureArea = new() { Vertical = false, Enabled = false };
    private bool _isSwiping;

    public required SwitchNavigationController Navigation { get; init; }

    /// <summary>Returns the page to go back to, or null.</summary>
    public required Func<PageView?> FindPreviousPage { get; init; }

    protected override void WakeStep()
    {
        Object.Add(_driver);
        Object.Add(_gestureArea);
        _gestureArea.Panned.AddListener(OnPanned);
        _gestureArea.EdgeSwiped.AddListener((_, _) => OnSwiped());
    }

    protected override void EnableStep() => Stage.Running.Pointers.Pressing.AddListener(EnableAtEdge);

    protected override void DisableStep() => Stage.Running.Pointers.Pressing.RemoveListener(EnableAtEdge);

    /// <summary>Enables the gesture only for presses at the edge. Elsewhere a press that slips a little is still a
    /// click.</summary>
    private void EnableAtEdge(Vector2 position) => _gestureArea.Enabled = GestureArea.EdgeAt(position) == Edge.Left;

    private void OnPanned(GestureParameters gesture)
    {
        if (gesture is { State: GestureState.Begin, From: Edge.Left })
            Begin();
        if (!_isSwiping)
            return;
        _driver.Continue(GetPhase(gesture.Distance.X / Stage.Running.Surface.Width));
        if (gesture.State != GestureState.End)
            return;
        _isSwiping = false;
        if (gesture.Velocity.X > FlickSpeed * Stage.Running.Surface.Density)
            _driver.Finish();
        else
            _driver.Release();
    }

    /// <summary>Goes back to a page that hasn't followed the finger.</summary>
    private void OnSwiped()
    {
        if (FindPreviousPage() is { } previousPage && !FollowsFinger(previousPage))
            RouterSingleton.GoBack();
    }

    /// <summary>False for the current page, which may show the previous URL too, and for deeper ones, which come from
    /// the right.</summary>
    private bool FollowsFinger(PageView page) =>
        page != Navigation.CurrentView && page.Entry.Depth <= (Navigation.CurrentView as PageView)?.Entry.Depth;

    private void Begin()
    {
        if (Navigation.State != TransitionState.None || FindPreviousPage() is not { } previousPage
            || !FollowsFinger(previousPage))
        {
            return;
        }

        _isSwiping = true;
        var startUrl = RouterSingleton.CurrentUrl;
        Navigation.OnEndTransition.AddListener(OnArrived);
        Navigation.OnCancelTransition.AddListener(OnCancelled);
        previousPage.IsSwipedIn = true;
        // Setting the URL tells the page that it is opened. A search may have changed it since the last time.
        var (url, route) = ($"{RouterSingleton.PreviousUrl}", previousPage.Entry.Route + "/");
        previousPage.Url = url.StartsWith(route, StringComparison.Ordinal)
            ? Url.Parse(url[route.Length..]) : previousPage.Url;
        Navigation.SwitchView(previousPage, true, _driver);

        void OnArrived(View? view)
        {
            Unsubscribe();
            // If another page was opened meanwhile, the history is right already.
            if (view == previousPage && RouterSingleton.CurrentUrl == startUrl)
                RouterSingleton.GoBack();
            previousPage.IsSwipedIn = false;
        }

        void OnCancelled(View? view)
        {
            Unsubscribe();
            previousPage.IsSwipedIn = false;
            // The other page may have opened popups meanwhile.
            if (RouterSingleton.CurrentUrl == startUrl)
                PopupManager.Instance?.OnPageLeft.Raise();
        }

        void Unsubscribe()
        {
            _isSwiping = false;
            Navigation.OnEndTransition.RemoveListener(OnArrived);
            Navigation.OnCancelTransition.RemoveListener(OnCancelled);
        }
    }

    /// <summary>The phase at which an eased transition has moved as far as the finger.</summary>
    private static float GetPhase(float distance)
    {
        distance = Math.Clamp(distance, 0, 1);
        // Inverts BasicTransition.EaseInEaseOut, which is t² / (t² + (1 - t)²).
        return MathF.Sqrt(distance) / (MathF.Sqrt(distance) + MathF.Sqrt(1 - distance));
    }
}
