namespace Orvo.UI;

/// A low window shows a popup smaller, not in part.
internal static class PopupFit
{
    private const float Margin = 12;

    /// Counts what rises above the popup's own edges. One that fills the screen does so at every size.
    public static void Shrink(SceneObject popup, RectNode container)
    {
        var rect = popup.Rect;
        if (rect.AnchorMin.Y != rect.AnchorMax.Y)
            return;
        Stage.Running.Layout.Now(popup);
        var unit = HeightOf(container) / container.Height;
        if (unit <= 0 || !float.IsFinite(unit))
            return;
        var (bottom, top) = (float.MaxValue, float.MinValue);
        foreach (var part in popup.Children.Where(static child => child.Active).Append(popup))
        {
            var corners = part.Rect.WorldCorners();
            (bottom, top) = (Math.Min(bottom, corners[0].Y), Math.Max(top, corners[2].Y));
        }

        var scale = container.Height / ((top - bottom) / unit + 2 * Margin);
        if (scale >= 1)
            return;
        var rise = ((top + bottom) / 2 - rect.WorldPosition.Y) / unit;
        rect.Scale *= scale;
        // A sheet stays on the lower edge.
        if (rect.AnchorMin.Y > 0)
            rect.Position -= new Vector2(0, rise * scale);
    }

    private static float HeightOf(RectNode rect)
    {
        var corners = rect.WorldCorners();
        return corners[2].Y - corners[0].Y;
    }
}
