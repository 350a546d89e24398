/*
 * Tests the chord diagram and the chord balls through what a player would see. The nested
 * fingering turns short chord strings into frets, ShowDiagram builds a board with it and sets the
 * chord, and Describe reads the visible balls and string marks back as text from left to right.
 * Expected values are therefore written in screen order, whatever index the board uses for a
 * string. The ball tests look at labels, colours and scales instead.
 */
using Orvo.Music.Instrument;
using Tirro.UI;

namespace Orvo.Tests.Ui;

public sealed class FretboardTests : StageTest
{
    /// <summary>Chords are written as their frets, beginning with the string nearest to the player's chin; x is a muted
    /// string. The finger has the number of the fret.</summary>
    private sealed class Frets : IFretboardFingering
    {
        public int StringCount => 4;

        public int OpenStringFingerIndex => 0;

        /// <summary>
        /// The string index counts from the end: in f2x14 index 0 reads 4, index 1 reads 1, index 2
        /// is muted (-1) and index 3 reads 2. The leading letter is no string, and any length other
        /// than 5 counts as an unknown chord.
        /// </summary>
        public int FretOnStringForChord(string chord, int stringIndex) =>
            chord.Length != 5 ? throw new KeyNotFoundException()
            : chord[^(1 + stringIndex)] is 'x' ? -1 : chord[^(1 + stringIndex)] - '0';

        /// <summary>
        /// A muted string gives -1 as its fret, which is raised to 0, the same finger as for an
        /// open string.
        /// </summary>
        public int FingerOnStringForChord(string chord, int stringIndex) =>
            Math.Max(0, FretOnStringForChord(chord, stringIndex));

        public int PitchForFretOnString(int stringIndex, int fretIndex) => fretIndex;
    }

    private TirroFretboard ShowDiagram(string chord, bool isLeftHanded = false)
    {
        var board = Fretboards.Build(
            FretboardMeasures.Library, isLeftHanded: new Observable<bool> { Value = isLeftHanded });
        board.FretboardFingering = new Frets();
        // The chord is set before the board is in the scene, so these tests also rely on the board
        // keeping it until it is shown.
        board.SetChord(chord, false);
        Show(new SceneObject("Diagram") { At(60, 100, 300, 400), board });
        return board;
    }

    /// <summary>Describes the diagram from left to right: the row of the finger with its number, o for open, and x for
    /// muted.</summary>
    private static string Describe(TirroFretboard board)
    {
        List<(float X, string What)> marks = [];
        // Rows count from 0 but are written from 1. They are rows of the diagram, not frets, so a
        // diagram that begins at fret 5 puts fret 7 in row 3.
        for (var row = 0; row < board.MaxFrets; row++)
        {
            foreach (var ball in board.FretFingerBallList[row].Balls)
            {
                if (ball.IsVisible)
                    marks.Add((ball.Rect.WorldPosition.X, $"{row + 1}({ball.FingerLabel.Text})"));
            }
        }

        foreach (var mark in board.StringMarkList)
        {
            if (mark.Free.Colour.A > 0)
                marks.Add((mark.Rect.WorldPosition.X, "o"));
            else if (mark.Muted.Colour.A > 0)
                marks.Add((mark.Rect.WorldPosition.X, "x"));
        }

        // Sorting by world position, not by string index, is what makes a mirrored diagram read in
        // reverse.
        return string.Join(' ', marks.OrderBy(static s => s.X).Select(static s => s.What));
    }

    [Theory]
    [InlineData("c0003", "o o o 3(3)", "")]
    [InlineData("f2x14", "2(2) x 1(1) 4(4)", "")]
    [InlineData("d5675", "1(5) 2(6) 3(7) 1(5)", "5")]
    public void ShowsTheFretsOfAChord(string chord, string seen, string firstFret)
    {
        // For d5675 the diagram starts at fret 5, so frets 5, 6 and 7 fall in rows 1, 2 and 3; the
        // label then shows 5 and the nut is hidden. The other chords start at the nut and leave
        // the label empty.
        var board = ShowDiagram(chord);
        Assert.Equal(seen, Describe(board));
        Assert.Equal(firstFret, board.FirstFretLabel!.Get<TextLabel>()!.Text);
        Assert.Equal(firstFret == "", board.NutGraphics.Object.Active);
        Assert.All(
            board.FretFingerBallList.SelectMany(static row => row.Balls).Where(static ball => ball.IsVisible),
            ball => Assert.Equal(Theme.ChordColour(chord), ball.Ball.Colour));
    }

    [Fact]
    public void MirrorsTheDiagramForLeftHanders()
    {
        var board = ShowDiagram("c0003", isLeftHanded: true);
        // The 3 is on string index 0, which is on the right by default and on the left here. Index
        // 2 moves from position 1 to position 2 in the same way.
        Assert.Equal("3(3) o o o", Describe(board));
        // The thickest string is the second one from the right.
        var strings = board.StringGraphicsList.OrderBy(static s => s.Rect.WorldPosition.X);
        Assert.Equal(board.StringGraphicsList[2], strings.ElementAt(2));
    }

    [Fact]
    public void AHorizontalDiagramKeepsItsNumbersUpright()
    {
        var board = ShowDiagram("a2000");
        board.SetFretboardOrientation(FretBoardOrientation.Horizontal);
        Host.Step();
        // In a2000 the 2 is on string index 3, so its ball is in the second row (index 1) at index
        // 3.
        var finger = board.FretFingerBallList[1].Balls[3].FingerLabel.Rect;
        Assert.True(board.NutGraphics.Rect.WorldMiddle.X < finger.WorldMiddle.X);
        // Only the direction is transformed, without the position. Rounding hides the small errors
        // of turning the board one way and the label the other.
        var up = Vector2.TransformNormal(Vector2.UnitY, finger.ToWorld);
        Assert.Equal((0, 1), (MathF.Round(up.X, 3), MathF.Round(up.Y, 3)));
    }

    [Fact]
    public void AnUnknownChordThrowsEachTime()
    {
        var board = ShowDiagram("c0003");
        // The second attempt shows that a failed chord isn't taken for the current one and
        // skipped. A valid chord must still be drawn afterwards.
        for (var i = 0; i < 2; i++)
            Assert.Throws<KeyNotFoundException>(() => board.SetChord("C9", false));
        board.SetChord("a2000", false);
        Assert.Equal("2(2) o o o", Describe(board));
    }

    [Theory]
    [InlineData("G", "G", "g-chord")]
    [InlineData("F#7-alt", "F\u266f7", "f-chord")]
    [InlineData("C#maj7", "C\u266f|maj7", "c-chord")]
    [InlineData("3", "3", "chord-count-in")]
    public void ABallShowsTheNameAndColourOfItsChord(string chord, string texts, string colour)
    {
        var ball = ChordBalls.Build(At(100, 100, 60, 60), "A");
        Show(ball.Object);
        ball.Chord = chord;
        // The query is lazy and runs in the assertion below. Dropping empty labels lets F♯7 appear
        // as one text while C♯ and maj7 are joined from two.
        var shown =
            ball.Object.GetAllBelow<TextLabel>().Select(static label => label.Text).Where(static text => text != "");
        Assert.Equal(texts, string.Join('|', shown));
        Assert.Equal(Theme.Colour(colour), ball.FillStyler.Object.Get<RoundedImage>()!.Colour);
    }

    [Fact]
    public void PulsatingRestartsTheAnimation()
    {
        var ball = ChordBalls.Build(At(100, 100, 60, 60), "A");
        Show(ball.Object);
        // The second round begins with the sphere still enlarged from the first and must go
        // through the same scales, so Pulsate has to start from the beginning.
        for (var i = 0; i < 2; i++)
        {
            ball.Pulsate();
            Host.Step(2);
            Assert.InRange(ball.MainContentWrap.Scale.X, 1.3f, 1.5f);
            Host.Step(40);
            Assert.Equal(1, ball.MainContentWrap.Scale.X);
            Assert.InRange(ball.PulsatorSphere.Rect.Scale.X, 1.5f, 3);
        }
    }
}
