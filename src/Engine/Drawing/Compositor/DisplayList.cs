using System.Runtime.InteropServices;
using SkiaSharp;

namespace Engine;

/// <summary>The visible graphics, in the order in which they are drawn. Hit tests search them from the end.</summary>
internal sealed class DisplayList
{
    private readonly List<DrawItem> _items = new(256);
    private readonly List<ClipItem> _clips = [];
    private readonly List<(int Order, SceneObject Root)> _roots = [];
    private SKRectI _visible;
    private bool _isSnapshot;

    public ReadOnlySpan<DrawItem> Items => CollectionsMarshal.AsSpan(_items);

    public ReadOnlySpan<ClipItem> Clips => CollectionsMarshal.AsSpan(_clips);

    /// <summary>Fills the list with everything that the surface shows.</summary>
    public void Build(Stage stage)
    {
        Clear(new(0, 0, stage.Surface.Width, stage.Surface.Height));
        _roots.Clear();
        foreach (var scene in stage.Scenes.Loaded)
        {
            foreach (var root in scene.RootList)
            {
                if (root.ActiveInTree)
                    _roots.Add((root.Get<Canvas>()?.Order ?? 0, root));
            }
        }
        // An insertion sort, because it is stable. There are few canvases.
        for (var i = 1; i < _roots.Count; i++)
        {
            for (var j = i; j > 0 && _roots[j - 1].Order > _roots[j].Order; j--)
                (_roots[j - 1], _roots[j]) = (_roots[j], _roots[j - 1]);
        }
        // In scenes y points up, on the surface down.
        foreach (var (_, root) in _roots)
            Add(root, new(1, 0, 0, -1, 0, stage.Surface.Height), alpha: 1, clip: -1, isHitTestVisible: true);
    }

    /// <summary>Fills the list with the graphics of this tree, in the pixels to which the matrix transforms. With
    /// <paramref name="isSnapshot"/>, for a picture that is drawn once, cached layers aren't used.</summary>
    public void BuildTree(SceneObject target, Matrix3x2 toPixels, SKRectI visible, bool isSnapshot = false)
    {
        Clear(visible);
        _isSnapshot = isSnapshot;
        AddContent(target, toPixels, alpha: 1, clip: -1, isHitTestVisible: true);
    }

    /// <summary>Returns the topmost graphic that can be hit at this pixel.</summary>
    /// <param name="all">If given, all such graphics are added to this list, the topmost first, and null is
    /// returned.</param>
    public Graphic? HitTest(Vector2 pixel, List<Graphic>? all = null)
    {
        for (var i = _items.Count - 1; i >= 0; i--)
        {
            var item = _items[i];
            if (!item.IsHitTestVisible || !Matrix3x2.Invert(item.Transform, out var inverse))
                continue;
            var local = Vector2.Transform(pixel, inverse);
            if (item.Drawable is CachedLayer layer)
            {
                if (IsInside(item.Clip, pixel) && layer.HitTest(local, all) is { } hitInLayer)
                    return hitInLayer;
                continue;
            }

            var graphic = (Graphic)item.Drawable;
            if (!graphic.IsHitTestVisible || !graphic.ActiveAndEnabled || local.X < 0 || local.Y < 0 ||
                local.X >= item.Size.X || local.Y >= item.Size.Y)
            {
                continue;
            }

            if (!IsInside(item.Clip, pixel) ||
                !graphic.IsHit(new Vector2(local.X, item.Size.Y - local.Y) + graphic.Rect.Min))
            {
                continue;
            }

            if (all is null)
                return graphic;
            all.Add(graphic);
        }

        return null;
    }

    private void Clear(SKRectI visible)
    {
        _items.Clear();
        _clips.Clear();
        _visible = visible;
    }

    private bool IsInside(int clip, Vector2 pixel)
    {
        for (; clip >= 0; clip = _clips[clip].Parent)
        {
            if (!Matrix3x2.Invert(_clips[clip].Transform, out var inverse))
                return false;
            var local = Vector2.Transform(pixel, inverse);
            if (local.X < 0 || local.Y < 0 || local.X >= _clips[clip].Size.X || local.Y >= _clips[clip].Size.Y)
                return false;
        }

        return true;
    }

    private void Add(SceneObject target, Matrix3x2 parentToPixels, float alpha, int clip, bool isHitTestVisible)
    {
        var visible = clip < 0 ? _visible : _clips[clip].Bounds;
        var bounds = target.PictureBounds;
        if (bounds.IsEmpty)
            return;
        var toPixels = target.Rect.ToParent * parentToPixels;
        var area = PixelBounds(bounds, toPixels);
        if (!area.IntersectsWith(visible))
            return;
        if (target.CachedLayer is null || _isSnapshot)
        {
            AddContent(target, toPixels, alpha, clip, isHitTestVisible);
            return;
        }

        area = SKRectI.Intersect(area, visible);
        var layerToPixels = target.CachedLayer.UpdateTransform(toPixels);
        if (!Matrix3x2.Invert(layerToPixels, out var pixelsToLayer))
            return;
        target.CachedLayer.Update(PixelBounds(area, pixelsToLayer));
        _items.Add(new(target.CachedLayer, layerToPixels, default, alpha, clip, area, isHitTestVisible));
    }

    private void AddContent(SceneObject target, Matrix3x2 toPixels, float alpha, int clip, bool isHitTestVisible)
    {
        var visible = clip < 0 ? _visible : _clips[clip].Bounds;
        Mask? mask = null;
        foreach (var component in target.ComponentList)
        {
            if (component is Group { Enabled: true } group)
            {
                alpha *= group.Alpha;
                isHitTestVisible &= group.IsHitTestVisible;
            }
            else if (component is Mask { Enabled: true } foundMask)
            {
                mask = foundMask;
            }
        }

        var rect = target.Rect;
        var size = rect.Size;
        // Graphics are drawn from the upper left corner with y down, while the tree has its origin at the pivot and y
        // up.
        var toSurface = new Matrix3x2(1, 0, 0, -1, -rect.Pivot.X * size.X, (1 - rect.Pivot.Y) * size.Y) * toPixels;
        foreach (var component in target.ComponentList)
        {
            if (component is Graphic { ActiveAndEnabled: true } graphic)
            {
                var overflow = graphic.Overflow;
                SKRect covered = new(-overflow.Left, -overflow.Top, size.X + overflow.Right, size.Y + overflow.Bottom);
                var area = PixelBounds(covered, toSurface);
                if (area.IntersectsWith(visible))
                {
                    _items.Add(
                        new(graphic, toSurface, size, alpha, clip, SKRectI.Intersect(area, visible), isHitTestVisible));
                }
            }
        }

        if (target.ChildList.Count == 0)
            return;
        if (mask is not null)
        {
            toSurface = Matrix3x2.CreateTranslation(-mask.Outset, -mask.Outset) * toSurface;
            size += new Vector2(2 * mask.Outset);
            var area = PixelBounds(new SKRect(0, 0, size.X, size.Y), toSurface);
            if (!area.IntersectsWith(visible))
                return;
            var hash = HashCode.Combine(clip < 0 ? 0 : _clips[clip].Hash, toSurface, size, mask.Radius, mask.Softness);
            _clips.Add(new(clip, mask, toSurface, size, SKRectI.Intersect(area, visible), hash));
            clip = _clips.Count - 1;
        }

        foreach (var child in target.ChildList)
        {
            if (child.ActiveInTree)
                Add(child, toPixels, alpha, clip, isHitTestVisible);
        }
    }

    /// <summary>Returns the pixels that a rectangle touches, and one more on each side for soft edges.</summary>
    public static SKRectI PixelBounds(SKRect rect, Matrix3x2 transform)
    {
        var upperLeft = Vector2.Transform(new(rect.Left, rect.Top), transform);
        var lowerRight = Vector2.Transform(new(rect.Right, rect.Bottom), transform);
        var min = Vector2.Min(upperLeft, lowerRight);
        var max = Vector2.Max(upperLeft, lowerRight);
        // If the rectangle is turned, the other two corners can be the outermost ones.
        if (transform.M12 != 0 || transform.M21 != 0)
        {
            var lowerLeft = Vector2.Transform(new(rect.Left, rect.Bottom), transform);
            var upperRight = Vector2.Transform(new(rect.Right, rect.Top), transform);
            min = Vector2.Min(min, Vector2.Min(lowerLeft, upperRight));
            max = Vector2.Max(max, Vector2.Max(lowerLeft, upperRight));
        }

        // Objects can be far outside the surface, where their coordinates wouldn't fit into integers.
        const float limit = 1e6f;
        min = Vector2.Clamp(min, new(-limit), new(limit));
        max = Vector2.Clamp(max, new(-limit), new(limit));
        return new((int)MathF.Floor(min.X) - 1, (int)MathF.Floor(min.Y) - 1, (int)MathF.Ceiling(max.X) + 1,
            (int)MathF.Ceiling(max.Y) + 1);
    }
}
