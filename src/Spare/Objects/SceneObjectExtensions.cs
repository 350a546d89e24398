namespace Orvo.Core.Extensions;

/// <summary>Shortcuts for the children, the position and the visibility of objects, and for the colours of their
/// images.</summary>
public static partial class SceneObjectExtensions
{
    /// <summary>Enumerates the children by index. They are counted again at each step, so that children can be added
    /// meanwhile.</summary>
    public static IEnumerable<SceneObject> Children(this SceneObject? transform)
    {
        for (var i = 0; i < transform?.Children.Count; i++)
            yield return transform.Children[i];
    }

    /// <summary>Sets the number of active children, which are copies of the first one. With 0, the first one stays, but
    /// inactive.</summary>
    public static void SetChildrenCount(
        this SceneObject parent, int count, Action<int, SceneObject>? onInstantiate = null)
    {
        var first = parent.Children[0];
        while (parent.Children.Count < count)
            first.Copy(parent);
        while (parent.Children.Count > Math.Max(count, 1))
            parent.Children[^1].Destroy();
        first.Active = count > 0;
        for (var i = 0; i < count; i++)
        {
            parent.Children[i].Active = true;
            onInstantiate?.Invoke(i, parent.Children[i]);
        }
    }

    /// <summary>Returns the path with up to this number of ancestors, but at least one. If there are more, it begins
    /// with "...".</summary>
    public static string FullPathInHierarchy(this SceneObject transform, int limit = int.MaxValue)
    {
        var path = transform.Name;
        var top = transform;
        while (top.Parent is { } parent)
        {
            top = parent;
            path = top.Name + "/" + path;
            if (--limit < 1)
                break;
        }

        return (top.Parent is null ? "/" : ".../") + path;
    }

    public static bool IsFullyVisible(this RectNode rectTransform) => CountCornersOnScreen(rectTransform) == 4;

    public static bool IsPartlyVisible(this RectNode rectTransform) => CountCornersOnScreen(rectTransform) > 0;

    public static bool IsFullyVisibleFrom(this RectNode rectTransform, RectNode anotherRectTransform)
    {
        // The corners are clockwise from the lower left.
        var inner = rectTransform.WorldCorners();
        var outer = anotherRectTransform.WorldCorners();
        return inner[0].X >= outer[0].X && inner[0].Y >= outer[0].Y
            && inner[1].X >= outer[1].X && inner[1].Y <= outer[1].Y
            && inner[2].X <= outer[2].X && inner[2].Y <= outer[2].Y
            && inner[3].X <= outer[3].X && inner[3].Y >= outer[3].Y;
    }

    // The following four edges are relative to the anchor. They are only right if the rectangle isn't stretched.
    public static float GetAnchoredPositionLeft(this RectNode rect) =>
        rect.Position.X - rect.SizeDelta.X * rect.Pivot.X * rect.Scale.X;

    public static float GetAnchoredPositionRight(this RectNode rect) =>
        rect.Position.X + rect.Scale.X * rect.SizeDelta.X * (1 - rect.Pivot.X);

    public static float GetAnchoredPositionBottom(this RectNode rect) =>
        rect.Position.Y - rect.SizeDelta.Y * rect.Pivot.Y * rect.Scale.Y;

    public static float GetAnchoredPositionTop(this RectNode rect) =>
        rect.Position.Y + rect.Scale.Y * rect.SizeDelta.Y * (1 - rect.Pivot.Y);

    /// <summary>Returns the rectangle relative to its anchor.</summary>
    public static Region GetAnchoredEdge(this RectNode rect)
    {
        var left = rect.GetAnchoredPositionLeft();
        var bottom = rect.GetAnchoredPositionBottom();
        return new(left, bottom, rect.GetAnchoredPositionRight() - left, rect.GetAnchoredPositionTop() - bottom);
    }

    /// <summary>Stretches the rectangle along the parent's top edge, inside the parent.</summary>
    public static void SetAnchoredPositionTop(this RectNode rect) => Stretch(rect, 1, -rect.SizeDelta.Y / 2);

    public static void SetAnchoredPositionCenter(this RectNode rect) => Stretch(rect, 0.5f, 0);

    /// <summary>Stretches the rectangle along the parent's bottom edge, inside the parent.</summary>
    public static void SetAnchoredPositionBottom(this RectNode rect) => Stretch(rect, 0, rect.SizeDelta.Y / 2);

    public static Sprite ToSprite(this Texture texture, string optionalName = "") =>
        new(texture) { Name = optionalName };

    private static int CountCornersOnScreen(RectNode rect)
    {
        if (!rect.Object.ActiveInTree)
            return 0;
        var screen = Stage.Running.Surface.Size;
        return rect.WorldCorners().Count(c => c.X >= 0 && c.X < screen.X && c.Y >= 0 && c.Y < screen.Y);
    }

    private static void Stretch(RectNode rect, float anchor, float y)
    {
        rect.AnchorMin = new(0, anchor);
        rect.AnchorMax = new(1, anchor);
        rect.Pivot = new(0.5f);
        rect.Position = new(rect.Position.X, y);
    }
}
