using Tirro.UI;

namespace Tirro.Practice;

/// <summary>A coloured ball with the name of a chord to play, in a ring that fills as the chord is heard.</summary>
internal sealed class PracticeBall
{
    public const float Size = 82;

    private const float BallSize = 68;
    private const float RingWidth = 4;
    private const float WaitingAlpha = 0.5f;
    private const float RevealSeconds = 0.25f;

    private readonly Ring _trackRing = new() { Thickness = RingWidth, Colour = Theme.Colour("bar-track") };
    private readonly Ring _heardRing = new()
    {
        Thickness = RingWidth, Amount = 0, Colour = Theme.Colour("icon-success"),
    };
    private readonly Group _group = new();
    private readonly Group _doneMark = new() { Alpha = 0 };

    public PracticeBall(string chord)
    {
        Chord = chord;
        Object = new(chord)
        {
            Anchored.Middle(Size, Size), _group, new SceneObject("Track") { RectNode.Fill(), _trackRing },
            new SceneObject("Heard") { RectNode.Fill(), _heardRing },
            ChordBalls.Build(Anchored.Middle(BallSize, BallSize), chord, pulseReach: 1.3f),
            new SceneObject("Done")
            {
                Anchored.TopRight(-2, -2, 26, 26), _doneMark,
                new RoundedImage { Radius = CornerRadius.Capsule, Colour = Theme.Colour("icon-success") },
                Parts.Icon("check", Anchored.Middle(16, 16), "white/default"),
            },
        };
    }

    public string Chord { get; }

    public SceneObject Object { get; }

    public bool IsWaiting
    {
        set
        {
            _group.Alpha = value ? WaitingAlpha : 1;
            _trackRing.Object.Active = !value;
        }
    }

    /// <summary>Shows how much of the chord is heard, from 0 to 1.</summary>
    public void SetCompletenessAnimation(float completeness) => _heardRing.Amount = Math.Clamp(completeness, 0, 1);

    public void RunCompleteAnimation()
    {
        SetCompletenessAnimation(1);
        Stage.Running.Tweens.Kill(_doneMark);
        _doneMark.TweenAlpha(1, RevealSeconds);
    }

    /// <summary>Clears the ring and the check mark, to play the chord again.</summary>
    public void RescindCompleteAnimation()
    {
        SetCompletenessAnimation(0);
        Stage.Running.Tweens.Kill(_doneMark);
        _doneMark.Alpha = 0;
    }
}
