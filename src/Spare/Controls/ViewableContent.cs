/*
 * Passes each call about the view's appearance on to the matching event, apart from the progress
 * updates. It keeps no state and checks no order, so listeners see exactly the sequence of calls
 * that the caller makes.
 */
namespace Orvo.UI.Visual;

/// <summary>Raises events when the view with this content appears and disappears.</summary>
public sealed class ViewableContent : BasicBehaviour, IViewable
{
    public SceneEvent OnPrepareFirstAppear { get; init; } = new();
    public SceneEvent OnPrepareAppear { get; init; } = new();

    // The argument of the following events says whether the change is animated.
    public EngineEventWithBool OnWillAppear { get; init; } = new();
    public EngineEventWithBool OnDidAppear { get; init; } = new();
    public EngineEventWithBool OnCancelAppear { get; init; } = new();
    public EngineEventWithBool OnWillDisappear { get; init; } = new();
    public EngineEventWithBool OnDidDisappear { get; init; } = new();
    public EngineEventWithBool OnCancelDisappear { get; init; } = new();

    /// <summary>
    /// Doesn't check that this is the first time, so a second call raises the event again.
    /// </summary>
    public void PrepareFirstAppear() => OnPrepareFirstAppear.Raise();

    public void PrepareAppear() => OnPrepareAppear.Raise();

    public void WillAppear(bool animated) => OnWillAppear.Raise(animated);

    /// <summary>
    /// Does nothing, so listeners learn of the start and end of a change but not of its phases.
    /// </summary>
    public void UpdateAppear(float phase) { }

    public void CancelAppear(bool animated) => OnCancelAppear.Raise(animated);

    public void DidAppear(bool animated) => OnDidAppear.Raise(animated);

    public void WillDisappear(bool animated) => OnWillDisappear.Raise(animated);

    public void UpdateDisappear(float phase) { }

    public void CancelDisappear(bool animated) => OnCancelDisappear.Raise(animated);

    public void DidDisappear(bool animated) => OnDidDisappear.Raise(animated);
}
