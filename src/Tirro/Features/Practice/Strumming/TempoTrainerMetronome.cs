/*
 * Builds a wooden metronome and turns its hand to match a beat that the caller supplies. It keeps
 * no time of its own: TirroStrumming starts it, passes it the current beat once a frame and stops
 * it. In between, the beat number and side kept from the last frame decide which way the hand
 * leans. The tempo serves the label and resuming, not the motion.
 */
using Tirro.UI;

namespace Tirro.Practice;

/// <summary>A metronome whose hand swings to one side and back on each beat.</summary>
public sealed class TempoTrainerMetronome : Behaviour
{
    /// <summary>
    /// The marks use it too: steps -3 to 3, times 45 / 3, put them 15 degrees apart from -45 to 45,
    /// so the outer two stay at the limits of the swing.
    /// </summary>
    private const float SwingDegrees = 45;
    private const float HandLength = 118;
    /// <summary>
    /// Shared by the hand, the marks and the axle, so that they keep one common turning point when
    /// it changes.
    /// </summary>
    private const float AxleY = 44;

    private float _bpm = 80;

    /// <summary>The side to which the hand swings on this beat: -1 or 1.</summary>
    private float _side = -1;
    /// <summary>
    /// No beat has the number -1, so beat 0 counts as new and flips the side from -1 to 1 on the
    /// first frame.
    /// </summary>
    private int _currentBeat = -1;

    public required RectNode HandTransform { get; init; }

    /// <summary>Shows the tempo.</summary>
    public TextLabel? Beats { get; init; }

    public bool IsRunning { get; private set; }

    /// <summary>
    /// May be called in the middle of a swing, since the hand follows the beat and not this value.
    /// Only the label is rounded: 82.4 shows as 82, but the metronome resumes with 82.4.
    /// </summary>
    public void SetBpm(float bpm)
    {
        _bpm = bpm;
        Beats?.Text = $"{MathF.Round(bpm)}";
    }

    /// <summary>
    /// Ignores the new tempo if the metronome is already running; SetBpm changes it then.
    /// </summary>
    public void StartMetronome(float bpm)
    {
        if (IsRunning)
            return;
        IsRunning = true;
        SetBpm(bpm);
    }

    /// <summary>
    /// Forgets the beat and the side, so that the next run swings to the same side first. The tempo
    /// is kept for ResumeMetronome.
    /// </summary>
    public void StopMetronome()
    {
        IsRunning = false;
        _currentBeat = -1;
        _side = -1;
    }

    public void ResumeMetronome() => StartMetronome(_bpm);

    /// <summary>Moves the hand, once a frame. It is upright on each beat, even if the tempo changes.</summary>
    /// <param name="beat">The number of beats that have passed.</param>
    public void Swing(float beat)
    {
        if (!IsRunning)
            return;
        // Changes the side at each beat, also when a pattern of three beats starts again.
        if ((int)beat != _currentBeat)
        {
            _currentBeat = (int)beat;
            _side = -_side;
        }
        // The fraction of the beat gives the angle: the sine is 0 at its start and 1 halfway. At
        // beat 1.5 the side has flipped twice, to -1, so the hand is at -45 degrees.
        HandTransform.Rotation = _side * SwingDegrees * MathF.Sin(MathF.PI * (beat - _currentBeat));
    }

    protected override void DisableStep() => StopMetronome();

    /// <summary>Builds the metronome, with the tempo below it.</summary>
    internal static TempoTrainerMetronome Build(out SceneObject view)
    {
        // The same node goes into the component and into the tree below, so that Swing turns the
        // hand that is shown.
        var hand = HandRect(HandLength);
        var beats = Parts.Label("", "Number 2", null, HorizontalAlignment.Center, VerticalAlignment.Middle);
        TempoTrainerMetronome metronome = new() { HandTransform = hand, Beats = beats };
        view = new("Metronome")
        {
            RectNode.Fill(), metronome,
            new SceneObject("Wood")
            {
                Anchored.Inside(16, 16, 16, 112), new Mask { Radius = Cards.Radius - 4 },
                new RoundedImage { Radius = Cards.Radius - 4, Gradient = Theme.Gradient("tonewood") },
                WoodGrain.Build(260, 30),
            }.With(Enumerable.Range(-3, 7).Select(static i => BuildMark(i * SwingDegrees / 3, i == 0))).With(
                new SceneObject("Shadow")
                {
                    PivotRect(46),
                    new RoundedImage { Radius = CornerRadius.Capsule, Colour = Theme.Colour("wood/600") },
                },
                new SceneObject("Hand")
                {
                    hand, new RoundedImage { Radius = CornerRadius.Capsule, Colour = Theme.Colour("diagram-light") },
                    new SceneObject("Weight")
                    {
                        Anchored.Top(22, 26, -10), new RoundedImage
                        {
                            Radius = 7, Colour = Theme.Colour("strum"), Shadow = Theme.Elevation("1"),
                        },
                    },
                },
                new SceneObject("Axle")
                {
                    PivotRect(22),
                    new RoundedImage { Radius = CornerRadius.Capsule, Colour = Theme.Colour("diagram-light") },
                }),
            new SceneObject("Beats") { Anchored.Bottom(36, 54, 8), beats },
            new SceneObject("Unit")
            {
                Anchored.Bottom(20, 32, 8), Parts.Label("beats a minute", "Body 1", align: HorizontalAlignment.Center),
            },
        };
        return metronome;
    }

    private static RectNode PivotRect(float size) =>
        new() { Anchor = new(0.5f, 0), Position = new(0, AxleY), SizeDelta = new(size) };

    private static RectNode HandRect(float length) => new()
    {
        Anchor = new(0.5f, 0), Pivot = new(0.5f, 0), Position = new(0, AxleY), SizeDelta = new(5, length),
    };

    /// <summary>Builds a mark on the arc of the hand's end.</summary>
    private static SceneObject BuildMark(float angle, bool isMiddle)
    {
        // Longer than the hand, 142 against 118, so that a line at its top lies beyond the hand's
        // end.
        var rect = HandRect(HandLength + 24);
        rect.Rotation = angle;
        return new("Mark")
        {
            rect, new SceneObject("Line")
            {
                Anchored.Top(isMiddle ? 16 : 10), new RoundedImage
                {
                    Radius = CornerRadius.Capsule, Colour = Theme.Colour("wood/700").WithAlpha(isMiddle ? 1 : 0.55f),
                },
            },
        };
    }
}
