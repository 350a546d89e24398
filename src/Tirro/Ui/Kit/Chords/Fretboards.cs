/*
 * Builds the object tree of a chord diagram and the TirroFretboard that controls it. Build makes
 * the parts as arrays, places them in the tree, and gives the same instances to the fretboard, so
 * an index means the same string or fret in both. Positions and sizes follow from
 * FretboardMeasures. Texts, finger colours and the choice of visible marks are left to the
 * components, so a new diagram shows no chord yet.
 */
namespace Tirro.UI;

using Orvo.Core;

/// <summary>Builds chord diagrams in any size.</summary>
internal static class Fretboards
{
    /// <summary>The widths of the strings in the order of the chord tables, for a gap of 44.</summary>
    private static readonly float[] StringWidths = [1.6f, 2.2f, 2.6f, 1.8f];

    /// <summary>
    /// Drawn by the dot's own image, which is why BuildDot leaves the ball's Shadow null.
    /// </summary>
    private static readonly Elevation DotShadow = new(new Elevation.Layer(0, 3, 0, 0, Colour.Black.WithAlpha(0.35f)));

    /// <summary>Builds a diagram.</summary>
    /// <param name="withNames">Whether the strings' names stand below them, which makes the diagram higher.</param>
    /// <param name="ball">Shows the chord's name. Stands outside of the diagram.</param>
    /// <param name="isLeftHanded">Whether to mirror the diagram. If null, the learner's setting is used.</param>
    public static TirroFretboard Build(
        FretboardMeasures size, bool withNames = false, ChordBall? ball = null, IObservable<bool>? isLeftHanded = null,
        bool colourFingers = true)
    {
        // For the Library measures, the board is 232 by 301.4. With 29 above it the diagram is
        // 330.4 high, and with 43.5 more for the names 373.9.
        Vector2 totalSize = new(
            size.BoardSize.X, size.SpaceAbove + size.BoardSize.Y + (withNames ? size.SpaceBelow : 0));
        // Strings, names, marks and the dots in a row share one index, that of the chord tables,
        // where 0 is the rightmost string.
        RoundedImage[] strings = BuildEach(FretboardMeasures.StringCount, static _ => new RoundedImage());
        TextLabel[] names = withNames
            ? BuildEach(FretboardMeasures.StringCount, _ => BuildLabel("Title 2", 0.3f * size.Gap, "text-tertiary"))
                : [];
        // Columns get no position here. The group on the board divides its width equally, so in
        // reversed order column 0 has its centre at 3.5 gaps, which is also StringX(0). Marks and
        // finger dots rely on this match.
        SceneObject[] columns = BuildEach(FretboardMeasures.StringCount, i => BuildColumn(i, size, strings[i], names));
        RoundedImage[] wires = BuildEach(FretboardMeasures.FretCount, static _ => new RoundedImage());
        RoundedImage[] dots = BuildEach(
            FretboardMeasures.FretCount, static _ => new RoundedImage { Radius = CornerRadius.Capsule });
        StringMark[] marks = BuildEach(FretboardMeasures.StringCount, i => BuildMark(i, size));
        FretFingerBalls[] rows = BuildEach(FretboardMeasures.FretCount, i => BuildFretRow(i, size));
        RoundedImage nut = new();
        // Beside the first fret in both orientations.
        Vector2 fretNumberPosition = new(
            -0.5f * size.BoardSize.X - 0.45f * size.Gap, totalSize.Y / 2 - size.SpaceAbove - size.FretY(0));
        // Measured from the middle of the diagram with y upwards. The Library measures without
        // names give (-142.1, 83.3).
        var fretNumber = BuildFretNumber(fretNumberPosition, size);
        // A quarter turn anticlockwise takes (x, y) to (-y, x), here (-83.3, -142.1). A second
        // label at that point keeps its text upright when the neck is turned.
        var fretNumberLandscape = BuildFretNumber(new(-fretNumberPosition.Y, fretNumberPosition.X), size);
        // The diagram starts upright, so the label for the other orientation starts hidden.
        fretNumberLandscape.Active = false;
        // Belongs to the "Neck" object and is also the fretboard's ScalingContainer. Changes to it
        // carry the marks and the board along, but not the fret numbers, which stand beside the
        // neck in the tree.
        var rotatingRect = Anchored.Middle(totalSize.X, totalSize.Y);
        SceneObject above = new("String marks") { Anchored.Top(size.SpaceAbove) };
        foreach (var mark in marks)
            above.Add(mark);
        SceneObject board = new("Board")
        {
            Anchored.Top(size.BoardSize.Y, size.SpaceAbove),
            new RoundedImage { Radius = 0.2f * size.Gap, Gradient = Theme.Gradient("fretboard") },
        };
        // Wire i ends where fret i begins, so the last fret has no wire at its far end.
        for (var i = 0; i < wires.Length; i++)
        {
            board.Add(new SceneObject("Fret")
            {
                Anchored.Top(0.06f * size.Gap, size.Top + i * size.FretLength - 0.06f * size.Gap), wires[i],
            });
        }

        // These mark positions on the neck, not fingers. They lie halfway between strings 1 and 2
        // and start inactive.
        for (var i = 0; i < dots.Length; i++)
        {
            board.Add(new SceneObject("Dot", active: false)
            {
                CreateCentredRect(size.BoardSize.X / 2, size.FretY(i), 0.26f * size.Gap), dots[i],
            });
        }
        // From left to right.
        board.Add(new SceneObject("Strings") { new HorizontalGroup { ForceExpand = (true, true) } }
            .With(columns.Reverse()));
        // Ends at 0.16 + 0.14 = 0.3 gaps, exactly where the first fret begins. It covers the range
        // of wire 0, which runs from 0.24 to 0.3 gaps.
        board.Add(new SceneObject("Nut") { Anchored.Top(0.14f * size.Gap, 0.16f * size.Gap), nut });
        // Added after the strings and the nut, so that the fingers come last in the board's order.
        foreach (var row in rows)
            board.Add(row);
        // StringsFromLowToHigh runs from left to right, against the other lists of strings, which
        // begin at the right. The list of names is empty if the diagram has none.
        TirroFretboard fretboard = new()
        {
            FretFingerBallList = rows, StringGraphicsList = strings, StringMarkList = marks,
            BottomStringLabelList = names, FretGraphicsList = wires, DotsGraphicsList = dots, NutGraphics = nut,
            StringsFromLowToHigh = [.. columns.Reverse()], ScalingContainer = rotatingRect, StringMarks = above,
            ChordBall = ball, ShowChordBall = ball is not null,
            FirstFretLabel = fretNumber, FirstFretLabelLandscape = fretNumberLandscape, ShowFingerIndex = true,
            ColorFingerballs = colourFingers, IsLeftHanded = isLeftHanded,
        };
        // Callers reach this object as "fretboard.Object".
        _ = new SceneObject("Fretboard")
        {
            Anchored.Middle(totalSize.X, totalSize.Y), fretboard,
            new SceneObject("Neck") { rotatingRect, above, board }, fretNumber,
            fretNumberLandscape,
        };
        return fretboard;
    }

    /// <summary>
    /// Makes the objects at once and stores them. A lazy sequence would make new ones on each pass,
    /// and the tree and the fretboard would hold different instances.
    /// </summary>
    private static T[] BuildEach<T>(int count, Func<int, T> make) => [.. Enumerable.Range(0, count).Select(make)];

    /// <summary>Builds a string with its name, which move together when the order is reversed.</summary>
    private static SceneObject BuildColumn(int index, FretboardMeasures size, RoundedImage image, TextLabel[] names)
    {
        // The width grows with the gap: string 0 is 1.6 wide at a gap of 44 and about 2.1 at 58.
        SceneObject column = new("String")
        {
            new SceneObject("Line") { CreateStringRect(StringWidths[index] * size.Gap / 44), image },
        };
        if (names.Length > 0)
        {
            column.Add(new SceneObject("Name")
            {
                new RectNode
                {
                    // Hangs below the column, from 0.15 to 0.65 gaps under its lower edge, and so
                    // fits into the 0.75 gaps of SpaceBelow.
                    Anchor = new(0.5f, 0), Position = new(0, -0.4f * size.Gap),
                    SizeDelta = new(size.Gap, 0.5f * size.Gap),
                },
                names[index],
            });
        }

        return column;
    }

    /// <summary>A vertical line in the middle, over the full height.</summary>
    private static RectNode CreateStringRect(float width) =>
        new() { AnchorMin = new(0.5f, 0), AnchorMax = new(0.5f, 1), SizeDelta = new(width, 0) };

    /// <summary>
    /// Puts a ring, a cross and a text in the same spot and leaves the choice between them to the
    /// StringMark.
    /// </summary>
    private static StringMark BuildMark(int index, FretboardMeasures size)
    {
        Ring free = new() { Thickness = 0.06f * size.Gap };
        Icon muted = new() { Shape = Theme.Icon("close") };
        var text = BuildLabel("Title 3", 0.3f * size.Gap);
        StringMark mark = new() { Free = free, Muted = muted, Text = text };
        // The square reaches from 0.01 to 0.37 gaps below the upper edge, within the 0.5 gaps of
        // the strip for marks.
        _ = new SceneObject("Mark")
        {
            CreateCentredRect(size.StringX(index), size.SpaceAbove - 0.31f * size.Gap, 0.36f * size.Gap), mark,
            new SceneObject("Open") { free }, new SceneObject("Muted") { muted }, new SceneObject("Text") { text },
        };
        return mark;
    }

    /// <summary>
    /// The index is that of the fret. The dots must stay in string order, because FretFingerBalls
    /// finds them by string index.
    /// </summary>
    private static FretFingerBalls BuildFretRow(int index, FretboardMeasures size)
    {
        FretFingerBalls row = new()
        {
            Balls = BuildEach(FretboardMeasures.StringCount, i => BuildDot(size.StringX(i), size.FretY(index), size)),
        };
        SceneObject fingers = new("Fingers") { row };
        foreach (var ball in row.Balls)
            fingers.Add(ball);
        return row;
    }

    private static FretFingerBall BuildDot(float x, float y, FretboardMeasures size)
    {
        // The smaller distance counts, so that neighbouring dots don't touch in either direction.
        // PlayAlong, with 46 and 45, gets a radius of 18 and thus dots 36 wide.
        var radius = 0.4f * Math.Min(size.Gap, size.FretLength);
        RoundedImage image = new() { Radius = CornerRadius.Capsule, Shadow = DotShadow };
        var label = BuildLabel("Chord 2", radius);
        // The stylers made here are also added to the objects below, so a new key set by the ball
        // reaches the image and the number. The dot is transparent until Show gives it a colour.
        FretFingerBall ball = new()
        {
            Ball = image, FingerLabel = label, BallStyler = new() { StyleKey = "transparent" },
            LabelStyler = new() { StyleKey = "text-on-chord" },
        };
        // Image and number are separate children, since the ball scales their rectangles one by
        // one.
        _ = new SceneObject("Finger")
        {
            CreateCentredRect(x, y, 2 * radius), ball, new SceneObject("Ball") { image, ball.BallStyler },
            new SceneObject("Number") { label, ball.LabelStyler },
        };
        return ball;
    }

    /// <summary>
    /// Returns the whole object, so that the label can be hidden along with its place. Its text is
    /// empty at first.
    /// </summary>
    private static SceneObject BuildFretNumber(Vector2 middle, FretboardMeasures size) => new("First fret")
    {
        Anchored.Middle(size.Gap, size.Gap, middle.X, middle.Y), BuildLabel("Title 2", 0.34f * size.Gap),
    };

    /// <summary>
    /// The size replaces that of the named style in a copy, so other users of the style keep
    /// theirs.
    /// </summary>
    private static TextLabel BuildLabel(string style, float size, string? colour = null)
    {
        var label = Parts.Label("", style, colour, HorizontalAlignment.Center, VerticalAlignment.Middle);
        label.Style = label.Style with { Size = size, LineHeight = 0 };
        return label;
    }

    /// <summary>Places a square by its centre, from the upper left corner.</summary>
    private static RectNode CreateCentredRect(float x, float y, float size) =>
        new() { Anchor = new(0, 1), Position = new(x, -y), SizeDelta = new(size, size) };
}
