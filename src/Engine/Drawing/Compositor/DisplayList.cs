using System.Runtime.InteropServices;
using SkiaSharp;

namespace Engine;

/// <summary>The visible items in drawing order. Hit tests search it from the end.</summary>
internal sealed class DisplayList
{
    private readonly List<DrawItem> _items = new(256);
    private readonly List<ClipItem> _clips = [];
    private readonly List<(int Order, SceneObject Root)> _roots = [];
    private SKRectI _visible;
    private bool _isAlone;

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
            Add(root, new(1, 0, 0, -1, 0, stage.Surface.Height), 1, -1, hits: true);
    }

    /// <summary>Fills the list with the graphics of this tree, in the pixels to which the matrix transforms. With
    /// <paramref name="isAlone"/>, for a picture that is drawn once, cached layers aren't used.</summary>
    public void BuildBelow(SceneObject target, Matrix3x2 toPixels, SKRectI visible, bool isAlone = false)
    {
        Clear(visible);
        _isAlone = isAlone;
        AddContent(target, toPixels, 1, -1, hits: true);
    }

    /// <summary>Returns the topmost graphic that can be hit at this pixel. If there is a list, all of them are added to
    /// it, the topmost first.</summary>
    public Graphic? Hit(Vector2 pixel, List<Graphic>? all = null)
    {
        for (var i = _items.Count - 1; i >= 0; i--)
        {
            var item = _items[i];
            if (!item.IsHitTestVisible || !Matrix3x2.Invert(item.Transform, out var inverse))
                continue;
            var local = Vector2.Transform(pixel, inverse);
            if (item.Drawable is CachedLayer kept)
            {
                if (IsInside(item.Clip, pixel) && kept.Hit(local, all) is { } inner)
                    return inner;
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

    private void Add(SceneObject target, Matrix3x2 parentToPixels, float alpha, int clip, bool hits)
    {
        var visible = clip < 0 ? _visible : _clips[clip].Bounds;
        var bounds = target.PictureBounds;
        if (bounds.IsEmpty)
            return;
        var toPixels = target.Rect.ToParent * parentToPixels;
        var area = Outline(bounds, toPixels);
        if (!area.IntersectsWith(visible))
            return;
        if (target.CachedLayer is null || _isAlone)
        {
            AddContent(target, toPixels, alpha, clip, hits);
            return;
        }

        area = SKRectI.Intersect(area, visible);
        var place = target.CachedLayer.UpdateTransform(toPixels);
        if (!Matrix3x2.Invert(place, out var toKept))
            return;
        target.CachedLayer.Update(Outline(area, toKept));
        _items.Add(new(target.CachedLayer, place, default, alpha, clip, area, hits));
    }

    private void AddContent(SceneObject target, Matrix3x2 toPixels, float alpha, int clip, bool hits)
    {
        var visible = clip < 0 ? _visible : _clips[clip].Bounds;
        Mask? mask = null;
        foreach (var component in target.ComponentList)
        {
            if (component is Group { Enabled: true } group)
            {
                alpha *= group.Alpha;
                hits &= group.IsHitTestVisible;
            }
            else if (component is Mask { Enabled: true } found)
            {
                mask = found;
            }
        }

        var rect = target.Rect;
        var size = rect.Size;
        var place = new Matrix3x2(1, 0, 0, -1, -rect.Pivot.X * size.X, (1 - rect.Pivot.Y) * size.Y) * toPixels;
        foreach (var component in target.ComponentList)
        {
            if (component is Graphic { ActiveAndEnabled: true } graphic)
            {
                var reach = graphic.Overflow;
                SKRect covered = new(-reach.Left, -reach.Top, size.X + reach.Right, size.Y + reach.Bottom);
                var area = Outline(covered, place);
                if (area.IntersectsWith(visible))
                    _items.Add(new(graphic, place, size, alpha, clip, SKRectI.Intersect(area, visible), hits));
            }
        }

        if (target.ChildList.Count == 0)
            return;
        if (mask is not null)
        {
            place = Matrix3x2.CreateTranslation(-mask.Outset, -mask.Outset) * place;
            size += new Vector2(2 * mask.Outset);
            var area = Outline(new SKRect(0, 0, size.X, size.Y), place);
            if (!area.IntersectsWith(visible))
                return;
            var hash = HashCode.Combine(clip < 0 ? 0 : _clips[clip].Hash, place, size, mask.Radius, mask.Softness);
            _clips.Add(new(clip, mask, place, size, SKRectI.Intersect(area, visible), hash));
            clip = _clips.Count - 1;
        }

        foreach (var child in target.ChildList)
        {
            if (child.ActiveInTree)
                Add(child, toPixels, alpha, clip, hits);
        }
    }

    /// <summary>Returns the pixels that a rectangle touches, and one more on each side for soft edges.</summary>
    public static SKRectI Outline(SKRect rect, Matrix3x2 place)
    {
        var a = Vector2.Transform(new(rect.Left, rect.Top), place);
        var b = Vector2.Transform(new(rect.Right, rect.Bottom), place);
        var min = Vector2.Min(a, b);
        var max = Vector2.Max(a, b);
        if (place.M12 != 0 || place.M21 != 0)
        {
            var c = Vector2.Transform(new(rect.Left, rect.Bottom), place);
            var d = Vector2.Transform(new(rect.Right, rect.Top), place);
            min = Vector2.Min(min, Vector2.Min(c, d));
            max = Vector2.Max(max, Vector2.Max(c, d));
        }

        const float far = 1e6f;
        min = Vector2.Clamp(min, new(-far), new(far));
        max = Vector2.Clamp(max, new(-far), new(far));
        return new((int)MathF.Floor(min.X) - 1, (int)MathF.Floor(min.Y) - 1, (int)MathF.Ceiling(max.X) + 1,
            (int)MathF.Ceiling(max.Y) + 1);
    }
}
