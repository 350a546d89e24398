namespace Orvo.UI;

/// <summary>Animates the parts of a view's content when the view appears and disappears.</summary>
public sealed class ViewContentAnimator : AssetAnimator
{
    /// <summary>The index of the container to animate. If there is no such container, all are animated.</summary>
    public int TransitionIndex { get; set; }

    public bool IsPresenting { get; set; }

    /// <summary>Whether the latest animation is the one with which the content appears.</summary>
    public bool IsAppearing { get; private set; }

    public bool IsDisappearing { get; private set; }

    public Sequence? ActiveSequence => IsPresenting ? AppearSequence : DisappearSequence;

    public Sequence? PassiveSequence => IsPresenting ? DisappearSequence : AppearSequence;

    protected override IEnumerable<SceneObject> CurrentAssetAnimationContainers =>
        TransitionIndex < AssetAnimationContainers.Count
            ? [AssetAnimationContainers[TransitionIndex]]
            : AssetAnimationContainers;

    /// <summary>Creates the animations for the current layout. Parts that were moved out are put back first, since
    /// their position then becomes the final one.</summary>
    public void Begin()
    {
        if (AppearSequence is { } earlier)
            UpdateSequence(earlier, 1, true);
        ResetAnimations();
        if (PassiveSequence is { } passive)
            UpdateSequence(passive, 1, false);
        Apply(0);
    }

    public void Apply(float phase)
    {
        if (ActiveSequence is { } active)
            UpdateSequence(active, phase, false);
        IsAppearing = IsPresenting;
        IsDisappearing = !IsPresenting;
    }
}
