namespace Tirro.UI;

/// <summary>Marks the controls at the lower edge of a page. Toasts are shown above them.</summary>
public sealed class PageFooter : Component
{
    /// <summary>Controls that reach higher than this fraction of the window are ignored, since they stand at its
    /// side.</summary>
    private const float MaxHeightFraction = 0.5f;

    /// <summary>Whether another page lies above the controls.</summary>
    public bool IsCovered { get; set; }

    /// <summary>The height of the footers on the visible pages, in the parent's units.</summary>
    public static float GetHeight(RectNode parent) => Stage.Running.Scenes.FindAll<PageFooter>()
        .Where(static footer => !footer.IsCovered)
        .Select(footer => footer.GetTop(parent)).Where(top => top < MaxHeightFraction * parent.Height)
        .DefaultIfEmpty().Max();

    private float GetTop(RectNode parent)
    {
        // The first corner is the lower left one, and the second the upper left one.
        var corners = Rect.WorldCorners();
        // In some windows it is hidden, and has no height.
        return corners[1].Y > corners[0].Y && parent.ToLocal(corners[1]) is { } top ? top.Y - parent.Min.Y : 0;
    }
}
