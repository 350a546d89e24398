/*
 * Serves a page controller in two ways, which meet in SetStatus. As its SubviewStatusDelegate it
 * is handed the pages that come and go; as an IViewLifecycle on a page it passes its own object.
 * SetStatus then writes only what the Control properties turn on.
 */
namespace Spare;

/// <summary>Activates and deactivates pages: all those of a page controller, or the one on its object.</summary>
public sealed class ViewStatusController : ViewStatusDelegate, IViewLifecycle
{
    // What is changed as a page appears and disappears.
    public bool ControlAlpha { get; init; }

    public bool ControlInteractable { get; init; }

    public bool ControlActiveStatus { get; init; }

    /// <summary>
    /// With ControlInteractable, input stays blocked until DidAppear, which follows the transition.
    /// </summary>
    public override void WillAppear(SceneObject view) => SetStatus(view, active: true, alpha: 1, interactable: false);

    public override void DidAppear(SceneObject view) => SetStatus(view, active: true, alpha: 1, interactable: true);

    /// <summary>
    /// The page stays active, because the transition still has to run on it; DidDisappear
    /// deactivates it.
    /// </summary>
    public override void WillDisappear(SceneObject view) =>
        SetStatus(view, active: true, alpha: 0, interactable: false);

    public override void DidDisappear(SceneObject view) =>
        SetStatus(view, active: false, alpha: 0, interactable: false);

    public Promise WillAppear()
    {
        WillAppear(Object);
        return Promise.Resolved();
    }

    public void DidAppear() => DidAppear(Object);

    public Promise WillDisappear()
    {
        WillDisappear(Object);
        return Promise.Resolved();
    }

    public void DidDisappear() => DidDisappear(Object);

    private void SetStatus(SceneObject view, bool active, float alpha, bool interactable)
    {
        if (ControlActiveStatus)
            view.Active = active;
        // Only alpha and input need a Group. Activation comes before this check, so it also works
        // for pages without one.
        if (view.Get<Group>() is not { } group)
            return;
        if (ControlAlpha)
            group.Alpha = alpha;
        if (ControlInteractable)
            group.Interactable = interactable;
    }
}
