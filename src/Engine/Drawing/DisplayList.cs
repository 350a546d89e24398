/*
 * Flattens the scene trees into two lists: graphics in drawing order, and the masks that clip
 * them, to which the graphics refer by index. Build sorts the active roots by canvas order, then
 * Add descends through each tree, handing down matrix, opacity, clip index and hit permission, and
 * leaving out what falls outside the visible area. Hit walks the same graphics backwards with the
 * matrices of that build, so places and clips are as old as the last Build.
 */
using SkiaSharp;

namespace Engine;

/// Everything visible, in the order of drawing: for the painter, and from its end for hits.
internal sealed class DisplayList
{
    private readonly List<DrawItem> _items = new(256);
    private readonly List<ClipItem> _clips = [];
    private readonly List<(int Order, SceneObject Root)> _roots = [];
    private Matrix3x2 _toSurface;
    private SKRectI _surface;

    public IReadOnlyList<DrawItem> Items => _items;

    public IReadOnlyList<ClipItem> Clips => _clips;

    public void Build(Stage stage)
    {
        _items.Clear();
        _clips.Clear();
        _roots.Clear();
        _surface = new(0, 0, stage.Surface.Width, stage.Surface.Height);
        // The scenes' y grows upwards, the surface's downwards.
        _toSurface = new(1, 0, 0, -1, 0, stage.Surface.Height);
        // A root without a canvas counts as order 0, so one with a negative order is drawn beneath
        // it.
        foreach (var scene in stage.Scenes.Loaded)
            foreach (var root in scene.RootList)
                if (root.ActiveInTree)
                    _roots.Add((root.Get<Canvas>()?.Order ?? 0, root));
        // Sorting must keep the order of equals, so the insertion is by hand; there are few canvases.
        for (var i = 1; i < _roots.Count; i++)
            for (var j = i; j > 0 && _roots[j - 1].Order > _roots[j].Order; j--)
                (_roots[j - 1], _roots[j]) = (_roots[j], _roots[j - 1]);
        foreach (var (_, root) in _roots)
            Add(root, Matrix3x2.Identity, 1, -1, hits: true);
    }

    /// The topmost graphic that takes hits at this place in surface pixels, y growing upwards.
    public Graphic? Hit(Vector2 place)
    {
        var below = Vector2.Transform(place, _toSurface);
        for (var i = _items.Count - 1; i >= 0; i--)
        {
            var item = _items[i];
            // The item's flag holds what the groups allowed during Build, while the graphic's own
            // state is read now, so disabling it takes effect before the next Build. A place
            // without an inverse, such as a scale of zero, covers no area to hit.
            if (!item.TakesHits || !item.Graphic.TakesHits || !item.Graphic.ActiveAndEnabled ||
                !Matrix3x2.Invert(item.Place, out var inverse))
                continue;
            var local = Vector2.Transform(below, inverse);
            if (local.X < 0 || local.Y < 0 || local.X >= item.Size.X || local.Y >= item.Size.Y)
                continue;
            // Turns y upwards again and starts from the rectangle's minimum: with a height of 40,
            // a local y of 5 becomes 35 above the lower edge.
            if (IsInside(item.Clip, below) &&
                item.Graphic.IsHit(new Vector2(local.X, item.Size.Y - local.Y) + item.Graphic.Rect.Min))
                return item.Graphic;
        }

        return null;
    }

    private bool IsInside(int clip, Vector2 below)
    {
        // A point must lie in the whole chain of masks. They are tested by their own matrices,
        // since the bounds of a rotated mask are larger than the mask.
        for (; clip >= 0; clip = _clips[clip].Parent)
        {
            if (!Matrix3x2.Invert(_clips[clip].Place, out var inverse))
                return false;
            var local = Vector2.Transform(below, inverse);
            if (local.X < 0 || local.Y < 0 || local.X >= _clips[clip].Size.X || local.Y >= _clips[clip].Size.Y)
                return false;
        }

        return true;
    }

    private void Add(SceneObject target, Matrix3x2 parentWorld, float alpha, int clip, bool hits)
    {
        var visible = clip < 0 ? _surface : _clips[clip].Bounds;
        var bounds = target.PictureBounds;
        // Returning here drops the children too, so PictureBounds has to cover whatever they draw.
        if (bounds.IsEmpty || !Outline(bounds, target.Rect.ToParent * parentWorld * _toSurface).IntersectsWith(visible))
            return;

        var rect = target.Rect;
        var world = rect.ToWorld;
        Mask? mask = null;
        // Groups are gathered before any graphic is added, so their position among the components
        // doesn't matter. With several enabled masks, the last one counts.
        foreach (var component in target.ComponentList)
            if (component is Group { Enabled: true } group)
            {
                alpha *= group.Alpha;
                hits &= group.TakesHits;
            }
            else if (component is Mask { Enabled: true } found)
            {
                mask = found;
            }

        var size = rect.Size;
        var place = PlaceOf(rect, size, world);
        foreach (var component in target.ComponentList)
            if (component is Graphic { ActiveAndEnabled: true } graphic)
            {
                var reach = graphic.Overflow;
                // Overflow enlarges only the drawn area; the item keeps the plain size, which Hit
                // tests.
                var area = Outline(new SKRect(-reach.Left, -reach.Top, size.X + reach.Right, size.Y + reach.Bottom), place);
                if (area.IntersectsWith(visible))
                    _items.Add(new(graphic, place, size, alpha, clip, SKRectI.Intersect(area, visible), hits));
            }

        if (target.ChildList.Count == 0)
            return;
        if (mask is not null)
        {
            var area = SKRectI.Intersect(Outline(new SKRect(0, 0, size.X, size.Y), place), visible);
            if (area.IsEmpty)
                return;
            // The parent's hash goes into this one, so moving an outer mask also changes the hash
            // of the masks inside it. The object's own graphics were added above with the outer
            // clip, so the mask cuts only its children.
            _clips.Add(new(clip, mask, place, size, area, HashCode.Combine(clip < 0 ? 0 : _clips[clip].Hash, place, size)));
            clip = _clips.Count - 1;
        }

        foreach (var child in target.ChildList)
            if (child.ActiveInTree)
                Add(child, world, alpha, clip, hits);
    }

    /// From the drawing coordinates of a rectangle (upper left origin, y down) to the surface.
    private Matrix3x2 PlaceOf(RectNode rect, Vector2 size, Matrix3x2 world)
    {
        // The upper left corner as seen from the pivot, y up: a centred pivot and a size of 100 by
        // 40 give (-50, 20).
        var corner = new Vector2(-rect.Pivot.X, 1 - rect.Pivot.Y) * size;
        return new Matrix3x2(1, 0, 0, -1, corner.X, corner.Y) * world * _toSurface;
    }

    /// The pixels that a rectangle touches, one more all around for soft edges.
    private static SKRectI Outline(SKRect rect, Matrix3x2 place)
    {
        var a = Vector2.Transform(new(rect.Left, rect.Top), place);
        var b = Vector2.Transform(new(rect.Right, rect.Bottom), place);
        var (min, max) = (Vector2.Min(a, b), Vector2.Max(a, b));
        // Without rotation or skew, two opposite corners are enough to find the extent.
        if (place.M12 != 0 || place.M21 != 0)
        {
            var c = Vector2.Transform(new(rect.Left, rect.Bottom), place);
            var d = Vector2.Transform(new(rect.Right, rect.Top), place);
            (min, max) = (Vector2.Min(min, Vector2.Min(c, d)), Vector2.Max(max, Vector2.Max(c, d)));
        }

        // Keeps huge coordinates within the range of int for the casts below.
        const float far = 1e6f;
        min = Vector2.Clamp(min, new(-far), new(far));
        max = Vector2.Clamp(max, new(-far), new(far));
        // An extent from 10.2 to 20.5 becomes 9 to 22.
        return new((int)MathF.Floor(min.X) - 1, (int)MathF.Floor(min.Y) - 1, (int)MathF.Ceiling(max.X) + 1,
            (int)MathF.Ceiling(max.Y) + 1);
    }
}
