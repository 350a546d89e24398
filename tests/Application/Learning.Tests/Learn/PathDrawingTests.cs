/*
 * Checks the geometry, colours and animations behind the learning path, on a bare stage without
 * the application. The line tests build a LearnBackgroundLine from two fixed nodes and compare its
 * points or its position. The background tests hand colour sections to a
 * GradientBackgroundGenerator and inspect the scene objects it creates. The last test destroys a
 * card halfway through its animation.
 */
using Tirro.Learn;

namespace Learning.Tests;

/// <summary>The background of the path, and its animations.</summary>
public sealed class PathDrawingTests : StageTest
{
    /// <summary>
    /// The nodes span 40 across and 300 down. The line counts its height from the lower node, so y
    /// 100 becomes 300 and y 400 becomes 0.
    /// </summary>
    private static readonly BackgroundLineNode[] Nodes =
        [new(new(0, 100), "basics", false), new(new(40, 400), "video", false)];

    [Fact]
    public void DrawsACurvedOrStraightLine()
    {
        Assert.Equal([new(0, 300), new(40, 0)], Draw(new() { EnableCurve = false }));
        var curve = Draw(new() { PointsPerSegment = 5 });
        // Five points split the height into equal steps of 75, while x eases in and out: 5, 20 and
        // 35, where a straight line would give 10, 20 and 30.
        Assert.Equal([new(0, 300), new(5, 225), new(20, 150), new(35, 75), new(40, 0)], curve);
        LearnBackgroundLine wave = new() { CurveAmplitude = 2, CurveFrequency = MathF.PI };
        // Halfway, the wave is 2 * sin(0.5 * pi) = 2. A phase of pi turns it into -2, rounded
        // because the float result can be slightly off.
        Assert.Equal((2, -2), (wave.GetCurveOffset(0.5f), MathF.Round(wave.GetCurveOffset(0.5f, MathF.PI))));

        static IReadOnlyList<Vector2> Draw(LearnBackgroundLine line) =>
            line.SetupLineGradients(Nodes, isInColumns: false).GetBelow<Line>()!.Points;
    }

    [Fact]
    public void MovesTheLineByItsOffsets()
    {
        LearnBackgroundLine line = new();
        var drawing = line.SetupLineGradients(Nodes, isInColumns: false);
        Show(new SceneObject("Cards") { At(0, 0, 400, 800), drawing });
        // Taken before the offsets are set. They are fractions of the parent's width, so 0.25 on
        // both sides of 400 moves the line by 100 without changing its size.
        var position = line.Rect.WorldMiddle;
        (line.OffsetLeft, line.OffsetRight) = (0.25f, 0.25f);
        line.UpdateLinePosition();
        Assert.Equal(position + new Vector2(100, 0), line.Rect.WorldMiddle);
    }

    [Fact]
    public void TheBackgroundFadesTowardsTheEndOfThePath()
    {
        var view = new ScrollView();
        Show(new SceneObject("View") { view });
        GradientBackgroundGenerator background = new(view) { MinAlpha = 0.25f, MaxAlpha = 0.75f, LeftPadding = 30 };
        Show(background.Scene);
        background.SetGradientSections([new(0, Colour.Black), new(1000, Colour.White)], 2000);
        var colours = background.Scene.Find("Colours")!;
        var stops = colours.Get<RoundedImage>()!.Gradient!.Stops;
        // The opacity begins at MaxAlpha. At the last stop it has passed 0.5, the middle of the
        // two bounds, but has not come down to MinAlpha.
        Assert.Equal((0.75f, true), (stops[0].Colour.A, stops[^1].Colour.A is > 0.4f and < 0.5f));
        Assert.Equal(background.Scene.Rect.Width - 30, colours.Rect.Width);
        background.ClearBackground();
        Assert.False(colours.Active);
    }

    [Fact]
    public void TheBackgroundFadesToTheColoursOfTheNextPage()
    {
        var view = new ScrollView();
        Show(new SceneObject("View") { view });
        GradientBackgroundGenerator background = new(view);
        Show(background.Scene);
        // Fading out before any colours are set must do nothing and leave no object behind.
        background.FadeOut(0.2f);
        Assert.Equal(0, Count());
        background.SetGradientSections([new(0, Colour.Black)], 2000);
        background.FadeOut(0.2f);
        background.SetGradientSections([new(0, Colour.White)], 2000);
        // The old colours are still fading while the new ones are already there, so two are
        // active. After 30 steps the fade of 0.2 is over and just the new ones remain.
        Assert.Equal(2, Count());
        Host.Step(30);
        Assert.Equal(1, Count());

        int Count() =>
            background.Scene.Children.Count(static child => child.Active && child.Name.StartsWith("Colours"));
    }

    [Fact]
    public void DestroyingACardStopsItsAnimation()
    {
        LearnCardAnimator animator = new();
        Group canvas = new();
        var isOver = false;
        Show(new SceneObject("Canvas") { canvas });
        Show(new SceneObject("Card") { animator });
        animator.AnimateCanvas(canvas, 0, 1, 1, onComplete: () => isOver = true);
        Host.Step(30);
        animator.Object.Destroy();
        Host.Step(60);
        // An opacity strictly between the ends shows that the animation had begun and then stood
        // still: without a start it would be 0, and had it run on it would be 1. The callback must
        // not run for an animation that was cut short.
        Assert.Equal((false, true), (isOver, canvas.Alpha is > 0.2f and < 0.9f));
    }
}
