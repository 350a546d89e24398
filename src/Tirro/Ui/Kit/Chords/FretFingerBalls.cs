namespace Tirro.UI;

/// <summary>The dots of one fret, one for each string.</summary>
public sealed class FretFingerBalls : Behaviour
{
    public required IReadOnlyList<FretFingerBall> Balls { get; init; }

    /// <summary>Shows the dot of a string.</summary>
    public void SetFingerOnOnString(
        int stringIndex, string? label, string colorKey, bool animate, string? textKey = null) =>
        Balls[stringIndex].Show(colorKey, animate, label, textKey);

    public void HideAll(bool animated)
    {
        foreach (var ball in Balls)
            ball.Hide(animated);
    }

    public void PulseAllVisible()
    {
        foreach (var ball in Balls)
        {
            if (ball.IsVisible)
                ball.Pulse();
        }
    }
}
