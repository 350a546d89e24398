namespace Engine.Tests.Drawing;

public sealed class ShadowTests : StageTest
{
    /// From the second time on it comes from a picture.
    [Theory]
    [InlineData(60, 60, 1)]
    [InlineData(120.5f, 40, 0.6f)]
    public void AShadowLooksTheSameHoweverOftenItIsDrawn(float width, float height, float alpha)
    {
        RoundedImage card = new()
        {
            Radius = 20, Shadow = new(new Elevation.Layer(0, 6, 18, 0, Colour.Black.WithAlpha(0.5f))),
        };
        Show(new SceneObject("Card") { At(40.5f, 50.3f, width, height), new Group { Alpha = alpha }, card });
        var first = Row();
        Assert.Contains(first, static grey => grey is > 130 and < 240);
        for (var i = 0; i < 3; i++)
        {
            card.MarkPicture();
            Host.Step();
            Assert.All(Row().Zip(first), static pair => Assert.InRange(pair.First, pair.Second - 2, pair.Second + 2));
        }

        // Below the card.
        int[] Row() => [.. Enumerable.Range(0, 200).Select(x => (int)Host.PixelAt(x, 54 + (int)height).G)];
    }
}
