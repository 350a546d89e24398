/*
 * Builds the dial of the tuner around one point, Middle, from which the marks, the needle and the
 * disc are all placed. The constructor creates the labels, marks and needle, hands the movable
 * parts to a TunerLedStrip, and then fills the disc, whose contents are handed to a TunerNote and
 * a TuneInTuneHelper. Those components receive the very objects that are put into the scene, so
 * replacing a part means changing both places. The page takes the finished parts from the
 * properties.
 */
using Modules.Audio.Tuner;
using Tirro.UI;

namespace Tirro.Tune;

/// The upper half of the tuner: an arc of marks, the needle, and the disc with the note.
internal sealed class TunerMeter
{
    public static readonly Vector2 Size = new(412, 300);

    /// <summary>
    /// With 10 ticks to each side, the arc reaches 10 * 6.6 = 66 degrees left and right of the top.
    /// </summary>
    private const float TickAngle = 6.6f;
    private const int Ticks = 10;
    private const float DiscSize = 136;
    private const float NeedleLength = 143;
    private static readonly Vector2 Middle = new(206, 168);

    private readonly Group _needleGroup = new();
    private readonly Icon _warning = new() { Shape = Looks.Icon("microphone-off"), Colour = Looks.Colour("mic-off") };

    public TunerMeter(NativeTunerLogic logic, Action allowMicrophone)
    {
        TooLow = Parts.Label("Too low", "Title 3", "tuner-idle");
        TooHigh = Parts.Label("Too high", "Title 3", "tuner-idle", HorizontalAlignment.Right);
        Hints = new("Hints")
        {
            new SceneObject("Too low") { Place.At(33, 180, 110, 22), TooLow },
            new SceneObject("Too high") { Place.At(269, 180, 110, 22), TooHigh },
        };
        SceneObject marks = new SceneObject("Marks").With(MarksOfArc());
        var needle = Needle(out var needlePlace, out var ball, out var hand);
        // Both ends lie at Middle and differ only in rotation: 66 degrees for the left and -66 for
        // the right, the same angles as the outermost marks.
        RectNode left = End(Ticks * TickAngle), right = End(-Ticks * TickAngle);
        SceneObject warning = new("No microphone")
        {
            Place.At(66, 130, 280, 84),
            new SceneObject("Icon") { Place.At(122, 0, 36, 36), _warning },
            Buttons.Quiet("Allow the microphone", allowMicrophone, Place.At(0, 34, 280, 44)),
        };
        Visualisation = new()
        {
            Left = left, Right = right, Pointer = needlePlace, PointerCanvasGroup = _needleGroup, PointerImages = [ball, hand],
            LedForeground = needle, PermissionWarning = warning,
        };
        // Has to exist before FillDisc, which adds its parts to it. The disc's corner lies at 206
        // - 68 = 138 across and 168 - 68 = 100 down.
        Disc = new("Disc") { Place.At(Middle.X - DiscSize / 2, Middle.Y - DiscSize / 2, DiscSize, DiscSize) };
        FillDisc(logic);
        Object = new("Meter")
        {
            Place.Middle(Size.X, Size.Y), Visualisation, marks, new SceneObject("Left") { left }, new SceneObject("Right") { right },
            needle, warning, Disc, Hints,
        };
    }

    public SceneObject Object { get; }

    public TunerLedStrip Visualisation { get; }

    public TextLabel TooLow { get; }

    public TextLabel TooHigh { get; }

    public SceneObject Hints { get; }

    public SceneObject Disc { get; }

    /// <summary>
    /// Set by FillDisc during construction, so it isn't null once the constructor has returned.
    /// </summary>
    public TunerNote Note { get; private set; } = null!;

    private static RectNode End(float angle)
    {
        var end = Place.At(Middle.X, Middle.Y, 0, 0);
        end.Rotation = angle;
        return end;
    }

    private static IEnumerable<SceneObject> MarksOfArc()
    {
        // Runs from -10 to 10, which makes 21 marks. Those at -10, -5, 0, 5 and 10 are long, and
        // -1, 0 and 1 get the in-tune colour.
        for (var i = -Ticks; i <= Ticks; i++)
        {
            var isLong = i % 5 == 0;
            var isNear = Math.Abs(i) <= 1;
            var place = Place.At(Middle.X, Middle.Y, isLong ? 3 : 2.4f, isLong ? 20 : 11);
            // A pivot counts in the mark's own height, so this puts it 112 or 119 units below the
            // mark's lower edge, and rotating then carries the mark along the arc. A long mark has
            // -112 / 20 = -5.6 and covers the radii 112 to 132; a short one covers 119 to 130.
            place.Pivot = new(0.5f, (isLong ? -112 : -119) / place.SizeDelta.Y);
            place.Rotation = -i * TickAngle;
            yield return new("Mark")
            {
                place, new RoundedImage { Radius = Radii.Capsule, Colour = Looks.Colour(isNear ? "tuner-in-tune" : "switch-off-track") },
            };
        }

        // Amount is a share of the full circle, here 18 degrees. The start at -99 is half of that,
        // 9 degrees, before -90, and 9 degrees to each side are enough to take in the near marks
        // at 6.6.
        yield return new("In tune")
        {
            Place.At(Middle.X - 147, Middle.Y - 147, 294, 294),
            new Ring { Thickness = 8, Amount = 18f / 360, Start = -99, Colour = Looks.Colour("icon-success"), TakesHits = false },
        };
    }

    /// Turns about the middle of the disc.
    private SceneObject Needle(out RectNode place, out Graphic ball, out Graphic hand)
    {
        // A point without size, so that turning it swings its children around the middle. The
        // hand's pivot is its lower end, and the ball is centred at NeedleLength, on the hand's
        // tip. The group sits on the parent, so its alpha fades both together.
        place = Place.At(Middle.X, Middle.Y, 0, 0);
        ball = new RoundedImage { Radius = Radii.Capsule, TakesHits = false };
        hand = new RoundedImage { Radius = Radii.Capsule, TakesHits = false };
        ball.Colour = hand.Colour = Looks.Colour("tuner-off");
        return new("Needle")
        {
            RectNode.Fill(), _needleGroup,
            new SceneObject("Turning")
            {
                place,
                new SceneObject("Hand")
                {
                    new RectNode { Anchor = new(0.5f), Pivot = new(0.5f, 0), SizeDelta = new(5, NeedleLength) }, hand,
                },
                new SceneObject("Ball")
                {
                    new RectNode { Anchor = new(0.5f), Position = new(0, NeedleLength), SizeDelta = new(18, 18) }, ball,
                },
            },
        };
    }

    private void FillDisc(NativeTunerLogic logic)
    {
        var letter = Parts.Label("", "Note", null, HorizontalAlignment.Center, VerticalAlignment.Middle);
        var octave = Parts.Label("", "Title 3", "text-tertiary", HorizontalAlignment.Center);
        RoundedImage frame = new() { Radius = Radii.Capsule, Colour = Looks.Colour("tuner-frame-idle") };
        Note = new() { Letter = letter, Octave = octave, Frame = frame };
        // Starts empty; TuneInTuneHelper receives it together with its background track. Both are
        // inset by -5, which makes them 146 wide around the disc of 136 and leaves room for their
        // thickness of 5.
        Ring ring = new() { Thickness = 5, Amount = 0, Colour = Looks.Colour("icon-success") };
        SceneObject name = new("Note")
        {
            RectNode.Fill(), new SceneObject("Letter") { RectNode.Fill(), letter },
            new SceneObject("Octave") { Place.Bottom(20, 12), octave },
        };
        var small = Check("Small check", 26, 28);
        var big = Check("Big check", 78, 0);
        var words = Parts.Text("In tune", "Title 2", Place.Middle(120, 24, 0, -18), "text-success", HorizontalAlignment.Center);
        SceneObject ringGround = new("Ring") { RectNode.Fill(-5), new Ring { Thickness = 5, Colour = Looks.Colour("bar-track") } };
        foreach (var part in new[]
        {
            new SceneObject("Frame") { RectNode.Fill(-4), frame }, ringGround, new SceneObject("Fill") { RectNode.Fill(-5), ring },
            new SceneObject("Ground") { RectNode.Fill(), new RoundedImage { Radius = Radii.Capsule, Shadow = Looks.Elevation("2") } },
            name, small, big, words,
        })
            Disc.Add(part);
        Disc.Add(Note);
        // Gets the note, the words and both checks as whole objects, and the same logic that the
        // page uses.
        Disc.Add(new TuneInTuneHelper
        {
            NoteText = name, IntuneText = words, SmallCheck = small, BigCheck = big, Ring = ring, RingBackground = ringGround,
            Tuner = logic,
        });
    }

    private static SceneObject Check(string name, float size, float y) => new(name)
    {
        Place.Middle(size, size, 0, y), new Icon { Shape = Looks.Icon("check"), Colour = Looks.Colour("icon-success") },
    };
}
