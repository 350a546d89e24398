using Orvo.UI.Visual;

namespace Orvo.Tests.Ui.Lists;

public sealed class PagingTests : StageTest
{
    [Fact]
    public void ThereIsADotForEachPageButNoneForASingleOne()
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
        Host.Step(25);
        Assert.Equal("010", Dots());
        pager.Initialize(Pages(1));
        Host.Step(25);
        Assert.Equal("", Dots());

        static RectNode[] Pages(int count) =>
            [.. Enumerable.Range(0, count).Select(static _ => new SceneObject("Page") { RectNode.Fill() }.Rect)];

        static SceneObject Dot() => PageIndicatorDot.Build(8, 8, new RoundedImage(), new RoundedImage());

        string Dots() => string.Concat(dots.Object.GetAllBelow<PageIndicatorDot>().Select(static dot =>
            dot.ActiveDot.Colour.A - dot.InactiveDot.Colour.A is var seen && seen > 0.9f ? 1 : seen < -0.9f ? 0 : 9));
    }

    [Fact]
    public void ACarouselSlidesToAPageAndHidesTheOthers()
    {
        CarouselPaginator carousel = new() { DeactivateOtherPages = true, ScrollX = 2 };
        Show(new SceneObject("Frame")
        {
            At(0, 0, 400, 300),
            new SceneObject("Carousel") { RectNode.Fill(), carousel }
                .With(Enumerable.Range(0, 4).Select(static i => new SceneObject($"{i}"))),
        });
        Assert.Equal((-800, "2"), (carousel.Rect.Position.X, Seen()));
        carousel.ScrollX = 1.5f;
        Assert.Equal((-600, "1 2"), (carousel.Rect.Position.X, Seen()));
        carousel.ScrollTo(0);
        Host.Step(5);
        carousel.ScrollTo(3);
        Host.Step(20);
        Assert.Equal((3, "3"), (carousel.ScrollX, Seen()));
        carousel.Object.Parent!.Rect.Size = new(200, 300);
        Host.Step();
        Assert.Equal((-600, new Vector2(200, 300)), (carousel.Rect.Position.X, carousel.CarouselPages[3].Size));
        Assert.Equal(carousel.Object.Parent.Rect.WorldMiddle, carousel.CarouselPages[3].WorldMiddle);

        string Seen() => string.Join(
            ' ', carousel.Object.Children.Where(static page => page.Active).Select(static page => page.Name));
    }
}
