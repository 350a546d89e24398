using Orvo.Music;
using Tirro.UI;

namespace Tirro.PlayAlong;

/// <summary>The marker of a chord above its beat. When the chord was heard, it gets a ring and a check mark.</summary>
internal sealed class TirroKaraokeScrollingPlaybackChord
{
    private const float EdgeWidth = 3;
    private const float CheckSize = 16;
    private const float RevealSeconds = 0.25f;

    /// <summary>The size to which the pulse grows, relative to the marker. More would cover the row above.</summary>
    private const float MaxPulseScale = 1.65f;

    private readonly RectNode _rect;
    private readonly ChordBall _ball;
    private readonly Group _check = new() { Alpha = 0 };
    private readonly TirroBeatBall _stringToPluck;

    /// <summary>The capsule with the string to pluck, below the marker.</summary>
    private readonly SceneObject _stringBadge;

    public TirroKaraokeScrollingPlaybackChord(RowMetrics metrics)
    {
        _rect = metrics.BuildRectOnBeatLine(0, metrics.MarkerSize);
        _ball = ChordBalls.Build(Anchored.Middle(metrics.MarkerSize, metrics.MarkerSize), pulseReach: MaxPulseScale);
        _stringToPluck = new(metrics, Anchored.Middle(0, 0));
        _stringBadge = new("String below")
        {
            Anchored.Middle(
                metrics.SignSize * TirroBeatBall.StringScale + 8, metrics.SignSize, 0, -metrics.MarkerSize / 2 - 1),
            new RoundedImage { Radius = CornerRadius.Capsule, Shadow = Theme.Elevation("1") }, _stringToPluck.Object,
        };
        Object = new("Chord", active: false)
        {
            _rect,
            new SceneObject("Edge")
            {
                RectNode.Fill(-EdgeWidth),
                new RoundedImage { Radius = CornerRadius.Capsule, Shadow = Theme.Elevation("1") },
            },
            _ball,
            new SceneObject("Heard")
            {
                RectNode.Fill(-2 * EdgeWidth), _check,
                new Ring { Thickness = EdgeWidth, Colour = Theme.Colour("icon-success") },
                new SceneObject("Badge")
                {
                    Anchored.TopRight(-1, -1, CheckSize, CheckSize),
                    new RoundedImage
                    {
                        Radius = CornerRadius.Capsule, Colour = Theme.Colour("icon-success"), Border = 1.5f,
                        BorderColour = Colour.White,
                    },
                    Parts.Icon("check", Anchored.Middle(10, 10), "white/default"),
                },
            },
            _stringBadge,
        };
    }

    public SceneObject Object { get; }

    public float X => _rect.Position.X;

    public float Scale { set => _rect.Scale = new(value); }

    /// <summary>The icon of the string to pluck on this beat, shown below the marker, which would cover it; "" if the
    /// chord is strummed.</summary>
    public string String
    {
        set
        {
            _stringBadge.Active = value.Length > 0;
            _stringToPluck.Show(0, BeatEmphasisType.Strong, value);
        }
    }

    /// <summary>How much of the beat has passed, from 0 to 1.</summary>
    public float Reached { set => _stringToPluck.Fill(value); }

    public ChordState State
    {
        get;
        set
        {
            if (field == value)
                return;
            field = value;
            if (value == ChordState.Completed)
                RunCompleteAnimation();
            else if (value == ChordState.Active)
                Pulsate(_ball.FillStyler.StyleKey);
        }
    }

    /// <summary>Shows a chord at an x; null hides the marker.</summary>
    public void Show(string? id, float x)
    {
        Object.Active = id is { Length: > 0 };
        if (id is null)
            return;
        _ball.Chord = id;
        _rect.Position = _rect.Position with { X = x };
        RescindCompleteAnimation();
        State = ChordState.Disabled;
    }

    private void RunCompleteAnimation()
    {
        Pulsate("icon-success");
        _check.TweenAlpha(1, RevealSeconds);
    }

    private void RescindCompleteAnimation()
    {
        Stage.Running.Tweens.Kill(_check);
        _check.Alpha = 0;
    }

    private void Pulsate(string colour)
    {
        _ball.PulsatorColor = Theme.Colour(colour);
        _ball.Pulsate();
    }
}
