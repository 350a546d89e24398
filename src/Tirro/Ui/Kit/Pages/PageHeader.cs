namespace Tirro.UI;

/// <summary>Marks the back button of a page. Toasts are shown below it.</summary>
public sealed class PageHeader : Component
{
    /// <summary>The height of the headers on the visible pages, in the parent's units.</summary>
    public static float GetHeight(RectNode parent) => Stage.Running.Scenes.FindAll<PageHeader>()
        .Select(head => parent.ToLocal(head.Rect.WorldCorners()[0]) is { } low ? parent.Max.Y - low.Y : 0)
        .DefaultIfEmpty().Max();
}
