namespace Engine;

/// <summary>Finds out how much of a scroll view isn't covered by other objects.</summary>
internal static class ScrollVisibility
{
    /// <summary>Whether the view or its content is the topmost object at this point of the surface.</summary>
    public static bool IsVisibleAt(this ScrollView view, Vector2 point) =>
        view.Viewport.Contains(point) && Stage.Running.Renderer.HitTest(point) is { } topmost
            && view.Contains(topmost.Object);

    /// <summary>Returns the height of the view's lower or upper part that is covered by other objects, such as a
    /// bar.</summary>
    public static float MeasureCovered(this ScrollView view, Matrix3x2 toView, bool atBottom)
    {
        var viewport = view.Viewport;
        var edge = atBottom ? viewport.Min.Y : viewport.Max.Y;
        Vector2 point = new((viewport.Min.X + viewport.Max.X) / 2, atBottom ? edge + 1 : edge - 1);
        var hidden = 0f;
        foreach (var covering in Stage.Running.Renderer.HitTestAll(Vector2.Transform(point, viewport.ToWorld)))
        {
            if (view.Contains(covering.Object) || view.Object.IsBelow(covering.Object))
                break;
            var (bottom, top) = covering.Rect.Extent(covering.Rect.ToWorld * toView, 1);
            hidden = Math.Max(hidden, atBottom ? top - edge : edge - bottom);
        }

        return Math.Min(hidden, viewport.Height / 2);
    }

    private static bool Contains(this ScrollView view, SceneObject part) =>
        part == view.Object || part.IsBelow(view.Object);
}
