/*
 * Checks the parts that display and control strumming without opening a page. The tests that need
 * a picture build their objects by hand and pass them to Show before they act on them, while the
 * tempo and range calculations are called directly.
 */
using Orvo.Music.Strum;
using Tirro.Practice;

namespace Practice.Tests;

public sealed class StrummingTests : StageTest
{
    /// <summary>Strokes are D, U, X (damped), - (none) and _ (invisible).</summary>
    [Theory]
    [InlineData("DUDUDUDU", 4, "1 + 2 + 3 + 4 +", "vvvv")]
    [InlineData("D-DUD-DU", 8, "1 2 3 4 1 2 3 4", "vvvv")]
    [InlineData("DXXU", 4, "1 2 3 4", "vv")]
    [InlineData("D-DUDU", 2, "1 + a 2 + a", "vvv")]
    [InlineData("_DXUXD--", 2, " e + a 2 e + a", "vvvv")]
    public void LabelsAPatternWithItsCounts(string strokes, int beats, string counts, string downs)
    {
        var row = StrumRow.Build(At(20, 20, 372, StrumRow.Height), out _);
        Show(row.Object);
        // The beats are those of the whole pattern: 8 strokes in 4 beats make 2 per beat, 6
        // strokes in 2 beats make 3.
        row.Init(new StrummingPattern(strokes.Select(static c => new Stroke(TypeOf(c), 1)), beats, ""));
        // A stroke without a label adds an empty text, hence the leading space expected for the
        // pattern that begins with an invisible stroke.
        Assert.Equal(
            counts, string.Join(' ', row.Strokes.Select(static s => s.CountGraphic.FirstOrDefault()?.Text)));
        // Only the length of downs counts. In DXXU, the D and the second X point down, since
        // damped strokes follow their place in the pattern.
        Assert.Equal(downs.Length, row.Strokes.Count(static s => s.Object.Find("Room/Sign/arrow-down") is not null));
    }

    /// <summary>Otherwise the backbeat would look like steady eighths.</summary>
    [Fact]
    public void LouderStrokesHaveLargerArrows()
    {
        var row = StrumRow.Build(At(20, 20, 372, StrumRow.Height), out _);
        Show(row.Object);
        row.Init(new StrummingPattern(
            new[] { 0.7f, 0.55f, 1, 0.55f }.Select(static (volume, i) =>
                new Stroke(i % 2 == 0 ? StrokeType.Downstroke : StrokeType.Upstroke, volume)), 2, ""));
        float[] sizes = [.. row.Strokes.Select(static stroke => stroke.InactiveGraphic[0].Rect.Scale.X)];
        // Volumes of 0.55 and 0.7 keep the normal size; only the stroke with volume 1 grows.
        Assert.Equal([1, 1, 1], [sizes[0], sizes[1], sizes[3]]);
        Assert.InRange(sizes[2], 1.2f, 2);
    }

    /// <summary>
    /// 0.75 * 90 = 67.5 becomes 68 and 0.85 * 90 = 76.5 becomes 76.
    /// </summary>
    [Theory]
    [InlineData(0.75f, 68)]
    [InlineData(0.85f, 76)]
    public void RoundsHalfABeatToTheEvenTempo(float part, int tempo) =>
        Assert.Equal(tempo, StrumTempoSlider.TempoAt(part, 90));

    [Fact]
    public void MapsAValueBetweenRanges() => Assert.Equal(15, TirroStrumming.Map(5, 4, 6, 10, 20));

    [Fact]
    public void AStrokeShakesEachStringOnce()
    {
        RoundedImage look = new();
        StringShaker shaker = new() { Image = look };
        RectNode hand = At(100, 100, 20, 20);
        StrummingHand strummer = new() { Hand = hand, Tip = hand, Strings = [shaker] };
        Show(
            new SceneObject("String") { At(0, 110, 400, 3), look, shaker }, new SceneObject("Hand") { hand, strummer });
        var home = look.Rect.Position;
        var struck = 0;
        strummer.Stroke(0);
        for (var i = 0; i < 60; i++)
        {
            strummer.Tick(-1, StrokeType.Downstroke);
            Host.Step();
            // Counts the frames in which the string is away from its place. 6 to 13 of them are
            // 0.1 to 0.22 s, so a second shake would exceed the range.
            struck += look.Rect.Position != home ? 1 : 0;
        }

        // About 0.2 s.
        Assert.InRange(struck, 6, 13);
        Assert.Equal(home, look.Rect.Position);
    }

    private static StrokeType TypeOf(char stroke) => stroke switch
    {
        'D' => StrokeType.Downstroke,
        'U' => StrokeType.Upstroke,
        'X' => StrokeType.Muted,
        '-' => StrokeType.None,
        _ => StrokeType.Invisible,
    };
}
