namespace Engine;

/// <summary>Finds out how much of a scroll view isn't covered by other objects.</summary>
internal static class ScrollVisibility
{
    /// <summary>Whether the view or its content is the topmost object at this point of the surface.</summary>
    public static bool IsVisibleAt(this ScrollView view, Vector2 place) =>
        view.Viewport.Contains(place) && Stage.Running.Renderer.Hit(place) is { } seen && view.Contains(seen.Object);

    /// <summary>Returns how much of the view is covered by other objects, such as a bar: from its lower edge if
    /// <paramref name="up"/> is positive, or else from its upper one.</summary>
    public static float Hidden(this ScrollView view, Matrix3x2 toView, int up)
    {
        var port = view.Viewport;
        var edge = up > 0 ? port.Min.Y : port.Max.Y;
        Vector2 place = new((port.Min.X + port.Max.X) / 2, edge + up);
        var hidden = 0f;
        foreach (var above in Stage.Running.Renderer.HitAll(Vector2.Transform(place, port.ToWorld)))
        {
            if (view.Contains(above.Object) || view.Object.IsBelow(above.Object))
                break;
            var (bottom, top) = above.Rect.Extent(above.Rect.ToWorld * toView, 1);
            hidden = Math.Max(hidden, up > 0 ? top - edge : edge - bottom);
        }

        return Math.Min(hidden, port.Height / 2);
    }

    private static bool Contains(this ScrollView view, SceneObject part) =>
        part == view.Object || part.IsBelow(view.Object);
}
