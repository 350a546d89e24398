namespace Orvo.Core.Extensions;

public static partial class SceneObjectExtensions
{
    /// <summary>In index order; the children are counted anew at every step.</summary>
    public static IEnumerable<SceneObject> Children(this SceneObject? transform)
    {
        for (var i = 0; i < transform?.Children.Count; i++)
            yield return transform.Children[i];
    }

    /// <summary>Gives the object so many active children, all after the model of the first one, which stays, unseen,
    /// where there are to be none.</summary>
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

    /// <summary>At least one ancestor is named when there is one; "..." tells that there are more.</summary>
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

    public static bool IsFullyVisible(this RectNode rectTransform) => CornersOnScreen(rectTransform) == 4;

    public static bool IsPartlyVisible(this RectNode rectTransform) => CornersOnScreen(rectTransform) > 0;

    public static bool IsFullyVisibleFrom(this RectNode rectTransform, RectNode anotherRectTransform)
    {
        var (inner, outer) = (rectTransform.WorldCorners(), anotherRectTransform.WorldCorners());
        return inner[0].X >= outer[0].X && inner[0].Y >= outer[0].Y
            && inner[1].X >= outer[1].X && inner[1].Y <= outer[1].Y
            && inner[2].X <= outer[2].X && inner[2].Y <= outer[2].Y
            && inner[3].X <= outer[3].X && inner[3].Y >= outer[3].Y;
    }

    public static float GetAnchoredPositionLeft(this RectNode rect) =>
        rect.Position.X - rect.SizeDelta.X * rect.Pivot.X * rect.Scale.X;

    public static float GetAnchoredPositionRight(this RectNode rect) =>
        rect.Position.X + rect.Scale.X * rect.SizeDelta.X * (1 - rect.Pivot.X);

    public static float GetAnchoredPositionBottom(this RectNode rect) =>
        rect.Position.Y - rect.SizeDelta.Y * rect.Pivot.Y * rect.Scale.Y;

    public static float GetAnchoredPositionTop(this RectNode rect) =>
        rect.Position.Y + rect.Scale.Y * rect.SizeDelta.Y * (1 - rect.Pivot.Y);

    /// <summary>From the lower left corner.</summary>
    public static Region GetAnchoredEdge(this RectNode rect)
    {
        var (left, bottom) = (rect.GetAnchoredPositionLeft(), rect.GetAnchoredPositionBottom());
        return new(left, bottom, rect.GetAnchoredPositionRight() - left, rect.GetAnchoredPositionTop() - bottom);
    }

    /// <summary>Along the parent's top edge, hanging below it.</summary>
    public static void SetAnchoredPositionTop(this RectNode rect) => Stretch(rect, 1, -rect.SizeDelta.Y / 2);

    public static void SetAnchoredPositionCenter(this RectNode rect) => Stretch(rect, 0.5f, 0);

    /// <summary>Along the parent's bottom edge, standing on it.</summary>
    public static void SetAnchoredPositionBottom(this RectNode rect) => Stretch(rect, 0, rect.SizeDelta.Y / 2);

    public static Sprite ToSprite(this Texture texture, string optionalName = "") =>
        new(texture) { Name = optionalName };

    private static int CornersOnScreen(RectNode rect)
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
