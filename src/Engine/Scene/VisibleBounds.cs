/*
 * Measures the drawn area of one object and its children, in the coordinates of the object's own
 * rectangle. Calculate unites the target's active graphics with the PictureBounds of its children,
 * which TransformBounds first brings into the target's coordinates. A mask limits only the
 * children's part, so the two parts are gathered separately and joined last.
 */
using SkiaSharp;

namespace Engine;

/// <summary>Computes which area the graphics of a tree cover.</summary>
internal static class VisibleBounds
{
    /// <summary>Returns the bounds in the rectangle's coordinates, empty if there is nothing to draw.</summary>
    public static SKRect Calculate(SceneObject target)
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
                var overflow = graphic.Overflow;
                Include(
                    ref bounds, new(
                        min.X - overflow.Left, min.Y - overflow.Bottom, max.X + overflow.Right, max.Y + overflow.Top));
            }
            else if (component is Mask { Enabled: true } foundMask)
            {
                // If several masks are enabled, the last one in the list counts.
                mask = foundMask;
            }
        }

        var childBounds = SKRect.Empty;
        foreach (var child in target.ChildList)
        {
            if (child.ActiveInTree && child.PictureBounds is { IsEmpty: false } inner)
                Include(ref childBounds, TransformBounds(inner, child.Rect.ToParent));
        }

        if (mask is not null && !childBounds.IsEmpty)
        {
            SKRect masked = new(rect.Min.X, rect.Min.Y, rect.Max.X, rect.Max.Y);
            masked.Inflate(mask.Outset, mask.Outset);
            childBounds = SKRect.Intersect(childBounds, masked);
        }

        // Without any overlap the intersection is SKRect.Empty, so this is checked again after
        // masking.
        if (!childBounds.IsEmpty)
            Include(ref bounds, childBounds);
        return bounds;
    }

    /// <summary>
    /// An empty rectangle is replaced, since uniting (0, 0, 0, 0) with (10, 10, 20, 20) would give
    /// (0, 0, 20, 20).
    /// </summary>
    private static void Include(ref SKRect bounds, SKRect more) =>
        bounds = bounds.IsEmpty ? more : SKRect.Union(bounds, more);

    private static SKRect TransformBounds(SKRect rect, Matrix3x2 transform)
    {
        var min = new Vector2(float.MaxValue);
        var max = new Vector2(float.MinValue);
        // After a rotation any corner can be the outermost. A quarter turn from (x, y) to (-y, x)
        // makes (0, 0, 2, 1) into (-1, 0, 0, 2).
        foreach (var corner in (ReadOnlySpan<Vector2>)
                 [
                     new(rect.Left, rect.Top), new(rect.Right, rect.Top), new(rect.Left, rect.Bottom),
                     new(rect.Right, rect.Bottom),
                 ])
        {
            var point = Vector2.Transform(corner, transform);
            min = Vector2.Min(min, point);
            max = Vector2.Max(max, point);
        }

        return new(min.X, min.Y, max.X, max.Y);
    }
}
