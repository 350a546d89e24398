/*
 * Turns the will, did and cancel calls of a transition into parameterless events, so listeners
 * don't learn whether it was animated; preparation and progress are left to subclasses and raise
 * nothing here.
 */
namespace Orvo.UI;

/// <summary>Raises scene events at the steps of being shown and hidden.</summary>
public abstract class ViewableBehaviour : LifecycleBehaviour, IViewable
{
    public SceneEvent OnWillAppear { get; } = new();

    public SceneEvent OnDidAppear { get; } = new();

    public SceneEvent OnCancelAppear { get; } = new();

    public SceneEvent OnWillDisappear { get; } = new();

    public SceneEvent OnDidDisappear { get; } = new();

    public SceneEvent OnCancelDisappear { get; } = new();

    /// <summary>
    /// View calls this from its first WillAppear, thus after PrepareAppear during navigation.
    /// </summary>
    public abstract void PrepareFirstAppear();

    public abstract void PrepareAppear();

    public abstract void UpdateAppear(float phase);

    public abstract void UpdateDisappear(float phase);

    public virtual void WillAppear(bool animated) => OnWillAppear.Raise();

    public virtual void CancelAppear(bool animated) => OnCancelAppear.Raise();

    public virtual void DidAppear(bool animated) => OnDidAppear.Raise();

    public virtual void WillDisappear(bool animated) => OnWillDisappear.Raise();

    public virtual void CancelDisappear(bool animated) => OnCancelDisappear.Raise();

    /// <summary>
    /// Overrides must call the base or listeners hear nothing; View does so before deactivating its
    /// object.
    /// </summary>
    public virtual void DidDisappear(bool animated) => OnDidDisappear.Raise();
}
