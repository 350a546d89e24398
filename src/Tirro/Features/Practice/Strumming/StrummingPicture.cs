using Orvo.Music.Strum;
using Tirro.UI;

namespace Tirro.Practice;

/// <summary>A hand at the sound hole, as large as can be followed from where one plays.</summary>
internal sealed class StrummingPicture
{
    public const float Width = 372, Height = 344;

    private const float FirstString = 111, BetweenStrings = 40.5f;

    /// <summary>How far above and below the strings' middle the hand turns.</summary>
    private const float Reach = 84;

    private readonly Icon _way = new() { Colour = Colour.White };
    private readonly SceneObject _sign;

    public StrummingPicture()
    {
        StringShaker[] strings = [.. Enumerable.Range(0, 4).Select(static _ => String())];
        _sign = new("Direction", active: false)
        {
            Place.At(306, 216, 52, 52),
            new RoundedImage { Radius = Radii.Capsule, Colour = Looks.Colour("strum"), Shadow = Looks.Elevation("1") },
            new SceneObject("Arrow") { Place.Middle(30, 30), _way },
        };
        var (hand, tip) = BuildHand();
        Hand = new()
        {
            Hand = hand.Rect, Tip = tip, Strings = strings, YDeltaUp = Reach, YDeltaDown = -Reach, RotationUp = 4,
            RotationDown = -4,
        };
        Object = new SceneObject("Strumming hand")
        {
            Place.Middle(Width, Height), Hand, new Mask { Radius = Cards.Radius + 4 },
            new RoundedImage { Radius = Cards.Radius + 4, Gradient = Looks.Gradient("tonewood") },
            WoodGrain.Build(Width, 38),
            new SceneObject("Hole") { Place.At(139, 171, 0, 0), SoundHole.Build(246) },
        }.With(strings.Select(static (_, i) => new SceneObject("Shadow")
        {
            Place.Top(3, FirstString + 4 + i * BetweenStrings),
            new RoundedImage { Colour = Looks.Colour("wood/900").WithAlpha(0.35f), TakesHits = false },
        })).With(strings.Select(static (shaker, i) => new SceneObject("String")
        {
            Place.Top(3, FirstString + i * BetweenStrings), shaker.Image, shaker,
        })).With(hand, _sign);
    }

    public SceneObject Object { get; }

    public StrummingHand Hand { get; }

    /// <summary>Where the hand strikes, and nothing where it passes by.</summary>
    public void Show(StrokeType stroke, bool isDown)
    {
        _sign.Active = stroke is not (StrokeType.None or StrokeType.Invisible);
        _way.Shape = Looks.Icon(stroke == StrokeType.Muted ? "close" : isDown ? "arrow-down" : "arrow-up");
    }

    private static StringShaker String() => new()
    {
        Image = new() { Colour = Looks.Colour("diagram-light") }, Highlight = true,
        HighlightColor = Looks.Colour("accent1"), HighlightScaleY = 2.5f, Duration = 0.3f,
    };

    private static (SceneObject Hand, RectNode Tip) BuildHand()
    {
        // The little finger first; the thumb points away.
        (Vector2 Root, Vector2 Tip, float Width)[] fingers =
        [
            (new(16, 60), new(16, 36), 27), (new(43, 60), new(43, 24), 27), (new(71, 60), new(71, 11), 28),
            (new(100, 64), new(100, -36), 30), (new(114, 80), new(135, 38), 28),
        ];
        const float edge = 9;
        RectNode tip = new() { Anchor = Vector2.Zero, Position = new(100, -50), SizeDelta = new(2, 2) };
        SceneObject hand = new("Hand") { Place.At(189, -28, 130, 150) };
        hand.Add(Arm("text-primary", edge / 2));
        hand.Add(Palm("text-primary", edge / 2));
        hand.With(fingers.Select(
            static finger => Finger(finger.Root, finger.Tip, finger.Width + edge, "text-primary")));
        hand.Add(Palm("diagram-light", -edge / 2));
        hand.Add(Arm("diagram-light", -edge / 2));
        hand.With(fingers.Select(
            static finger => Finger(finger.Root, finger.Tip, finger.Width - edge / 2, "diagram-light")));
        hand.With(new[] { (29.5f, 44f), (57, 38), (85.5f, 32) }.Select(
            static gap => Finger(new(gap.Item1, gap.Item2 + 18), new(gap.Item1, gap.Item2), 5, "text-primary")));
        hand.Add(new SceneObject("Tip") { tip });
        return (hand, tip);
    }

    private static SceneObject Palm(string colour, float wider)
    {
        var place = RectNode.Fill();
        place.SetOffsets(new(-wider, 48 - wider), new(wider, wider));
        return new("Palm") { place, new RoundedImage { Radius = new(62, 56, 30, 14), Colour = Looks.Colour(colour) } };
    }

    /// <summary>It comes from above, and reaches out of the picture wherever the hand is.</summary>
    private static SceneObject Arm(string colour, float wider)
    {
        RectNode place = new() { AnchorMin = new(0, 1), AnchorMax = Vector2.One };
        place.SetOffsets(new(22 - wider, -50), new(wider - 16, Height));
        return new("Arm") { place, new RoundedImage { Colour = Looks.Colour(colour) } };
    }

    private static SceneObject Finger(Vector2 from, Vector2 to, float width, string colour) => new("Finger")
    {
        RectNode.Fill(), new Line { Points = [from, to], Thickness = width, Colour = Looks.Colour(colour) },
    };
}
