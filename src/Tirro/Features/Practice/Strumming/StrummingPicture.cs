/*
 * Layers a sound hole, four strings with shadows, a hand and a direction sign into one picture.
 * The string shakers are shared: they sit in the scene and are also given to the hand, which
 * shakes them when its fingertip passes. Show only changes the sign; the hand is moved separately
 * through the Hand property.
 */
using Orvo.Music.Strum;
using Tirro.UI;

namespace Tirro.Practice;

/// <summary>A picture of a hand that strums over a ukulele's sound hole, large enough to follow while
/// playing.</summary>
internal sealed class StrummingPicture
{
    public const float Width = 372;
    public const float Height = 344;

    /// <summary>
    /// The middle of the first string, measured from the top. The others follow at 152, 191.8 and
    /// 231.6, so the four lie evenly about 171.9, close to half of Height.
    /// </summary>
    private const float FirstStringY = 112.2f;
    private const float StringSpacing = 39.8f;
    private const float PictureRadius = Cards.Radius + 4;

    /// <summary>How far the hand moves up and down from the middle of the strings.</summary>
    private const float StrokeReach = 84;

    /// <summary>The widths of the strings, from the top.</summary>
    private static readonly float[] StringWidths = [2.4f, 3.5f, 3, 2.2f];

    private readonly Icon _directionArrow = new() { Colour = Colour.White };
    private readonly SceneObject _directionSign;

    public StrummingPicture()
    {
        // One shaker for each entry of StringWidths, which is indexed by the same number below.
        // Change both together.
        StringShaker[] strings = [.. Enumerable.Range(0, 4).Select(static _ => BuildString())];
        _directionSign = new("Direction", active: false)
        {
            Anchored.TopLeft(306, 216, 52, 52),
            new RoundedImage
            {
                Radius = CornerRadius.Capsule, Colour = Theme.Colour("strum"), Shadow = Theme.Elevation("1"),
            },
            new SceneObject("Arrow") { Anchored.Middle(30, 30), _directionArrow },
        };
        var hand = HandDrawing.Build(180, 14, out var tip);
        // No markers are set for the ends, so the hand moves 84 up and down from where it was
        // built. That is 168 in all, more than the 119.4 between the outer strings.
        Hand = new()
        {
            Hand = hand.Rect, Tip = tip, Strings = strings, YDeltaUp = StrokeReach, YDeltaDown = -StrokeReach,
            RotationUp = 4,
            RotationDown = -4,
        };
        // The order of the children matters: shadows come before strings, and the hand and the
        // sign come last, to lie on top.
        var picture = new SceneObject("Picture")
        {
            RectNode.Fill(), new Mask { Radius = PictureRadius },
            new RoundedImage { Radius = PictureRadius, Gradient = Theme.Gradient("tonewood") },
            WoodGrain.Build(Width, 38),
            new SceneObject("Hole") { Anchored.TopLeft(139, 171, 0, 0), SoundHole.Build(246) },
        }.With(StringWidths.Select(static (width, i) => new SceneObject("Shadow")
        {
            BuildStringRect(i, width, 5), new RoundedImage
            {
                Colour = Theme.Colour("wood/900").WithAlpha(0.25f), IsHitTestVisible = false,
            },
        })).With(strings.Select(static (shaker, i) => new SceneObject("String")
        {
            BuildStringRect(i, StringWidths[i]), shaker.Image, shaker,
        })).With(hand, _directionSign);
        // The card's shadow belongs to this outer object, since the mask of the picture inside
        // would cut it off.
        Object = new("Strumming hand")
        {
            Anchored.Middle(Width, Height), Hand,
            new RoundedImage { Radius = PictureRadius, Shadow = Theme.Elevation("1") },
            picture,
        };
    }

    public SceneObject Object { get; }

    public StrummingHand Hand { get; }

    /// <summary>Shows the direction of a stroke, and nothing if the hand only passes.</summary>
    public void Show(StrokeType stroke, bool isDown)
    {
        // A muted stroke still shows the sign, with a cross in place of the arrow, whatever its
        // direction.
        _directionSign.Active = stroke is not (StrokeType.None or StrokeType.Invisible);
        _directionArrow.Shape = Theme.Icon(stroke == StrokeType.Muted ? "close" : isDown ? "arrow-down" : "arrow-up");
    }

    /// <summary>
    /// Half the width is subtracted so that strings of different widths keep evenly spaced middles.
    /// String 1, 3.5 wide, starts at 152 - 1.75 = 150.25, and its shadow at 155.25.
    /// </summary>
    private static RectNode BuildStringRect(int index, float width, float shadowOffset = 0) =>
        Anchored.Top(width, FirstStringY + index * StringSpacing - width / 2 + shadowOffset);

    private static StringShaker BuildString() => new()
    {
        Image = new() { Colour = Theme.Colour("diagram-light") }, Highlight = true,
        HighlightColor = Theme.Colour("accent1"), HighlightScaleY = 3, HighlightFalloffDistance = 1.5f,
        Duration = 0.3f,
    };
}
