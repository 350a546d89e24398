using Orvo.Music.Strum;

namespace Tirro.Practice;

/// <summary>Shakes a string and lets it glow when it is struck.</summary>
public sealed class StringShaker : Behaviour
{
    private Vector2 _originalPosition;
    private Sequence? _highlightSequence;
    private Routine? _shaking;

    public required RoundedImage Image { get; init; }

    /// <summary>How far an upstroke moves the string.</summary>
    public Vector2 UpStroke { get; init; } = new(0, 3);

    /// <summary>How far a downstroke moves the string.</summary>
    public Vector2 DownStroke { get; init; } = new(0, -3);

    /// <summary>The seconds for which the string shakes.</summary>
    public float Duration { get; init; } = 0.2f;

    /// <summary>How many times the string swings back.</summary>
    public int Vibrato { get; init; } = 1;

    /// <summary>How far the string also swings to the other side, from 0 to 1.</summary>
    public float Elasticity { get; init; } = 1;

    /// <summary>Whether the string only moves by whole units.</summary>
    public bool Snapping { get; init; }

    /// <summary>The seconds from an upstroke until the string shakes, since the hand reaches some strings
    /// later.</summary>
    public float DelayUp { get; init; }

    /// <summary>The seconds from a downstroke until the string shakes.</summary>
    public float DelayDown { get; init; }

    /// <summary>Whether the string glows when it is struck.</summary>
    public bool Highlight { get; init; }
    public Colour HighlightColor { get; init; } = Colour.White;

    /// <summary>How wide the soft edges of the string are while it glows.</summary>
    public float HighlightFalloffDistance { get; init; }

    /// <summary>How many times thicker the string is while it glows.</summary>
    public float HighlightScaleY { get; init; } = 4;

    public void Shake(StrokeType strokeType) =>
        Shake(strokeType, strokeType == StrokeType.Upstroke ? DelayUp : DelayDown);

    /// <summary>Shakes the string without its delay, when the hand is seen to pass it.</summary>
    public void ShakeImmediately(StrokeType strokeType) => Shake(strokeType, 0);

    protected override void WakeStep()
    {
        _originalPosition = Image.Rect.Position;
        if (Highlight)
            _highlightSequence = CreateHighlight();
    }

    protected override void DestroyStep() => _highlightSequence?.Kill();

    private void Shake(StrokeType strokeType, float delay)
    {
        // The string is inactive while a video takes the place of its picture.
        if (!ActiveAndEnabled || strokeType is not (StrokeType.Downstroke or StrokeType.Upstroke))
            return;
        _shaking?.Stop();
        _shaking = StartRoutine(ShakeLater(strokeType == StrokeType.Upstroke ? UpStroke : DownStroke, delay));
    }

    private IEnumerator<Wait> ShakeLater(Vector2 push, float delay)
    {
        yield return delay > 0 ? Wait.Seconds(delay) : Wait.NextFrame;
        Stage.Running.Tweens.Kill(Image.Rect);
        Image.Rect.Position = _originalPosition;
        Image.Rect.PunchPosition(push, Duration, Vibrato, Elasticity, Snapping);
        _highlightSequence?.Rewind();
        _highlightSequence?.Play();
    }

    /// <summary>Creates the glow, which starts bright and fades.</summary>
    private Sequence CreateHighlight()
    {
        var colour = Image.Colour;
        var softness = Image.Softness;
        Sequence glow = new(this);
        glow.Insert(0, this.TweenFloat(static () => 1, Glow, 0, Duration));
        glow.KeepAfterEnd().Paused();
        return glow;

        void Glow(float strength)
        {
            Image.Colour = Colour.Lerp(colour, HighlightColor, strength);
            Image.Softness = float.Lerp(softness, HighlightFalloffDistance, strength);
            Image.Rect.Scale = new(1, float.Lerp(1, HighlightScaleY, strength));
        }
    }
}
