namespace Orvo.UI;

/// Where something stands on the grid of columns.
public sealed record UIComponentColumnTransformConfig(LayoutType LayoutType)
{
    public bool Enabled { get; init; } = true;

    public int SpanColumns { get; init; } = 1;

    /// Also over the gap, or the margin, on that side.
    public bool BleedToLeft { get; init; }

    public bool BleedToRight { get; init; }

    /// From the left edge of the page, or of the wrapper.
    public int ColumnIndex { get; init; }

    /// The parent is itself a part of the grid, and begins at the wrapper column.
    public bool IsWrapped { get; init; }

    public int WrapperColumn { get; init; }

    public bool WrapperBleedToLeft { get; init; }
}
