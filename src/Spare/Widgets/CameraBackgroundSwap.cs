/*
 * Counts the callers that need a dark background, and sets the colour at the start and after each
 * push or pop. Each push needs one pop, or the background stays dark.
 */
namespace Spare;

/// <summary>Darkens the background behind all pages as long as at least one caller needs it.</summary>
public sealed class CameraBackgroundSwap : Behaviour
{
    private int _darkCounter;

    public required Colour Bright { get; init; }

    public required Colour Dark { get; init; }

    public void PushDarkBackground() => ChangeDarkCounter(1);

    public void PopDarkBackground() => ChangeDarkCounter(-1);

    public void SetDarkBackgroundColor() => Stage.Running.Surface.Background = Dark;

    public void SetBrightBackgroundColor() => Stage.Running.Surface.Background = Bright;

    protected override void StartStep() => UpdateBackground();

    private void ChangeDarkCounter(int change)
    {
        Contract.Assert(_darkCounter >= 0, "Invalid lock counter value");
        _darkCounter += change;
        UpdateBackground();
    }

    private void UpdateBackground()
    {
        // After two pushes and one pop the counter is 1, so the background is still dark.
        if (_darkCounter > 0)
            SetDarkBackgroundColor();
        else
            SetBrightBackgroundColor();
    }
}
