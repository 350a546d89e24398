namespace Engine.Tests.Drawing;

public sealed class ShadowTests : StageTest
{
    /// <summary>Shadows of different sizes share a picture. A shape that is scaled unevenly gets its own.</summary>
    [Theory]
    [InlineData(60, 60, 1)]
    [InlineData(180.5f, 40, 0.6f)]
    [InlineData(160, 170.5f, 1)]
    public void ACachedShadowLooksLikeABlurredOne(float width, float height, float alpha)
    {
        RoundedImage card = new()
        {
            Radius = 20, Shadow = new(new Elevation.Layer(3, 6, 18, 0, Colour.Black.WithAlpha(0.5f))),
        };
        Show(new SceneObject("Card") { At(40, 50, width, height), new Group { Alpha = alpha }, card });
        var kept = Shadow();
        Assert.Contains(kept, static grey => grey is > 130 and < 240);
        card.Rect.Scale = new(1, 1.00001f);
        Host.Step(3);
        Assert.All(Shadow().Zip(kept), static pair => Assert.InRange(pair.First, pair.Second - 4, pair.Second + 4));

        // Samples below and to the right of the card.
        int[] Shadow() =>
        [
            .. Enumerable.Range(0, 240).Select(x => (int)Host.ReadPixel(x, 54 + (int)height).G),
            .. Enumerable.Range(0, 240).Select(y => (int)Host.ReadPixel(44 + (int)width, y).G),
        ];
    }
}
