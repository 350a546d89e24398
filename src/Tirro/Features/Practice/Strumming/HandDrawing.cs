using System.Globalization;
using Tirro.UI;

namespace Tirro.Practice;

/// <summary>Draws the strumming hand like the one in the videos, with its arm reaching out of the picture.</summary>
internal static class HandDrawing
{
    /// <summary>The size of the drawing, relative to the hand in the videos.</summary>
    private const float Scale = 0.673f;

    /// <summary>How much wider the outline is than the finger in it.</summary>
    private const float OutlineWidth = 12;

    /// <summary>The y at which the arm ends, far above the picture.</summary>
    private const float ArmEnd = -420;

    /// <summary>The upper left corner of the hand, in the video's coordinates.</summary>
    private static readonly Vector2 Corner = new(238, -30);
    private static readonly Vector2 Size = new(208, 244);

    private static readonly (Vector2 From, Vector2 To, float Width)[] Fingers =
    [
        (new(262, 66), new(262, 92), 36), (new(298, 66), new(298, 108), 36), (new(335, 66), new(335, 126), 38),
        (new(374, 60), new(374, 188), 40), (new(392, 40), new(420, 96), 38),
    ];

    private static readonly (Vector2 From, Vector2 To)[] Gaps =
        [(new(280, 66), new(280, 88)), (new(316.5f, 74), new(316.5f, 96)), (new(354.5f, 82), new(354.5f, 104))];

    private static readonly Vector2[] Palm =
    [
        new(244, 60), .. Curve(new(244, 60), new(244, -6), new(272, -24), new(274, -60)), new(270, ArmEnd),
        new(392, ArmEnd), new(388, -60), .. Curve(new(388, -60), new(390, -24), new(398, 14), new(410, 44)),
        new(392, 84), new(262, 84), .. Curve(new(262, 84), new(250, 84), new(244, 76), new(244, 60)),
    ];

    private static readonly Lazy<IconShape> Skin = new(CreateSkinShape);

    /// <summary>Builds the hand at a position of its upper left corner.</summary>
    /// <param name="x">The distance from the left edge.</param>
    /// <param name="y">The distance from the upper edge.</param>
    /// <param name="tip">The fingertip that strikes the strings.</param>
    public static SceneObject Build(float x, float y, out RectNode tip)
    {
        const string ink = "text-primary";
        const string light = "diagram-light";
        tip = new() { Anchor = Vector2.Zero, Position = ToDrawing(new(374, 208)), SizeDelta = new(2) };
        var shadow = Fingers.Select(static finger => BuildStroke(
            finger.From + new Vector2(-5, 10), finger.To + new Vector2(-5, 10), finger.Width, "wood/900", 0.28f));
        return new SceneObject("Hand") { Anchored.TopLeft(x, y, Size.X * Scale, Size.Y * Scale) }.With(shadow).With(
            new SceneObject("Outline")
            {
                RectNode.Fill(), new Line
                {
                    Points = [.. Palm.Select(ToDrawing)], Thickness = OutlineWidth * Scale, Colour = Theme.Colour(ink),
                    IsHitTestVisible = false,
                },
            }).With(Fingers.Select(
                static finger => BuildStroke(finger.From, finger.To, finger.Width + OutlineWidth, ink))).With(
            new SceneObject("Skin")
            {
                SkinRect(), new Icon { Shape = Skin.Value, Colour = Theme.Colour(light), IsHitTestVisible = false },
            }).With(Fingers.Select(static finger => BuildStroke(finger.From, finger.To, finger.Width, light)))
            .With(Gaps.Select(static gap => BuildStroke(gap.From, gap.To, 7, ink)))
            .With(new SceneObject("Tip") { tip });
    }

    /// <summary>Converts a point from the video's coordinates, which count from the top, to the drawing's, which count
    /// from the hand's lower left corner.</summary>
    private static Vector2 ToDrawing(Vector2 point) =>
        new((point.X - Corner.X) * Scale, (Size.Y - (point.Y - Corner.Y)) * Scale);

    private static SceneObject BuildStroke(Vector2 from, Vector2 to, float width, string colour, float alpha = 1) =>
        new("Finger")
        {
            RectNode.Fill(), new Line
            {
                Points = [ToDrawing(from), ToDrawing(to)], Thickness = width * Scale, IsHitTestVisible = false,
                Colour = Theme.Colour(colour).WithAlpha(alpha),
            },
        };

    /// <summary>Returns the points of a cubic Bézier curve with two control points, without the first point.</summary>
    private static IEnumerable<Vector2> Curve(Vector2 from, Vector2 control1, Vector2 control2, Vector2 to)
    {
        const int parts = 12;
        for (var i = 1; i <= parts; i++)
        {
            var t = (float)i / parts;
            var rest = 1 - (float)i / parts;
            yield return rest * rest * rest * from + 3 * rest * rest * t * control1 + 3 * rest * t * t * control2
                + t * t * t * to;
        }
    }

    /// <summary>Returns the square for the shape of the palm and the arm, from the hand's lower edge to the end of the
    /// arm.</summary>
    private static RectNode SkinRect()
    {
        var side = (Corner.Y + Size.Y - ArmEnd) * Scale;
        return new() { Anchor = Vector2.Zero, Pivot = Vector2.Zero, SizeDelta = new(side) };
    }

    /// <summary>Creates the shape of the palm and the arm, to be drawn from the hand's lower left corner.</summary>
    private static IconShape CreateSkinShape()
    {
        var side = Corner.Y + Size.Y - ArmEnd;
        var bottom = Corner.Y + Size.Y;
        var points = Palm.Select(point => new Vector2(point.X - Corner.X, side - (bottom - point.Y))
            * (IconShape.ViewBoxSize / side));
        return new('M' + string.Join('L', points.Select(static point =>
            string.Create(CultureInfo.InvariantCulture, $"{point.X} {point.Y}"))) + 'Z');
    }
}
