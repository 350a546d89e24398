/*
 * Runs one sequence that waits, fills the first image, pauses and fills the second. Enabling
 * empties both images and starts it, unless AppearOnEnable is off, while Appear starts it from the
 * present fill. Both paths share _filling, so a new start or disabling ends the running sequence.
 */
namespace Spare;

/// <summary>Fills two images, one after the other. All times are in seconds.</summary>
public sealed class AppearWithFill : Behaviour
{
    private Tween? _filling;

    public required Image FirstImage { get; init; }

    public required Image SecondImage { get; init; }

    public float FirstDuration { get; init; } = 0.3f;

    public float SecondDuration { get; init; } = 0.3f;

    public float InitialDelay { get; init; } = 0.3f;

    public float BetweenImagesDelay { get; init; } = 0.1f;

    public bool AppearOnEnable { get; init; } = true;

    public void Appear() => StartFilling(InitialDelay);

    public void Reset()
    {
        // Killed first, since a running fill would overwrite the zeros.
        _filling?.Kill();
        FirstImage.FillAmount = SecondImage.FillAmount = 0;
    }

    protected override void EnableStep()
    {
        if (!AppearOnEnable)
            return;
        Reset();
        // Waits longer than Appear, since the page may still be appearing.
        StartFilling(2 * InitialDelay);
    }

    protected override void DisableStep() => _filling?.Kill();

    private void StartFilling(float delay)
    {
        _filling?.Kill();
        // With the default times, Appear takes 0.3 + 0.3 + 0.1 + 0.3 = 1 second, and enabling
        // takes 1.3.
        _filling = new Sequence(this).Wait(delay).Append(FillUp(FirstImage, FirstDuration)).Wait(BetweenImagesDelay)
            .Append(FillUp(SecondImage, SecondDuration));
    }

    private static Tween FillUp(Image image, float seconds) =>
        image.TweenFloat(() => image.FillAmount, part => image.FillAmount = part, 1, seconds);
}
