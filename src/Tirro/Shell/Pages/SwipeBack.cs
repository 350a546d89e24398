namespace Tirro.Shell;

/// <summary>A finger that comes in over the left edge draws the page before this one back in.</summary>
public sealed class SwipeBack : Behaviour
{
    /// <summary>Logical pixels a second that lead back from anywhere on the way.</summary>
    private const float FlickSpeed = 400;

    private readonly ContinuousTransitionDriver _driver = new();
    private readonly GestureArea _area = new() { Vertical = false, Enabled = false };
    private bool _isSwiping;

    public required SwitchNavigationController Navigation { get; init; }

    /// <summary>None where there is no way back.</summary>
    public required Func<PageView?> PageBehind { get; init; }

    protected override void WakeStep()
    {
        Object.Add(_driver);
        Object.Add(_area);
        _area.Panned.AddListener(Follow);
    }

    protected override void EnableStep() => Stage.Running.Pointers.Pressing.AddListener(Ready);

    protected override void DisableStep() => Stage.Running.Pointers.Pressing.RemoveListener(Ready);

    /// <summary>The area takes drags only from the edge: anywhere else a press that slips a little is still a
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
        // As whenever a page is opened.
        behind.Address = behind.Address;
        Navigation.SwitchView(behind, true, _driver);

        void Arrive(View? view)
        {
            Leave();
            // Whoever has opened another page meanwhile has also taken care of the history.
            if (view != behind || RouterSingleton.CurrentUrl != here)
                return;
            behind.IsSwipedIn = true;
            RouterSingleton.GoBack();
            behind.IsSwipedIn = false;
        }

        void Return(View? view)
        {
            Leave();
            // What the page has asked meanwhile goes with it.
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

    /// <summary>Pages ease in and out, so this is the phase at which they have gone as far as the finger.</summary>
    private static float PhaseAt(float way)
    {
        way = Math.Clamp(way, 0, 1);
        return MathF.Sqrt(way) / (MathF.Sqrt(way) + MathF.Sqrt(1 - way));
    }
}
