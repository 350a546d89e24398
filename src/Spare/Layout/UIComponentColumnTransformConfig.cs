namespace Orvo.UI;

/// <summary>The position of an object in the column grid.</summary>
public sealed record UIComponentColumnTransformConfig(LayoutType LayoutType)
{
    public bool Enabled { get; init; } = true;

    public int SpanColumns { get; init; } = 1;

    /// <summary>Whether the object also covers the gap or margin to its left.</summary>
    public bool BleedToLeft { get; init; }

    public bool BleedToRight { get; init; }

    /// <summary>The first column, from the left edge of the page or of the wrapper.</summary>
    public int ColumnIndex { get; init; }

    /// <summary>Whether the parent is itself in the grid, and begins at <see cref="WrapperColumn"/>.</summary>
    public bool IsWrapped { get; init; }

    public int WrapperColumn { get; init; }

    /// <summary>Whether the wrapper also covers the gap or margin on its left.</summary>
    public bool WrapperBleedToLeft { get; init; }
}
