namespace Orvo.UI;

/// <summary>Lets an object appear and disappear, with an animation or at once.</summary>
public interface ISimpleAnimator
{
    void Appear(Action? onComplete = null);

    void Disappear(Action? onComplete = null);

    void AppearImmediate();

    void DisappearImmediate();
}

/// <summary>Animates panels, popups and pages as they appear and disappear.</summary>
public sealed class SimpleAnimator : AssetAnimator, ISimpleAnimator
{
    private bool _isStateSet;
    private bool _hasAnimations;
    private bool _isShown;

    public bool ShownAtStart { get; set; }

    public bool IsAnimating { get; private set; }

    /// <summary>Creates the animations once, for the layout at their first use.</summary>
    public void InitAnimations()
    {
        if (_hasAnimations)
            return;
        IsAnimating = false;
        _hasAnimations = true;
        ResetAnimations();
    }

    public void Appear(Action? onComplete = null) => SetShown(true, onComplete);

    public void Disappear(Action? onComplete = null) => SetShown(false, onComplete);

    /// <summary>Appears without a callback, so that scene events can call it.</summary>
    public void SimpleAppear() => Appear();

    public void SimpleDisappear() => Disappear();

    public void AppearImmediate() => Scrub(1, true);

    public void DisappearImmediate() => Scrub(-1, true);

    /// <summary>Jumps to a phase: from 0 to 1 the object appears, from 0 to -1 it disappears. With <paramref
    /// name="force"/>, the values are set even if the phase is the same.</summary>
    public void Scrub(float phase, bool force)
    {
        InitAnimations();
        foreach (var playing in new[] { AppearSequence, DisappearSequence })
        {
            if (playing is { IsPlaying: true })
                playing.Complete();
        }

        if ((phase > 0 ? AppearSequence : DisappearSequence) is { } sequence)
            UpdateSequence(sequence, Math.Abs(phase), force);
        _isShown = phase > 0;
    }

    protected override void StartStep()
    {
        InitAnimations();
        if (!_isStateSet && ShownAtStart)
            Scrub(1, true);
        _isStateSet = true;
    }

    private void SetShown(bool shown, Action? onComplete)
    {
        InitAnimations();
        _isStateSet = true;
        if (_isShown == shown)
        {
            IsAnimating = false;
            onComplete?.Invoke();
            return;
        }

        _isShown = shown;
        (shown ? DisappearSequence : AppearSequence)?.Pause();
        if ((shown ? AppearSequence : DisappearSequence) is not { } sequence)
            return;
        IsAnimating = true;
        sequence.Rewind();
        sequence.Completed(() =>
        {
            sequence.Completed(null);
            IsAnimating = false;
            onComplete?.Invoke();
        });
        sequence.Play();
    }
}
