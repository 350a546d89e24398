using SkiaSharp;

namespace Engine;

/// <summary>Draws the parts of the scenes that have changed.</summary>
public sealed class SceneRenderer(Stage stage)
{
    private readonly IncrementalRenderer _renderer = new();
    private bool _isDirty = true;
    private bool _isAllDirty = true;

    /// <summary>Whether frames run without being drawn. The next frame that is drawn includes their changes.</summary>
    internal bool IsSuspended { get; set; }

    /// <summary>The parts that the last frame has redrawn, for hosts that only copy those. Empty if nothing has
    /// changed.</summary>
    public IReadOnlyList<SKRectI> ChangedAreas => _renderer.Damage.Parts;

    /// <summary>Returns the topmost graphic that can be hit at this point of the last picture, in surface pixels with y
    /// up.</summary>
    public Graphic? HitTest(Vector2 point) => _renderer.List.HitTest(ToPixel(point));

    /// <summary>Returns all graphics that can be hit at this point, the topmost first.</summary>
    public List<Graphic> HitTestAll(Vector2 point)
    {
        List<Graphic> graphics = [];
        _renderer.List.HitTest(ToPixel(point), graphics);
        return graphics;
    }

    /// <summary>Draws a tree alone on a transparent background, with this many pixels per unit.</summary>
    public Texture Render(SceneObject target, float scale = 1)
    {
        var (picture, bounds) = CreatePicture(target, scale);
        using var surface = OffScreenSurface.Create(bounds.Width, bounds.Height);
        picture.Draw(surface.Canvas, bounds, SKColors.Transparent);
        return new(surface.Snapshot()) { Name = target.Name };
    }

    /// <summary>Draws a tree alone into a PDF file of one page, with this many points per unit. Texts and shapes stay
    /// vectors.</summary>
    public byte[] RenderPdf(SceneObject target, float scale = 1)
    {
        var (picture, page) = CreatePicture(target, scale);
        using MemoryStream file = new();
        using (var document = SKDocument.CreatePdf(file))
        {
            picture.Draw(document.BeginPage(page.Width, page.Height), page, SKColors.White);
            document.EndPage();
            document.Close();
        }

        return file.ToArray();
    }

    /// <summary>Prepares memory for the next page, a part at each call. Returns false if nothing is left to
    /// do.</summary>
    public bool PrepareMemory() => Stage.GetState<TilePool>().AllocateSpare();

    /// <summary>Incremented when the drawing order may have changed.</summary>
    internal int OrderVersion { get; private set; }

    /// <summary>Lets the next frame look for changes, and redraw them. Called when something was changed, moved, added
    /// or removed.</summary>
    internal void RequestRedraw() => _isDirty = true;

    /// <summary>Redraws everything in the next frame.</summary>
    internal void InvalidateAll() => _isDirty = _isAllDirty = true;

    /// <summary>Called when objects were added, removed or sorted.</summary>
    internal void InvalidateOrder(SceneObject target)
    {
        _isDirty = true;
        OrderVersion++;
        target.Parent?.InvalidatePictureBounds();
        InvalidateDescendants(target);
    }

    internal void Draw()
    {
        _renderer.Damage.Clear();
        if (!_isDirty || IsSuspended)
            return;
        _isDirty = false;
        _renderer.Begin().Build(stage);
        SKRectI surface = new(0, 0, stage.Surface.Width, stage.Surface.Height);
        if (_isAllDirty)
            _renderer.Damage.Add(surface, surface);
        _isAllDirty = false;
        _renderer.FindDamage(surface);
        foreach (var part in _renderer.Damage.Parts)
            _renderer.Draw(stage.Surface.SkiaSurface.Canvas, part, stage.Surface.Background.ToSkia());
    }

    private (IncrementalRenderer Picture, SKRectI All) CreatePicture(SceneObject target, float scale)
    {
        stage.Layout.ForceUpdate(target);
        var rect = target.Rect;
        var size = Vector2.Max(Vector2.One, rect.Size * scale);
        SKRectI bounds = new(0, 0, (int)MathF.Ceiling(size.X), (int)MathF.Ceiling(size.Y));
        Matrix3x2 toPixels = new(scale, 0, 0, -scale, -rect.Min.X * scale, rect.Max.Y * scale);
        IncrementalRenderer picture = new();
        picture.Begin().BuildTree(target, toPixels, bounds, isSnapshot: true);
        return (picture, bounds);
    }

    private Vector2 ToPixel(Vector2 point) => new(point.X, stage.Surface.Height - point.Y);

    /// <summary>Redraws all graphics of a tree. Those that were enabled while it was inactive become visible only
    /// now.</summary>
    private static void InvalidateDescendants(SceneObject target)
    {
        target.InvalidatePictureBounds();
        foreach (var component in target.ComponentList)
        {
            if (component is Graphic graphic)
                graphic.IsDirty = true;
        }

        foreach (var child in target.ChildList)
            InvalidateDescendants(child);
    }
}
