/*
 * Plays the appear or disappear sequence that the base class builds, or jumps to a point in it,
 * and remembers which state was last requested. Appear and Disappear go through SetShown, which
 * plays over time, while the immediate variants go through Scrub, which sets the values directly.
 * Both create the sequences if needed, so they can be called before StartStep.
 */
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
    /// <summary>
    /// Also set by SetShown, so that ShownAtStart doesn't override an earlier request.
    /// </summary>
    private bool _isStarted;
    private bool _isInitialised;
    /// <summary>
    /// Initially false, so a first Disappear plays nothing and only calls back.
    /// </summary>
    private bool _isShown;

    public bool ShownAtStart { get; set; }

    public bool IsAnimating { get; private set; }

    /// <summary>Creates the animations once, for the layout at their first use.</summary>
    public void InitAnimations()
    {
        if (_isInitialised)
            return;
        IsAnimating = false;
        _isInitialised = true;
        ResetAnimations();
    }

    public void Appear(Action? onComplete = null) => SetShown(true, onComplete);

    public void Disappear(Action? onComplete = null) => SetShown(false, onComplete);

    public void SimpleAppear() => Appear();

    public void SimpleDisappear() => Disappear();

    public void AppearImmediate() => Scrub(1, true);

    public void DisappearImmediate() => Scrub(-1, true);

    /// <summary>Sets the phase, from 1 for shown to -1 for hidden.</summary>
    public void Scrub(float phase, bool force)
    {
        InitAnimations();
        // Completed before the jump, since a sequence ends at its own final values and its
        // callback may deactivate the object.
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
        if (!_isStarted && ShownAtStart)
            Scrub(1, true);
        _isStarted = true;
    }

    private void SetShown(bool shown, Action? onComplete)
    {
        InitAnimations();
        _isStarted = true;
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
        // A finished sequence stays at its end, so it has to return to its start to play again.
        sequence.Rewind();
        sequence.Completed(() =>
        {
            // Cleared before onComplete runs, which may start an animation with a callback of its
            // own.
            sequence.Completed(null);
            IsAnimating = false;
            onComplete?.Invoke();
        });
        sequence.Play();
    }
}
