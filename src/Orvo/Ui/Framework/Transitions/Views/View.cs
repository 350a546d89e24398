using Orvo.Remoting.Analytics;
using Orvo.Usage;

namespace Orvo.UI;

/// <summary>A screen, a panel or a tab that its owner shows and hides as a whole. Its object has a
/// <see cref="Group"/>.</summary>
public class View : ViewableBehaviour
{
    private Group? _renderGroup;

    /// <summary>Whether code has set the view's state already, so that the wake step doesn't change it.</summary>
    private bool _isStateSet;
    private bool _hasPreparedFirstAppear;
    private double _prepareAppearTime;
    private bool _wasFirstAppear;

    /// <summary>Whether the view is shown from the start.</summary>
    public bool Presented { get; init; }

    /// <summary>Replaces the owner's default transition.</summary>
    public ITransition? Transition { get; init; }

    public NavigationUIConfiguration? NavigationConfiguration { get; init; }

    /// <summary>Whether the object is active only while the view is visible, and takes input only when it has fully
    /// appeared.</summary>
    public bool ActivationFollowsVisibility { get; init; } = true;

    /// <summary>Raised to ask the owner to hide the view.</summary>
    public SceneEvent OnDismiss { get; } = new();

    public Group RenderGroup => _renderGroup ??=
        Object.Get<Group>() ?? throw new InvalidOperationException($"{Object.Name} is a view without a group.");

    [Derived]
    public bool Visible
    {
        get => RenderGroup.Alpha > 0;
        set
        {
            _isStateSet = true;
            RenderGroup.Alpha = value ? 1 : 0;
        }
    }

    [Derived]
    public bool Interactive
    {
        get => RenderGroup.Interactable;
        set
        {
            _isStateSet = true;
            RenderGroup.Interactable = value;
            RenderGroup.IsHitTestVisible = value;
        }
    }

    [Derived]
    public bool Active
    {
        get => Object.Active;
        set
        {
            _isStateSet = true;
            Object.Active = value;
        }
    }

    /// <summary>Runs once, before the view first appears.</summary>
    public override void PrepareFirstAppear() { }

    public override void PrepareAppear()
    {
        _prepareAppearTime = Stage.Running.Clock.RealTime;
        _wasFirstAppear = !_hasPreparedFirstAppear;
    }

    public override void WillAppear(bool animated)
    {
        if (!_hasPreparedFirstAppear)
        {
            PrepareFirstAppear();
            _hasPreparedFirstAppear = true;
        }

        _isStateSet = true;
        if (ActivationFollowsVisibility)
            Active = true;
        base.WillAppear(animated);
    }

    public override void UpdateAppear(float phase) { }

    public override void CancelAppear(bool animated)
    {
        if (ActivationFollowsVisibility)
            Active = false;
        base.CancelAppear(animated);
    }

    public override void DidAppear(bool animated)
    {
        Analytics.Track(new AppPerformanceEvent
        {
            Type = _wasFirstAppear ? "view_open_first" : "view_open", SubType = Name,
            Value = Stage.Running.Clock.RealTime - _prepareAppearTime,
        });
        AppPerformance.Instance?.StartFpsTracking(Name);
        if (ActivationFollowsVisibility)
            Interactive = true;
        base.DidAppear(animated);
    }

    public override void WillDisappear(bool animated)
    {
        if (ActivationFollowsVisibility)
            Interactive = false;
        base.WillDisappear(animated);
    }

    public override void UpdateDisappear(float phase) { }

    public override void CancelDisappear(bool animated)
    {
        if (ActivationFollowsVisibility)
            Interactive = true;
        base.CancelDisappear(animated);
    }

    public override void DidDisappear(bool animated)
    {
        AppPerformance.Instance?.StopFpsTracking();
        base.DidDisappear(animated);
        if (ActivationFollowsVisibility)
            Active = false;
    }

    public void Dismiss() => OnDismiss.Raise();

    /// <summary>Sets the initial state, unless the view was already shown or hidden before it woke.</summary>
    protected override void WakeStep()
    {
        base.WakeStep();
        if (_isStateSet)
            return;
        Visible = Presented;
        Interactive = Presented;
        if (ActivationFollowsVisibility)
            Active = Presented;
    }
}
