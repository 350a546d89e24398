namespace Orvo.UI;

/// <summary>Where something stands on the grid of columns.</summary>
public sealed record UIComponentColumnTransformConfig(LayoutType LayoutType)
{
    public bool Enabled { get; init; } = true;

    public int SpanColumns { get; init; } = 1;

    /// <summary>Also over the gap, or the margin, on that side.</summary>
    public bool BleedToLeft { get; init; }

    public bool BleedToRight { get; init; }

    /// <summary>From the left edge of the page, or of the wrapper.</summary>
    public int ColumnIndex { get; init; }

    /// <summary>The parent is itself a part of the grid, and begins at the wrapper column.</summary>
    public bool IsWrapped { get; init; }

    public int WrapperColumn { get; init; }

    public bool WrapperBleedToLeft { get; init; }
}
