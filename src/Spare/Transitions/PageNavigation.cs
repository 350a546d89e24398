namespace Orvo.UI;

/// <summary>Shows one of several tabs. It only computes their position, to which listeners move them.</summary>
public sealed class PageNavigation : BasicBehaviour
{
    /// <summary>The exponent of the distance in a movement's duration. Below 1, longer distances are faster.</summary>
    private const float DistanceExponent = 0.67f;

    private TabSwitch? _runningSwitch;
    private Routine? _routine;
    private float _transitionState;

    /// <summary>A running change to the tab with this index.</summary>
    private sealed record TabSwitch(View? Previous, View? Next, int Index, bool IsAnimated)
    {
        public bool HasBegunAppearing { get; set; }
    }

    /// <summary>The views, by default those of the direct children.</summary>
    public IReadOnlyList<View> Views { get; set; } = [];

    /// <summary>The duration per tab in seconds. Longer distances are a little faster.</summary>
    public float TransitionDuration { get; init; }

    /// <summary>The index of the current tab, or -1.</summary>
    public int CurrentTabIndex { get; set; }

    public EngineEventWithInt OnTabSelected { get; } = new();

    /// <summary>Raised with each new <see cref="TransitionState"/>, to move the tabs.</summary>
    public EngineEventWithFloat OnTransitionAnimationFrame { get; } = new();

    public View? CurrentView { get; private set; }

    /// <summary>The position of the tabs: 0 shows the first one, 1 the second.</summary>
    public float TransitionState
    {
        get => _transitionState;
        set
        {
            _transitionState = value;
            OnTransitionAnimationFrame.Raise(value);
        }
    }

    public void SelectTab(int index) => SelectTab(index, TransitionDuration > 0);

    public void SelectTab(string name) => SelectTab(name, TransitionDuration > 0);

    public void SelectTabImmediate(int index) => SelectTab(index, false);

    public void SelectTabImmediate(string name) => SelectTab(name, false);

    public void SelectTab(string name, bool animated)
    {
        for (var index = 0; index < Views.Count; index++)
        {
            if (Views[index].Object.Name == name)
            {
                SelectTab(index, animated);
                return;
            }
        }
    }

    public void SelectTab(int index, bool animated)
    {
        if (!Enabled)
        {
            CurrentTabIndex = index;
            return;
        }

        OnTabSelected.Raise(index);
        var next = index < 0 ? null : Views[index];
        if (next == CurrentView)
            return;
        var previous = CancelSwitch() ? null : CurrentView;
        CurrentView = next;
        CurrentTabIndex = index;
        _runningSwitch = new(previous, next, index, animated);
        _routine = StartRoutine(RunSwitch(_runningSwitch));
    }

    public void CurrentViewDidDisappear()
    {
        CurrentView?.DidDisappear(true);
        CurrentView = null;
        CurrentTabIndex = -1;
    }

    protected override void WakeStep()
    {
        if (Views.Count == 0)
            Views = [.. Object.Children.Select(static child => child.Get<View>()).OfType<View>()];
        foreach (var view in Views)
        {
            view.Visible = true;
            view.Interactive = false;
            view.Active = false;
        }
    }

    protected override void EnableStep() => SelectTab(CurrentTabIndex, false);

    /// <summary>Completes the movement, because nothing moves on an inactive object.</summary>
    protected override void DisableStep()
    {
        _routine?.Stop();
        if (_runningSwitch is { } tabSwitch)
            FinishSwitch(tabSwitch);
    }

    private IEnumerator<Wait> RunSwitch(TabSwitch tabSwitch)
    {
        if (tabSwitch.Previous is { } previous)
        {
            previous.WillDisappear(tabSwitch.IsAnimated);
            previous.Interactive = false;
            yield return Wait.EndOfFrame;
            yield return Wait.EndOfFrame;
        }

        // A listener may have selected another tab.
        if (_runningSwitch != tabSwitch)
            yield break;
        BeginAppear(tabSwitch);
        var from = TransitionState;
        var distance = tabSwitch.Index - from;
        var seconds = tabSwitch.IsAnimated ? TransitionDuration * MathF.Pow(MathF.Abs(distance), DistanceExponent) : 0;
        for (var time = 0f; time < seconds && _runningSwitch == tabSwitch; time += Stage.Running.Clock.Delta)
        {
            TransitionState = from + distance * Ease.OutQuad.Evaluate(time / seconds);
            yield return Wait.NextFrame;
        }

        if (_runningSwitch == tabSwitch)
            FinishSwitch(tabSwitch);
    }

    private static void BeginAppear(TabSwitch tabSwitch)
    {
        tabSwitch.HasBegunAppearing = true;
        tabSwitch.Next?.WillAppear(tabSwitch.IsAnimated);
        tabSwitch.Next?.PrepareAppear();
    }

    private void FinishSwitch(TabSwitch tabSwitch)
    {
        _runningSwitch = null;
        if (!tabSwitch.HasBegunAppearing)
            BeginAppear(tabSwitch);
        tabSwitch.Previous?.DidDisappear(tabSwitch.IsAnimated);
        tabSwitch.Next?.DidAppear(true);
        tabSwitch.Next?.Interactive = true;
        TransitionState = tabSwitch.Index;
    }

    /// <summary>Cancels a running change, after which neither of its tabs is shown. Returns false if there is
    /// none.</summary>
    private bool CancelSwitch()
    {
        if (_runningSwitch is not { } tabSwitch)
            return false;
        _routine?.Stop();
        _runningSwitch = null;
        if (tabSwitch.HasBegunAppearing)
            tabSwitch.Next?.CancelAppear(true);
        tabSwitch.Previous?.DidDisappear(true);
        return true;
    }
}
