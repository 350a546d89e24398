namespace Tirro.UI;

/// <summary>Sits on the button that leaves a page. Short messages are shown below it.</summary>
public sealed class PageHeader : Component
{
    /// <summary>How much of the window's upper end the present pages need for themselves, in the parent's
    /// units.</summary>
    public static float HeightIn(RectNode parent) => Stage.Running.Scenes.FindAll<PageHeader>()
        .Select(head => parent.ToLocal(head.Rect.WorldCorners()[0]) is { } low ? parent.Max.Y - low.Y : 0)
        .DefaultIfEmpty().Max();
}
