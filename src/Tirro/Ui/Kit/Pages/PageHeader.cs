namespace Tirro.UI;

/// <summary>Marks what toasts must not cover at the top of a page: its back button, or more. They are shown below
/// it.</summary>
public sealed class PageHeader : Component
{
    /// <summary>The height of the headers on the visible pages, in the parent's units.</summary>
    public static float GetHeight(RectNode parent) => Stage.Running.Scenes.FindAll<PageHeader>()
        .Select(head => parent.ToLocal(head.Rect.WorldCorners()[0]) is { } low ? parent.Max.Y - low.Y : 0)
        .DefaultIfEmpty().Max();
}
