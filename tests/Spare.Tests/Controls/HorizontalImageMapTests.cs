using Orvo.UI.Visual;

namespace Spare.Tests;

public sealed class HorizontalImageMapTests : StageTest
{
    private static readonly Colour32 Red = new(255, 0, 0), Green = new(0, 255, 0), Blue = new(0, 0, 255);

    /// <summary>Creates a sprite with columns of 20 × 20 pixels.</summary>
    private static Sprite Stripes(params Colour32[] colours)
    {
        Texture texture = new(60, 20);
        texture.SetPixels([.. Enumerable.Range(0, 1200).Select(i => colours[i % 60 / 20])]);
        return new(texture);
    }

    [Fact]
    public void ReportsAndShowsTheClickedSlice()
    {
        List<string> clicks = [];
        HorizontalImageMap map = new()
        {
            ImageMap1 = Stripes(Red, Green, Blue), ImageMap2 = Stripes(Green, Blue, Red),
            ImageMapSlicePoints =
                [20, 40], ImageMapSliceState = [0, 0, 0], OnClick = { slice => clicks.Add($"{slice}") },
            OnClickSection = [null, new() { slice => clicks.Add($"own {slice}") }],
        };
        Show(new SceneObject("Map") { At(0, 0, 300, 100), map });
        foreach (var x in (float[])[99, 100, 199, 200, 299])
            Host.Click(FromTopLeft(x, 50));
        Host.Step();
        Assert.Equal("0 1 own 1 1 own 1 2 2", string.Join(' ', clicks));
        map.SetSliceActiveExclusive(1);
        map.SetSlice(5, true);
        Host.Step();
        Assert.Equal([0, 1, 0], map.ImageMapSliceState);
        Assert.Equal((Red, Blue, Blue), (Host.ReadPixel(50, 50), Host.ReadPixel(150, 50), Host.ReadPixel(250, 50)));
    }
}
