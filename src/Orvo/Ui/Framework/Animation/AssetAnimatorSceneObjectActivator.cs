namespace Orvo.UI;

/// <summary>Activates an animator's object before it appears, and deactivates it after it has disappeared.</summary>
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

    public void AppearImmediate()
    {
        // First, because this ends a running disappearance, which deactivates the object.
        Animator.AppearImmediate();
        Object.Active = true;
    }

    public void DisappearImmediate()
    {
        Animator.DisappearImmediate();
        Object.Active = false;
    }
}
