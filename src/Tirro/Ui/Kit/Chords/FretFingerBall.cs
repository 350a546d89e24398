namespace Tirro.UI;

/// <summary>The dot of a finger on a string, with the number of the finger.</summary>
public sealed class FretFingerBall : Behaviour
{
    private const float ShowScaleDuration = 0.2f;
    private const float HideScaleDuration = 0.1f;
    private const float PulseDuration = 0.15f;
    private const float PulseScale = 1.12f;

    public required Graphic Ball { get; init; }

    public required TextLabel FingerLabel { get; init; }

    public required ColorStyler BallStyler { get; init; }

    public required ColorStyler LabelStyler { get; init; }

    /// <summary>The shadow, if it is an object of its own. Null if <see cref="Ball"/> draws it.</summary>
    public Graphic? Shadow { get; init; }

    public bool IsVisible { get; private set; }

    /// <summary>Shows the dot. Without <paramref name="textKey"/> the text keeps its colour. Does nothing while the
    /// fretboard is inactive.</summary>
    public void Show(string colorKey, bool animate, string? label, string? textKey = null)
    {
        if (!Object.ActiveInTree)
            return;
        Stage.Running.Tweens.Kill(this);
        IsVisible = true;
        FingerLabel.Text = label ?? "";
        BallStyler.StyleKey = colorKey;
        if (!string.IsNullOrEmpty(textKey))
            LabelStyler.StyleKey = textKey;
        SetScale(animate ? 0 : 1);
        if (!animate)
            return;
        Scale(Ball, 1, ShowScaleDuration).Ease(Ease.OutQuad);
        Scale(FingerLabel, 1, ShowScaleDuration).Ease(Ease.OutQuad);
    }

    public void Hide(bool animated)
    {
        if (animated && !IsVisible)
            return;
        Stage.Running.Tweens.Kill(this);
        IsVisible = false;
        if (!animated)
        {
            SetScale(0);
            return;
        }

        Scale(Ball, 0, HideScaleDuration).Ease(Ease.InQuad);
        Scale(FingerLabel, 0, HideScaleDuration).Ease(Ease.InQuad);
        if (Shadow is not null)
            Scale(Shadow, 0, HideScaleDuration).Ease(Ease.InQuad);
    }

    public void Pulse()
    {
        Pulse(Ball);
        Pulse(FingerLabel);
        if (Shadow is not null)
            Pulse(Shadow);
    }

    private void Pulse(Graphic part) =>
        Scale(part, PulseScale, PulseDuration).Ease(Ease.OutQuad).Repeat(2, LoopKind.BackAndForth);

    private Tween Scale(Graphic part, float to, float seconds) => part.Rect.TweenScale(to, seconds).OwnedBy(this);

    private void SetScale(float scale)
    {
        Ball.Rect.Scale = FingerLabel.Rect.Scale = new(scale);
        Shadow?.Rect.Scale = new(scale);
    }
}
