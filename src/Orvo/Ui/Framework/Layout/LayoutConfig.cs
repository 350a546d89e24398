namespace Orvo.UI;

/// How pages are drawn on one kind of screen. Lengths are in units of the reference resolution.
public sealed record LayoutConfig(LayoutType LayoutType, Vector2 ReferenceResolution)
{
    public float PaddingWidth { get; init; }

    public float GutterWidth { get; init; }

    public int ColumnsCount { get; init; } = 1;

    /// The widest shape, width to height, that pages fill; a wider one gets margins. None for (0, 0).
    public Vector2 MaximumAspectRatio { get; init; }

    /// 0 scales by the width, 1 by the height.
    public int MatchWidthOrHeight { get; init; }

    /// What the pages need at least; a window of another shape than any phone shows them smaller.
    public Vector2 LeastSize { get; init; }

    /// Takes the margins.
    public RectNode? MarginWrapper { get; init; }
}
