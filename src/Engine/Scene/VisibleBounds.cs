using SkiaSharp;

namespace Engine;

/// <summary>Computes what the graphics of a tree cover.</summary>
internal static class VisibleBounds
{
    /// <summary>Returns the bounds in the rectangle's coordinates, empty if there is nothing to draw.</summary>
    public static SKRect Of(SceneObject target)
    {
        if (target.ChildList.Count == 0 && target.Get<Graphic>() is null)
            return SKRect.Empty;
        var rect = target.Rect;
        var bounds = SKRect.Empty;
        Mask? mask = null;
        foreach (var component in target.ComponentList)
        {
            if (component is Graphic { ActiveAndEnabled: true } graphic)
            {
                var min = rect.Min;
                var max = rect.Max;
                var reach = graphic.Overflow;
                Include(
                    ref bounds, new(min.X - reach.Left, min.Y - reach.Bottom, max.X + reach.Right, max.Y + reach.Top));
            }
            else if (component is Mask { Enabled: true } found)
            {
                mask = found;
            }
        }

        var below = SKRect.Empty;
        foreach (var child in target.ChildList)
        {
            if (child.ActiveInTree && child.PictureBounds is { IsEmpty: false } inner)
                Include(ref below, Outline(inner, child.Rect.ToParent));
        }

        if (mask is not null && !below.IsEmpty)
        {
            below = SKRect.Intersect(
                below, SKRect.Inflate(new(rect.Min.X, rect.Min.Y, rect.Max.X, rect.Max.Y), mask.Outset, mask.Outset));
        }

        if (!below.IsEmpty)
            Include(ref bounds, below);
        return bounds;
    }

    private static void Include(ref SKRect bounds, SKRect more) =>
        bounds = bounds.IsEmpty ? more : SKRect.Union(bounds, more);

    private static SKRect Outline(SKRect rect, Matrix3x2 place)
    {
        var min = new Vector2(float.MaxValue);
        var max = new Vector2(float.MinValue);
        foreach (var corner in (ReadOnlySpan<Vector2>)
                 [
                     new(rect.Left, rect.Top), new(rect.Right, rect.Top), new(rect.Left, rect.Bottom),
                     new(rect.Right, rect.Bottom),
                 ])
        {
            var point = Vector2.Transform(corner, place);
            min = Vector2.Min(min, point);
            max = Vector2.Max(max, point);
        }

        return new(min.X, min.Y, max.X, max.Y);
    }
}
