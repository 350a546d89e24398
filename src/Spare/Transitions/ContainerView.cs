namespace Orvo.UI;

/// <summary>A view with child views, of which the current one appears and disappears with it.</summary>
public class ContainerView : View
{
    private View? _transitionChild;

    public required NavigationController Navigation { get; init; }

    public override void WillAppear(bool animated)
    {
        base.WillAppear(animated);
        _transitionChild = Navigation.CurrentView;
        _transitionChild?.WillAppear(false);
    }

    public override void CancelAppear(bool animated)
    {
        ReleaseTransitionChild()?.CancelAppear(false);
        base.CancelAppear(animated);
    }

    public override void DidAppear(bool animated)
    {
        ReleaseTransitionChild()?.DidAppear(false);
        base.DidAppear(animated);
    }

    public override void WillDisappear(bool animated)
    {
        base.WillDisappear(animated);
        _transitionChild = Navigation.CurrentView;
        _transitionChild?.WillDisappear(false);
    }

    public override void CancelDisappear(bool animated)
    {
        ReleaseTransitionChild()?.CancelDisappear(false);
        base.CancelDisappear(animated);
    }

    public override void DidDisappear(bool animated)
    {
        ReleaseTransitionChild()?.DidDisappear(false);
        base.DidDisappear(animated);
    }

    /// <summary>Returns the child of the running transition. Returns null if another child has replaced it, which the
    /// navigation has already notified.</summary>
    private View? ReleaseTransitionChild()
    {
        var child = _transitionChild;
        _transitionChild = null;
        return child == Navigation.CurrentView ? child : null;
    }
}
