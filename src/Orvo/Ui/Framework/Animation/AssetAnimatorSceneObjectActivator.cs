namespace Orvo.UI;

/// <summary>Lets the object of an animator be active only while something of it is seen.</summary>
public sealed class AssetAnimatorSceneObjectActivator : Component, ISimpleAnimator
{
    private SimpleAnimator Animator => Object.Get<SimpleAnimator>()
        ?? throw new InvalidOperationException($"{Object.Name} has no animator.");

    public void Appear(Action? onComplete = null)
    {
        Object.Active = true;
        Animator.Appear(onComplete);
    }

    public void Disappear(Action? onComplete = null) => Animator.Disappear(() =>
    {
        Object.Active = false;
        onComplete?.Invoke();
    });

    public void SimpleAppear() => Appear();

    public void SimpleDisappear() => Disappear();

    /// <summary>In this order: a disappearance that was still going on ends with it, and takes the object
    /// away.</summary>
    public void AppearImmediate()
    {
        Animator.AppearImmediate();
        Object.Active = true;
    }

    public void DisappearImmediate()
    {
        Animator.DisappearImmediate();
        Object.Active = false;
    }
}
