/*
 * Ties a page indicator to a pager and compares its dots with the pager's position. The dots are
 * read as a string with one digit per dot, so the number of pages and the active one are checked
 * together. No pages and a single page both give an empty string.
 */
using Orvo.UI.Visual;

namespace Spare.Tests;

public sealed class PageIndicatorTests : StageTest
{
    [Fact]
    public void ShowsADotForEachOfSeveralPages()
    {
        RectNode strip = RectNode.Fill();
        PageScroll pager = new() { PaginationRect = strip };
        PageIndicator dots = new() { PageSource = pager, Dot = Dot };
        Show(
            new SceneObject("Pages") { At(0, 0, 400, 400), pager, new SceneObject("Strip") { strip } },
            new SceneObject("Dots") { dots });
        Assert.Equal("", Dots());
        pager.Initialize(Pages(3));
        Assert.Equal("100", Dots());
        pager.MoveToPosition(1, easeIn: false, animated: false);
        // Although the pager jumps without animation, the dots need some steps to fade to their
        // new state.
        Host.Step(25);
        Assert.Equal("010", Dots());
        pager.Initialize(Pages(1));
        Host.Step(25);
        Assert.Equal("", Dots());

        static RectNode[] Pages(int count) =>
            [.. Enumerable.Range(0, count).Select(static _ => new SceneObject("Page") { RectNode.Fill() }.Rect)];

        static SceneObject Dot() => PageIndicatorDot.Build(8, 8, new RoundedImage(), new RoundedImage());

        // Compares the opacity of a dot's two images: 1 when the active one clearly prevails, 0
        // when the inactive one does, and 9 in between, so that an unfinished fade fails the
        // comparison.
        string Dots() => string.Concat(dots.Object.GetAllBelow<PageIndicatorDot>().Select(static dot =>
            dot.ActiveDot.Colour.A - dot.InactiveDot.Colour.A is var seen && seen > 0.9f ? 1 : seen < -0.9f ? 0 : 9));
    }
}
