using SkiaSharp;

namespace Engine;

public sealed partial class SceneObject
{
    private SKRect _pictureBounds;
    private bool _pictureBoundsKnown;

    /// <summary>Keeps the picture of this tree, for one that often moves as a whole.</summary>
    public bool KeepsPicture
    {
        get => Kept is not null;
        set
        {
            if (value == KeepsPicture)
                return;
            Kept?.Release();
            Kept = value ? new KeptPicture(this) : null;
            Stage.Current?.Painter.MarkOrder(this);
        }
    }

    /// <summary>To be told when all children move one way while the object moves back as far, so that nobody sees it:
    /// the kept picture then stays good.</summary>
    public void ShiftPicture(Vector2 way) => Kept?.Shift(way);

    internal KeptPicture? Kept { get; private set; }

    /// <summary>What the graphics on this object and below it cover, in the rectangle's coordinates. Empty: nothing to
    /// draw.</summary>
    internal SKRect PictureBounds
    {
        get
        {
            if (!_pictureBoundsKnown)
            {
                _pictureBounds = FindPictureBounds();
                _pictureBoundsKnown = true;
            }

            return _pictureBounds;
        }
    }

    /// <summary>Something here reaches further, or less far, than before.</summary>
    internal void ForgetPictureBounds()
    {
        // While an object's bounds are known, so are those of all below it.
        for (var at = this; at is { _pictureBoundsKnown: true }; at = at.Parent)
            at._pictureBoundsKnown = false;
    }

    private SKRect FindPictureBounds()
    {
        if (ChildList.Count == 0 && Get<Graphic>() is null)
            return SKRect.Empty;
        var rect = Rect;
        var bounds = SKRect.Empty;
        Mask? mask = null;
        foreach (var component in _components)
            if (component is Graphic { ActiveAndEnabled: true } graphic)
            {
                var (min, max, reach) = (rect.Min, rect.Max, graphic.Overflow);
                Include(
                    ref bounds, new(min.X - reach.Left, min.Y - reach.Bottom, max.X + reach.Right, max.Y + reach.Top));
            }
            else if (component is Mask { Enabled: true } found)
            {
                mask = found;
            }

        var below = SKRect.Empty;
        foreach (var child in ChildList)
            if (child.ActiveInTree && child.PictureBounds is { IsEmpty: false } inner)
                Include(ref below, Outline(inner, child.Rect.ToParent));
        if (mask is not null && !below.IsEmpty)
            below = SKRect.Intersect(
                below, SKRect.Inflate(new(rect.Min.X, rect.Min.Y, rect.Max.X, rect.Max.Y), mask.Around, mask.Around));
        if (!below.IsEmpty)
            Include(ref bounds, below);
        return bounds;
    }

    private static void Include(ref SKRect bounds, SKRect more) =>
        bounds = bounds.IsEmpty ? more : SKRect.Union(bounds, more);

    private static SKRect Outline(SKRect rect, Matrix3x2 place)
    {
        var (min, max) = (new Vector2(float.MaxValue), new Vector2(float.MinValue));
        foreach (var corner in (ReadOnlySpan<Vector2>)
                 [
                     new(rect.Left, rect.Top), new(rect.Right, rect.Top), new(rect.Left, rect.Bottom),
                     new(rect.Right, rect.Bottom),
                 ])
        {
            var point = Vector2.Transform(corner, place);
            (min, max) = (Vector2.Min(min, point), Vector2.Max(max, point));
        }

        return new(min.X, min.Y, max.X, max.Y);
    }
}
