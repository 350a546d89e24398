namespace Tirro.UI;

/// <summary>Sits on what a page keeps at its lower edge, as buttons that don't scroll. Short messages are shown above
/// it.</summary>
public sealed class PageFooter : Component
{
    /// <summary>What reaches further up stands beside the page.</summary>
    private const float Highest = 0.5f;

    /// <summary>How much of the window's lower end the present pages need for themselves, in the parent's
    /// units.</summary>
    public static float HeightIn(RectNode parent) => Stage.Running.Scenes.FindAll<PageFooter>()
        .Select(foot => foot.TopIn(parent)).Where(top => top < Highest * parent.Height).DefaultIfEmpty().Max();

    private float TopIn(RectNode parent)
    {
        var corners = Rect.WorldCorners();
        // In some windows it has no place.
        return corners[1].Y > corners[0].Y && parent.ToLocal(corners[1]) is { } top ? top.Y - parent.Min.Y : 0;
    }
}
