namespace Orvo.UI;

/// <summary>Moves the parts of a view's content as the view itself comes or goes.</summary>
public sealed class ViewContentAnimator : AssetAnimator
{
    /// <summary>Which container to animate; all of them where there is none at this place.</summary>
    public int TransitionIndex { get; set; }

    public bool IsPresenting { get; set; }

    /// <summary>Whether the content comes, as far as it has been moved.</summary>
    public bool IsAppearing { get; private set; }

    public bool IsDisappearing { get; private set; }

    public Sequence? ActiveSequence => IsPresenting ? AppearSequence : DisappearSequence;

    public Sequence? PassiveSequence => IsPresenting ? DisappearSequence : AppearSequence;

    protected override IEnumerable<SceneObject> CurrentAssetAnimationContainers =>
        TransitionIndex < AssetAnimationContainers.Count
            ? [AssetAnimationContainers[TransitionIndex]]
            : AssetAnimationContainers;

    /// <summary>For the layout that there is now. What was moved out before is first put back, for that is where it
    /// belongs.</summary>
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
