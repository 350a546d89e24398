using Tirro.Shell;

namespace Spare;

/// <summary>Shows the items of a page in a grid with equal cells.</summary>
public sealed class GridContentBrowserRenderer : ContentBrowserRenderer
{
    public int ColumnsCount { get; init; } = 2;

    public float GridSpacingX { get; init; } = 10;

    public float GridSpacingY { get; init; } = 10;

    /// <summary>Whether cells have the configured size. Otherwise they are square, and a row fills the width.</summary>
    public bool UniformItemSize { get; init; } = true;

    public Vector2 FixedItemSize { get; init; } = new(200, 150);

    public override bool DependsOnWidth => !UniformItemSize;

    /// <summary>The index of the first cell. The positions of this renderer are cell indices, counted row by
    /// row.</summary>
    protected override float FirstPosition => 0;

    public float GetItemWidth() => UniformItemSize ? FixedItemSize.X
        : (Content.Rect.Width - GridSpacingX * (ColumnsCount - 1)) / ColumnsCount;

    public float GetItemHeight() => UniformItemSize ? FixedItemSize.Y : GetItemWidth();

    /// <summary>Returns the upper left corner of a cell, with y down.</summary>
    public Vector2 CalculateGridPosition(int cell) => new(
        cell % ColumnsCount * (GetItemWidth() + GridSpacingX), cell / ColumnsCount * (GetItemHeight() + GridSpacingY));

    protected override (float From, float To) GetCardRange(float cell, float length)
    {
        var top = CalculateGridPosition((int)cell).Y;
        return (top, top + GetItemHeight());
    }

    protected override float GetNextPosition(float cell, float length) => cell + 1;

    protected override void PositionCard(SceneObject card, float cell, float staticHeight)
    {
        var rect = card.Rect;
        var corner = CalculateGridPosition((int)cell);
        rect.Anchor = rect.Pivot = new(0, 1);
        rect.SizeDelta = new(GetItemWidth(), staticHeight > 0 ? staticHeight : GetItemHeight());
        // Cells are counted from the top, but rectangles have y up.
        rect.Position = new(corner.X, -corner.Y);
    }

    protected override void SetContentLength(float end)
    {
        var rows = ((int)end + ColumnsCount - 1) / ColumnsCount;
        Content.Rect.Height = Math.Max(0, (GetItemHeight() + GridSpacingY) * rows - GridSpacingY);
    }

    protected override float GetPeakScale(Vector2 distance) => 1.05f;
}
