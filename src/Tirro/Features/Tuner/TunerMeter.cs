/*
 * Builds the scene objects of the meter once, in the constructor, and exposes those that other
 * code drives. The strip holds invisible nodes whose only content is a rotation; TunerNeedle reads
 * them and turns the visible needle on its own finer scale. Marks, green ring and needle all turn
 * about the same middle and derive their angles from the tick constants, so they stay aligned when
 * those change.
 */
using Modules.Audio.Tuner;
using Tirro.UI;

namespace Tirro.Tune;

/// <summary>The upper half of the tuner: an arc of marks, the needle, and the disc with the note.</summary>
internal sealed class TunerMeter
{
    private const float TickAngle = 6.6f;
    private const int Ticks = 10;
    private const float Radius = 150;
    private const float GreenRadius = 166.5f;
    private const float NeedleLength = 161;

    private static readonly Vector2 Size = new(412, 240);
    private static readonly Vector2 DiscMiddle = new(206, 168);

    /// <summary>Of the arc and the needle.</summary>
    private static readonly Vector2 Middle = new(206, 187);

    public TunerMeter(NativeTunerLogic logic, SceneObject warning)
    {
        Hints = new("Hints")
        {
            TunerHint.Make("Too low", "arrow-up", Place.At(30, 168, 110, 22), 0, out var tooLow),
            TunerHint.Make("Too high", "arrow-down", Place.At(272, 168, 110, 22), 1, out var tooHigh),
        };
        (TooLow, TooHigh) = (tooLow, tooHigh);
        Disc = new(DiscMiddle, logic);
        // These nodes have no size and carry only an angle: 10 * 6.6 = 66 degrees for the left
        // end, -66 for the right, 0 for even. TunerNeedle divides by the left rotation, so that
        // angle must not become zero.
        RectNode left = End(Ticks * TickAngle), right = End(-Ticks * TickAngle), even = End(0);
        Group group = new() { Alpha = 0 };
        Graphic[] needle = [new RoundedImage { Radius = Radii.Capsule }, new RoundedImage { Radius = Radii.Capsule }];
        SceneObject hand = new("Needle") { group }, marks = new SceneObject("Marks").With(MarksOfArc());
        Visualisation = new()
        {
            Left = left, Right = right, Pointer = even, PointerCanvasGroup = group, PointerImages = needle,
            LedBackground = marks, LedForeground = hand, PermissionWarning = warning,
        };
        Visualisation.SetLedColor(Looks.Colour("tuner-off"));
        // Has to come after Visualisation is assigned, because Needle hands that property to
        // TunerNeedle.
        hand.Add(Needle(needle, logic));
        Object = new SceneObject("Meter")
        {
            Place.Middle(Size.X, Size.Y), Visualisation, marks,
            new SceneObject("Left") { left }, new SceneObject("Right") { right }, new SceneObject("Even") { even },
            hand, Disc.Object, Hints, warning,
        };
    }

    public SceneObject Object { get; }

    public TunerLedStrip Visualisation { get; }

    public TunerHint TooLow { get; }

    public TunerHint TooHigh { get; }

    public SceneObject Hints { get; }

    public TunerDisc Disc { get; }

    private static RectNode End(float angle)
    {
        var end = Place.At(Middle.X, Middle.Y, 0, 0);
        end.Rotation = angle;
        return end;
    }

    private static IEnumerable<SceneObject> MarksOfArc()
    {
        for (var i = -Ticks; i <= Ticks; i++)
        {
            // Of the 21 marks, those at -10, -5, 0, 5 and 10 are long; -1, 0 and 1 take the colour
            // for in tune.
            var isLong = i % 5 == 0;
            var isNear = Math.Abs(i) <= 1;
            var place = Place.At(Middle.X, Middle.Y, isLong ? 3 : 2.4f, isLong ? 20 : 11);
            // Puts the pivot far outside the mark, so that its outer end lies exactly Radius from
            // the middle whatever its length. A long mark gets 1 - 150 / 20 = -6.5.
            place.Pivot = new(0.5f, 1 - Radius / place.SizeDelta.Y);
            place.Rotation = -i * TickAngle;
            yield return new("Mark")
            {
                place,
                new RoundedImage
                {
                    Radius = Radii.Capsule, Colour = Looks.Colour(isNear ? "tuner-in-tune" : "switch-off-track"),
                },
            };
        }

        // The ring spans one tick to each side of even, 13.2 degrees in all. This matches the
        // needle's Green of 1 / Ticks: at the tolerance it stands at 66 / 10 = 6.6 degrees.
        yield return new("In tune")
        {
            Place.At(Middle.X - GreenRadius, Middle.Y - GreenRadius, 2 * GreenRadius, 2 * GreenRadius),
            new Ring
            {
                Thickness = 8, Amount = 2 * TickAngle / 360, Start = -90 - TickAngle,
                Colour = Looks.Colour("icon-success"),
            },
        };
    }

    /// <summary>Turns about the middle of the disc.</summary>
    private SceneObject Needle(IReadOnlyList<Graphic> parts, NativeTunerLogic logic) => new("Turning")
    {
        End(0), new TunerNeedle { Meter = Visualisation, Tolerance = logic.TuningErrorThreshold, Green = 1f / Ticks },
        new SceneObject("Hand")
        {
            new RectNode { Anchor = new(0.5f), Pivot = new(0.5f, 0), SizeDelta = new(5, NeedleLength) }, parts[0],
        },
        new SceneObject("Ball")
        {
            new RectNode { Anchor = new(0.5f), Position = new(0, NeedleLength), SizeDelta = new(18, 18) }, parts[1],
        },
    };
}
