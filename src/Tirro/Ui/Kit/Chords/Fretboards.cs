namespace Tirro.UI;

using Orvo.Core;

/// <summary>Puts chord diagrams together: rosewood, brass, ivory, and a place for every finger.</summary>
internal static class Fretboards
{
    /// <summary>Of the strings as the chord tables count them, when they are 44 apart.</summary>
    private static readonly float[] StringWidths = [1.6f, 2.2f, 2.6f, 1.8f];

    private static readonly Elevation Raised = new(new Elevation.Layer(0, 3, 0, 0, Colour.Black.WithAlpha(0.35f)));

    /// <summary>The ball with the chord's name stands elsewhere. With names below the strings it is longer.</summary>
    public static TirroFretboard Build(
        FretboardMeasures size, bool withNames = false, ChordBall? ball = null, IObservable<bool>? isLeftHanded = null,
        bool colourFingers = true)
    {
        Vector2 whole = new(size.Board.X, size.Above + size.Board.Y + (withNames ? size.Below : 0));
        RoundedImage[] strings = Each(FretboardMeasures.Strings, static _ => new RoundedImage());
        TextLabel[] names = withNames
            ? Each(FretboardMeasures.Strings, _ => Words("Title 2", 0.3f * size.Gap, "text-tertiary")) : [];
        SceneObject[] columns = Each(FretboardMeasures.Strings, i => Column(i, size, strings[i], names));
        RoundedImage[] wires = Each(FretboardMeasures.Frets, static _ => new RoundedImage());
        RoundedImage[] dots = Each(FretboardMeasures.Frets, static _ => new RoundedImage { Radius = CornerRadius.Capsule });
        StringMark[] marks = Each(FretboardMeasures.Strings, i => Mark(i, size));
        FretFingerBalls[] rows = Each(FretboardMeasures.Frets, i => Row(i, size));
        RoundedImage nut = new();
        // Beside the first fret, also once that has turned.
        Vector2 beside = new(-0.5f * size.Board.X - 0.45f * size.Gap, whole.Y / 2 - size.Above - size.FretAt(0));
        var (firstFret, firstFretLying) = (FirstFret(beside, size), FirstFret(new(-beside.Y, beside.X), size));
        firstFretLying.Active = false;
        var turning = Anchored.Middle(whole.X, whole.Y);
        SceneObject above = new("String marks") { Anchored.Top(size.Above) };
        foreach (var mark in marks)
            above.Add(mark);
        SceneObject board = new("Board")
        {
            Anchored.Top(size.Board.Y, size.Above),
            new RoundedImage { Radius = 0.2f * size.Gap, Gradient = Theme.Gradient("fretboard") },
        };
        for (var i = 0; i < wires.Length; i++)
            board.Add(new SceneObject("Fret")
            {
                Anchored.Top(0.06f * size.Gap, size.Top + i * size.Fret - 0.06f * size.Gap), wires[i],
            });
        for (var i = 0; i < dots.Length; i++)
            board.Add(new SceneObject("Dot", active: false)
            {
                At(size.Board.X / 2, size.FretAt(i), 0.26f * size.Gap), dots[i],
            });
        // From left to right.
        board.Add(new SceneObject("Strings") { new HorizontalGroup { ForceExpand = (true, true) } }
            .With(columns.Reverse()));
        board.Add(new SceneObject("Nut") { Anchored.Top(0.14f * size.Gap, 0.16f * size.Gap), nut });
        foreach (var row in rows)
            board.Add(row);
        TirroFretboard fretboard = new()
        {
            FretFingerBallList = rows, StringGraphicsList = strings, StringMarkList = marks,
            BottomStringLabelList = names, FretGraphicsList = wires, DotsGraphicsList = dots, NutGraphics = nut,
            StringsFromLowToHigh = [.. columns.Reverse()], ScalingContainer = turning, StringMarks = above,
            ChordBall = ball, ShowChordBall = ball is not null,
            FirstFretLabel = firstFret, FirstFretLabelLandscape = firstFretLying, ShowFingerIndex = true,
            ColorFingerballs = colourFingers, IsLeftHanded = isLeftHanded,
        };
        _ = new SceneObject("Fretboard")
        {
            Anchored.Middle(whole.X, whole.Y), fretboard, new SceneObject("Neck") { turning, above, board }, firstFret,
            firstFretLying,
        };
        return fretboard;
    }

    private static T[] Each<T>(int count, Func<int, T> make) => [.. Enumerable.Range(0, count).Select(make)];

    /// <summary>A string with its name, which go together when the strings change sides.</summary>
    private static SceneObject Column(int index, FretboardMeasures size, RoundedImage look, TextLabel[] names)
    {
        SceneObject column = new("String")
        {
            new SceneObject("Line") { Across(StringWidths[index] * size.Gap / 44), look },
        };
        if (names.Length > 0)
            column.Add(new SceneObject("Name")
            {
                new RectNode
                {
                    Anchor = new(0.5f, 0), Position = new(0, -0.4f * size.Gap),
                    SizeDelta = new(size.Gap, 0.5f * size.Gap),
                },
                names[index],
            });
        return column;
    }

    /// <summary>From the upper to the lower edge, in the middle.</summary>
    private static RectNode Across(float width) =>
        new() { AnchorMin = new(0.5f, 0), AnchorMax = new(0.5f, 1), SizeDelta = new(width, 0) };

    private static StringMark Mark(int index, FretboardMeasures size)
    {
        Ring free = new() { Thickness = 0.06f * size.Gap };
        Icon muted = new() { Shape = Theme.Icon("close") };
        var text = Words("Title 3", 0.3f * size.Gap);
        StringMark mark = new() { Free = free, Muted = muted, Text = text };
        _ = new SceneObject("Mark")
        {
            At(size.StringAt(index), size.Above - 0.31f * size.Gap, 0.36f * size.Gap), mark,
            new SceneObject("Open") { free }, new SceneObject("Muted") { muted }, new SceneObject("Text") { text },
        };
        return mark;
    }

    private static FretFingerBalls Row(int index, FretboardMeasures size)
    {
        FretFingerBalls row = new()
        {
            Balls = Each(FretboardMeasures.Strings, i => Finger(size.StringAt(i), size.FretAt(index), size)),
        };
        SceneObject made = new("Fingers") { row };
        foreach (var ball in row.Balls)
            made.Add(ball);
        return row;
    }

    private static FretFingerBall Finger(float x, float y, FretboardMeasures size)
    {
        var radius = 0.4f * Math.Min(size.Gap, size.Fret);
        RoundedImage look = new() { Radius = CornerRadius.Capsule, Shadow = Raised };
        var label = Words("Chord 2", radius);
        FretFingerBall ball = new()
        {
            Ball = look, FingerLabel = label, BallStyler = new() { StyleKey = "transparent" },
            LabelStyler = new() { StyleKey = "text-on-chord" },
        };
        _ = new SceneObject("Finger")
        {
            At(x, y, 2 * radius), ball, new SceneObject("Ball") { look, ball.BallStyler },
            new SceneObject("Number") { label, ball.LabelStyler },
        };
        return ball;
    }

    private static SceneObject FirstFret(Vector2 middle, FretboardMeasures size) => new("First fret")
    {
        Anchored.Middle(size.Gap, size.Gap, middle.X, middle.Y), Words("Title 2", 0.34f * size.Gap),
    };

    private static TextLabel Words(string style, float size, string? colour = null)
    {
        var label = Parts.Label("", style, colour, HorizontalAlignment.Center, VerticalAlignment.Middle);
        label.Style = label.Style with { Size = size, LineHeight = 0 };
        return label;
    }

    /// <summary>By its middle, from the upper left corner.</summary>
    private static RectNode At(float x, float y, float size) =>
        new() { Anchor = new(0, 1), Position = new(x, -y), SizeDelta = new(size, size) };
}
