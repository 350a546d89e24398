/*
 * Drags across a collection of two slides and checks the index that results, with the axis and the
 * drag offset taken from each data row.
 */
using Tirro.EarTraining;

namespace Learning.Tests;

public sealed class SwipeSlidesTests : StageTest
{
    /// <summary>Dragging down shows the slide above. After the last slide there is none.</summary>
    [Theory]
    [InlineData(false, -150, 0, 1)]
    [InlineData(false, -80, 0, 0)]
    [InlineData(true, 0, -150, 1)]
    [InlineData(true, -150, 0, 0)]
    [InlineData(true, 0, 150, 0)]
    public void ASwipeShowsTheNextSlide(bool isVertical, float x, float y, int shown)
    {
        // A drag of -150 along the swipe axis moves from slide 0 to slide 1. A drag of -80 is too
        // short, and -150 across the axis does nothing.
        SwipeSlidesCollection slides =
            new(RectNode.Fill(), new EarTrainingSlide(new("One")), new EarTrainingSlide(new("Two")))
            {
                IsVertical = isVertical, Clamped = false,
            };
        Show(slides.Object);
        Host.Drag(new(200, 400), new Vector2(200, 400) + new Vector2(x, y));
        Host.Step(30);
        Assert.Equal(shown, slides.Value);
    }
}
