namespace Tirro.Shell;

/// <summary>Leads back to the previous page by a swipe from the left edge.</summary>
public sealed class SwipeBack : Behaviour
{
    /// <summary>The speed, in logical pixels a second, at which a swipe leads back however short it is.</summary>
    private const float FlickSpeed = 400;

    private readonly ContinuousTransitionDriver _driver = new();
    private readonly GestureArea _area = new() { Vertical = false, Enabled = false };
    private bool _isSwiping;

    public required SwitchNavigationController Navigation { get; init; }

    /// <summary>Returns the page to go back to, or null.</summary>
    public required Func<PageView?> PageBehind { get; init; }

    protected override void WakeStep()
    {
        Object.Add(_driver);
        Object.Add(_area);
        _area.Panned.AddListener(Follow);
    }

    protected override void EnableStep() => Stage.Running.Pointers.Pressing.AddListener(Ready);

    protected override void DisableStep() => Stage.Running.Pointers.Pressing.RemoveListener(Ready);

    /// <summary>Enables the gesture only for presses at the edge. Elsewhere a press that slips a little is still a
    /// click.</summary>
    private void Ready(Vector2 place) => _area.Enabled = GestureArea.EdgeAt(place) == Edge.Left;

    private void Follow(GestureParameters gesture)
    {
        if (gesture is { State: GestureState.Begin, From: Edge.Left })
            Begin();
        if (!_isSwiping)
            return;
        _driver.Continue(PhaseAt(gesture.Distance.X / Stage.Running.Surface.Width));
        if (gesture.State != GestureState.End)
            return;
        _isSwiping = false;
        if (gesture.Velocity.X > FlickSpeed * Stage.Running.Surface.Density)
            _driver.Finish();
        else
            _driver.Release();
    }

    private void Begin()
    {
        if (Navigation.State != TransitionState.None || PageBehind() is not { } behind)
            return;
        _isSwiping = true;
        var here = RouterSingleton.CurrentUrl;
        Navigation.OnEndTransition.AddListener(Arrive);
        Navigation.OnCancelTransition.AddListener(Return);
        // Tells the page that it is opened.
        behind.Address = behind.Address;
        Navigation.SwitchView(behind, true, _driver);

        void Arrive(View? view)
        {
            Leave();
            // If another page was opened meanwhile, the history is right already.
            if (view != behind || RouterSingleton.CurrentUrl != here)
                return;
            behind.IsSwipedIn = true;
            RouterSingleton.GoBack();
            behind.IsSwipedIn = false;
        }

        void Return(View? view)
        {
            Leave();
            // The other page may have opened popups meanwhile.
            if (RouterSingleton.CurrentUrl == here)
                PopupManager.Instance?.OnPageLeft.Raise();
        }

        void Leave()
        {
            _isSwiping = false;
            Navigation.OnEndTransition.RemoveListener(Arrive);
            Navigation.OnCancelTransition.RemoveListener(Return);
        }
    }

    /// <summary>The phase at which an eased transition has moved as far as the finger.</summary>
    private static float PhaseAt(float way)
    {
        way = Math.Clamp(way, 0, 1);
        return MathF.Sqrt(way) / (MathF.Sqrt(way) + MathF.Sqrt(1 - way));
    }
}
