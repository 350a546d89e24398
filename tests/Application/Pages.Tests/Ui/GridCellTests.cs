/*
 * Checks that AdjustGridLayoutCellSize widens a grid's cells to fill the space available, after a
 * window resize and on a scaled canvas.
 */
using Tirro.UI;

namespace Pages.Tests;

public sealed class GridCellTests : StageTest
{
    /// <summary>
    /// Of 330 units, 40 go to padding and 20 to the two gaps, leaving 270 for three columns of 90.
    /// Fixed makes the height 90 × 0.5 = 45; Free keeps the 80 it had.
    /// </summary>
    [Theory]
    [InlineData(AdjustGridLayoutCellSize.RatioMode.Free, 80)]
    [InlineData(AdjustGridLayoutCellSize.RatioMode.Fixed, 45)]
    public void CellsFillTheWidthOfAResizedWindow(AdjustGridLayoutCellSize.RatioMode ratio, float height)
    {
        GridGroup grid = new() { Columns = 3, Spacing = new(10), Padding = new(20, 0), CellSize = new(5, 80) };
        AdjustGridLayoutCellSize adjust = new() { Ratio = ratio, CellRatio = 0.5f };
        Show(new SceneObject("Grid") { RectNode.Fill(), grid, adjust });
        Host.Resize(330, 700);
        Host.Step(2);
        Assert.Equal(new Vector2(90, height), grid.CellSize);
    }

    /// <summary>At this scale, a unit is smaller than a pixel.</summary>
    [Fact]
    public void CellsFillTheWidthOfAScaledPage()
    {
        GridGroup grid = new() { Columns = 1, CellSize = new(5, 80) };
        Host.Stage.Scenes.Load("Small", new SceneObject("Page")
        {
            new Canvas { ReferenceSize = new(824, 1784) },
            new SceneObject("Grid") { RectNode.Fill(), grid, new AdjustGridLayoutCellSize() },
        });
        Host.Step(2);
        Assert.Equal(824, grid.CellSize.X, 0.1f);
    }
}
