namespace Orvo.UI;

/// <summary>How pages are drawn on one kind of screen. Lengths are in units of the reference resolution.</summary>
public sealed record LayoutConfig(LayoutType LayoutType, Vector2 ReferenceResolution)
{
    /// <summary>A unit is a logical pixel: a larger window shows more, not larger things. The reference then only tells
    /// what pages that grow with the window were drawn for.</summary>
    public bool IsNatural { get; init; }

    /// <summary>A window with more room than this shows natural units a little larger.</summary>
    public Vector2? AmpleSize { get; init; }

    public float PaddingWidth { get; init; }

    public float GutterWidth { get; init; }

    public int ColumnsCount { get; init; } = 1;

    /// <summary>The widest shape, width to height, that pages fill; a wider one gets margins. None for (0,
    /// 0).</summary>
    public Vector2 MaximumAspectRatio { get; init; }

    /// <summary>0 scales by the width, 1 by the height.</summary>
    public int MatchWidthOrHeight { get; init; }

    /// <summary>What the pages need at least; a window of another shape than any phone shows them smaller.</summary>
    public Vector2 MinSize { get; init; }

    /// <summary>The same for pages that grow with the window.</summary>
    public Vector2 MinGrownSize { get; init; }

    /// <summary>No text is seen smaller, in logical pixels.</summary>
    public float MinTextSize { get; init; }

    /// <summary>Takes the margins.</summary>
    public RectNode? MarginWrapper { get; init; }
}
