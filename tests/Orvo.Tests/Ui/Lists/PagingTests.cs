/*
 * Follows one carousel of four pages through direct positioning, animated scrolling and a change
 * of its frame's size. The local function Seen lists the active pages, so position and visibility
 * are checked together.
 */
using Orvo.UI.Visual;

namespace Orvo.Tests.Ui.Lists;

public sealed class PagingTests : StageTest
{
    [Fact]
    public void ACarouselScrollsToAPageAndHidesTheOthers()
    {
        CarouselPaginator carousel = new() { DeactivateOtherPages = true, ScrollX = 2 };
        Show(new SceneObject("Frame")
        {
            At(0, 0, 400, 300),
            new SceneObject("Carousel") { RectNode.Fill(), carousel }
                .With(Enumerable.Range(0, 4).Select(static i => new SceneObject($"{i}"))),
        });
        // The offset is the scroll value times the frame's width: 2 × 400 = 800 to the left. At
        // 1.5 it is 600, and both pages partly in view are active.
        Assert.Equal((-800, "2"), (carousel.Rect.Position.X, Seen()));
        carousel.ScrollX = 1.5f;
        Assert.Equal((-600, "1 2"), (carousel.Rect.Position.X, Seen()));
        carousel.ScrollTo(0);
        Host.Step(5);
        // Replaces the scroll to page 0 while it is still running.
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
