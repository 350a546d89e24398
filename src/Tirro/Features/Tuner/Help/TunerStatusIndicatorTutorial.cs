/*
 * Plays an endless demonstration of the tuner's display, driven by fixed timings and not by a real
 * tuner. Build makes the scene and hands the behaviour the nodes that it will animate. StartStep
 * chains the tweens into one sequence: the pointer goes left, right and to the centre, the label
 * of each side lights up in turn, then the ring fills and a check mark replaces the note name.
 * DestroyStep ends the sequence.
 */
using Tirro.UI;

namespace Tirro.Tuner;

/// <summary>Shows over and over what a tuner says: too low, too high, in tune.</summary>
public sealed class TunerStatusIndicatorTutorial : Behaviour
{
    private Sequence? _tutorialSequence;

    public required Ring Ring { get; init; }
    public required Group ChordNameText { get; init; }
    public required Group CompleteCheckmark { get; init; }
    public required TextLabel TooHighText { get; init; }
    public required TextLabel TooLowText { get; init; }
    public required RectNode Pointer { get; init; }
    /// <summary>
    /// This marker and the next two have no graphics: their positions serve as targets for the
    /// pointer.
    /// </summary>
    public required RectNode LeftPosition { get; init; }
    public required RectNode RightPosition { get; init; }
    public required RectNode CenterPosition { get; init; }
    public Colour TextActiveColor { get; init; } = Theme.Colour("tuner-off");
    public Colour TextInactiveColor { get; init; } = Theme.Colour("tuner-idle");

    public static SceneObject Build()
    {
        // Half the length of the track. The bar is 2 * 58 = 116 wide and centred, so its ends lie
        // at -58 and 58, where the left and right markers stand.
        const float track = 58;
        var (left, right) = (Anchored.Middle(0, 0, -track, 42), Anchored.Middle(0, 0, track, 42));
        var centre = Anchored.Middle(0, 0, 0, 42);
        var pointer = Anchored.Middle(14, 14, 0, 42);
        // The ring measures 72 and the disc inside it 64, which leaves (72 - 64) / 2 = 4 on each
        // side, the same as this thickness.
        Ring ring = new() { Thickness = 4, Amount = 0, Colour = Theme.Colour("icon-success") };
        Group name = new(), check = new() { Alpha = 0 };
        var low = Parts.Label("Too low", "Title 3", "tuner-idle");
        var high = Parts.Label("Too high", "Title 3", "tuner-idle", HorizontalAlignment.Right);
        return new("Demonstration")
        {
            new LayoutElement { Preferred = new(-1, 116) },
            new TunerStatusIndicatorTutorial
            {
                Ring = ring, ChordNameText = name, CompleteCheckmark = check, TooHighText = high, TooLowText = low,
                Pointer = pointer,
                LeftPosition = left, RightPosition = right, CenterPosition = centre,
            },
            new SceneObject("Track") { Anchored.Middle(2 * track, 4, 0, 42), BuildBar("bar-track") },
            new SceneObject("Good") { Anchored.Middle(24, 8, 0, 42), BuildBar("icon-success") },
            new SceneObject("Left") { left }, new SceneObject("Right") { right }, new SceneObject("Centre") { centre },
            new SceneObject("Pointer") { pointer, BuildBar("tuner-off") },
            new SceneObject("Disc") { Anchored.Middle(64, 64, 0, -12), BuildBar("surface-sunken") },
            new SceneObject("Ring") { Anchored.Middle(72, 72, 0, -12), ring },
            new SceneObject("Name")
            {
                Anchored.Middle(64, 64, 0, -12), name,
                Parts.Label("C", "Heading 1", null, HorizontalAlignment.Center, VerticalAlignment.Middle),
            },
            Parts.Icon("check", Anchored.Middle(34, 34, 0, -12), "icon-success").With(check),
            new SceneObject("Too low") { Anchored.Left(0, 90, 20), low },
            new SceneObject("Too high") { Anchored.Right(0, 90, 20), high },
        };
    }

    protected override void StartStep()
    {
        _tutorialSequence = new(this);
        // Append waits for the step before; Join runs along with it. A round lasts about 5.5
        // seconds: 0.5 for the opening, 1.2 for each side, 0.8 for the centre, 1 for the ring and
        // 0.8 for the check mark.
        _tutorialSequence
            .Append(Fade(CompleteCheckmark, 0)).Append(Fade(ChordNameText, 1)).Wait(0.3f)
            .Append(PointTo(LeftPosition)).Wait(0.1f).Append(TooLowText.TweenColour(TextActiveColor, 0.3f)).Wait(0.3f)
            // A text is only coloured while the pointer is on its side.
            .Append(PointTo(RightPosition)).Join(TooLowText.TweenColour(TextInactiveColor, 0.1f)).Wait(0.1f)
            .Append(TooHighText.TweenColour(TextActiveColor, 0.3f)).Wait(0.3f)
            .Append(PointTo(CenterPosition)).Join(TooHighText.TweenColour(TextInactiveColor, 0.3f)).Wait(0.3f)
            .Append(Ring.TweenFloat(() => Ring.Amount, amount => Ring.Amount = amount, 1, 1))
            .Append(Fade(ChordNameText, 0)).Append(Fade(CompleteCheckmark, 1)).Wait(0.6f)
            .Repeat(-1);
    }

    /// <summary>
    /// The sequence has no end of its own, so it is killed here. It is still null if StartStep
    /// never ran.
    /// </summary>
    protected override void DestroyStep() => _tutorialSequence?.Kill();

    private static RoundedImage BuildBar(string colour) =>
        new() { Radius = CornerRadius.Capsule, Colour = Theme.Colour(colour) };

    private static Tween Fade(Group group, float alpha) =>
        group.TweenAlpha(alpha, 0.1f);

    /// <summary>
    /// The target's position is read while StartStep builds the sequence, not when the pointer sets
    /// off. Local positions match because the pointer and the markers share a parent and the same
    /// anchoring.
    /// </summary>
    private Tween PointTo(RectNode target) => Pointer.TweenLocalPosition(target.LocalPosition, 0.5f);
}
