using SkiaSharp;

namespace Engine;

/// Draws the scenes when something has changed, and only where it has.
public sealed class Painter(Stage stage)
{
    private readonly Damage _damage = new();
    private readonly ClipStack _clipStack = new();
    private DisplayList _list = new();
    private DisplayList _before = new();
    private bool _marked = true;
    private bool _all = true;
    private int _pass;

    /// What the last frame has drawn anew, for a host that shows only that. Empty after a frame that changed nothing.
    public IReadOnlyList<SKRectI> Changed => _damage.Parts;

    /// The topmost graphic that takes hits there, as it was last drawn.
    public Graphic? Hit(Vector2 place) => _list.Hit(place);

    /// Components of a kind on the objects that show something, in the order of drawing.
    public IEnumerable<T> Shown<T>() where T : class =>
        _list.Items.Select(i => i.Graphic.Object).Distinct().SelectMany(o => o.GetAll<T>());

    internal void Mark() => _marked = true;

    /// Something stands elsewhere, or shows more or less of itself.
    internal void MarkPlaces() => _marked = true;

    /// Everything has to be drawn anew.
    internal void MarkAll() => _marked = _all = true;

    /// Objects came, went, or lie above others than before.
    internal void MarkOrder(SceneObject target)
    {
        _marked = true;
        target.ForgetPictureBounds();
        target.Parent?.ForgetPictureBounds();
        MarkBelow(target);
    }

    internal void Draw()
    {
        _damage.Clear();
        if (!_marked)
            return;
        _marked = false;
        (_list, _before) = (_before, _list);
        _list.Build(stage);
        FindDamage();
        _all = false;
        foreach (var part in _damage.Parts)
            Draw(part);
    }

    private static void MarkBelow(SceneObject target)
    {
        foreach (var component in target.ComponentList)
            if (component is Graphic graphic)
                graphic.IsMarked = true;
        foreach (var child in target.ChildList)
            MarkBelow(child);
    }

    private void FindDamage()
    {
        SKRectI surface = new(0, 0, stage.Surface.Width, stage.Surface.Height);
        _pass++;
        if (_all)
            _damage.Add(surface, surface);
        foreach (var item in _list.Items)
        {
            ref var drawn = ref item.Graphic.Drawn;
            var clipHash = item.Clip < 0 ? 0 : _list.Clips[item.Clip].Hash;
            if (item.Graphic.IsMarked || drawn.Pass != _pass - 1 || drawn.Alpha != item.Alpha ||
                drawn.ClipHash != clipHash || drawn.Place != item.Place || drawn.Size != item.Size)
            {
                if (drawn.Pass == _pass - 1)
                    _damage.Add(drawn.Bounds, surface);
                _damage.Add(item.Bounds, surface);
                item.Graphic.IsMarked = false;
                drawn.Place = item.Place;
                drawn.Size = item.Size;
                drawn.Alpha = item.Alpha;
                drawn.ClipHash = clipHash;
                drawn.Bounds = item.Bounds;
            }

            drawn.Pass = _pass;
        }

        // What was there and is no longer.
        foreach (var item in _before.Items)
            if (item.Graphic.Drawn.Pass != _pass)
                _damage.Add(item.Bounds, surface);
    }

    private void Draw(SKRectI part)
    {
        var canvas = stage.Surface.Picture.Canvas;
        canvas.Save();
        canvas.ResetMatrix();
        canvas.ClipRect(part);
        var ground = stage.Surface.Background;
        canvas.Clear(new SKColorF(ground.R, ground.G, ground.B, ground.A));
        _clipStack.Begin(canvas, _list);
        foreach (var item in _list.Items)
        {
            if (item.Alpha <= 0 || !item.Bounds.IntersectsWith(part))
                continue;
            _clipStack.Enter(item.Clip);
            canvas.SetMatrix(item.Place.ToSkia());
            Draw(item, canvas);
        }

        _clipStack.Enter(-1);
        canvas.Restore();
    }

    private static void Draw(in DrawItem item, SKCanvas canvas)
    {
        try
        {
            item.Graphic.Draw(new DrawArea(canvas, item.Size.X, item.Size.Y, item.Alpha));
        }
        catch (Exception error)
        {
            LogOutput.WriteException(error, item.Graphic.ToString());
        }
    }
}
