namespace Orvo.UI;

/// <summary>The scaling of pages for one layout type. Lengths are in units of the reference resolution.</summary>
public sealed record LayoutConfig(LayoutType LayoutType, Vector2 ReferenceResolution)
{
    /// <summary>Whether a unit is a logical pixel, so that a larger window shows more instead of larger objects. The
    /// reference resolution is then only used by pages that grow with the window.</summary>
    public bool UsesLogicalPixels { get; init; }

    /// <summary>The window size from which on units are a little larger than logical pixels. Null if they never
    /// are.</summary>
    public Vector2? EnlargeFromSize { get; init; }

    /// <summary>The space at the left and right edge of pages.</summary>
    public float PaddingWidth { get; init; }

    /// <summary>The space between two columns.</summary>
    public float GutterWidth { get; init; }

    public int ColumnsCount { get; init; } = 1;

    /// <summary>The largest ratio of width to height that pages fill. Wider windows get margins. No limit if (0,
    /// 0).</summary>
    public Vector2 MaximumAspectRatio { get; init; }

    /// <summary>Whether the scale depends on the width (0) or the height (1).</summary>
    public int MatchWidthOrHeight { get; init; }

    /// <summary>The smallest size of a page. In smaller windows it is scaled down.</summary>
    public Vector2 MinSize { get; init; }

    /// <summary>The smallest size of pages that grow with the window.</summary>
    public Vector2 MinGrownSize { get; init; }

    /// <summary>The smallest text size in logical pixels.</summary>
    public float MinTextSize { get; init; }

    /// <summary>The rectangle that gets the margins.</summary>
    public RectNode? MarginWrapper { get; init; }
}
