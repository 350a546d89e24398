/*
 * Follows an image carousel through its timed advance, two swipes and the return to the start.
 * Three images lie side by side in a frame 300 wide, with the indicator dots in a container of
 * their own outside the frame. The steps build on one another, so their order matters: each check
 * assumes the index left by the one before.
 */
using Orvo.UI.Visual;

namespace Spare.Tests;

public sealed class ImageCarouselTests : StageTest
{
    [Fact]
    public void AdvancesByItselfAndBySwipes()
    {
        var content = WideContent(900);
        // The images start 10 wide on purpose; the carousel must stretch them to the 300 of its
        // frame.
        RectNode[] images = [.. Enumerable.Range(0, 3).Select(static i => At(300 * i, 0, 10, 200))];
        var finished = 0;
        ImageCarousel carousel = new()
        {
            Images = images, Content = content, OnCarouselFinished = { () => finished++ },
            IndicatorContainer = new("Dots"),
            IndicatorActiveColor = Colour.Black, IndicatorInactiveColor = Colour.White,
            IndicatorTemplate = static () => new("Dot") { new RectNode { SizeDelta = new(8) }, new RoundedImage() },
        };
        SceneObject strip = new("Strip") { content };
        foreach (var image in images)
            strip.Add(new SceneObject("Image") { image });
        Show(
            new SceneObject("Frame") { At(0, 0, 300, 200), new Touchable(), carousel, strip },
            carousel.IndicatorContainer);
        Assert.Equal([300f, 300f, 300f], images.Select(static image => image.Width));
        Host.Step(60 * 5);
        Assert.Equal((1, -300f), (carousel.ActiveIndex, content.Position.X));
        // The dot of the active image is twice as wide as its template's 8.
        Assert.Equal([8f, 16f, 8f], carousel.IndicatorContainer.Children.Select(static dot => dot.Rect.Width));

        Host.Drag(FromTopLeft(200, 100), FromTopLeft(100, 100));
        Assert.Equal(2, carousel.ActiveIndex);
        Host.Step(60 * 5);
        // The same wait that led from image 0 to 1 leaves the last image in place, and the finish
        // is reported once. Going on from there takes a swipe, which wraps round to the first
        // image.
        Assert.Equal((2, 1), (carousel.ActiveIndex, finished));
        Host.Drag(FromTopLeft(200, 100), FromTopLeft(100, 100));
        Host.Step(30);
        Assert.Equal((0, 0f), (carousel.ActiveIndex, content.Position.X));
    }
}
