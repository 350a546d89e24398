using SkiaSharp;

namespace Engine;

/// <summary>Draws the parts of the scenes that have changed.</summary>
public sealed class SceneRenderer(Stage stage)
{
    private readonly Picture _picture = new();
    private bool _isDirty = true;
    private bool _isAllDirty = true;

    /// <summary>Set by the host for frames that aren't shown. The next visible frame includes their changes.</summary>
    internal bool IsSuspended { get; set; }

    /// <summary>The parts that the last frame has redrawn, for hosts that only copy those. Empty if nothing has
    /// changed.</summary>
    public IReadOnlyList<SKRectI> Changed => _picture.Damage.Parts;

    /// <summary>Returns the topmost graphic that can be hit at this point of the last picture, in surface pixels with y
    /// up.</summary>
    public Graphic? Hit(Vector2 place) => _picture.List.Hit(ToPixel(place));

    /// <summary>Returns all graphics that can be hit at this point, the topmost first.</summary>
    public List<Graphic> HitAll(Vector2 place)
    {
        List<Graphic> all = [];
        _picture.List.Hit(ToPixel(place), all);
        return all;
    }

    /// <summary>Draws a tree alone on a transparent background, with this many pixels per unit.</summary>
    public Texture Render(SceneObject target, float scale = 1)
    {
        var (picture, all) = PictureOf(target, scale);
        using var surface = OffScreen.Create(all.Width, all.Height);
        picture.Draw(surface.Canvas, all, SKColors.Transparent);
        return new(surface.Snapshot()) { Name = target.Name };
    }

    /// <summary>Draws a tree alone into a PDF file of one page, with this many points per unit. Texts and shapes stay
    /// vectors.</summary>
    public byte[] RenderPdf(SceneObject target, float scale = 1)
    {
        var (picture, page) = PictureOf(target, scale);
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
    public bool Prepare() => Stage.GetState<TilePool>().Prepare();

    /// <summary>Incremented when the drawing order may have changed.</summary>
    internal int OrderVersion { get; private set; }

    /// <summary>Lets the next frame find out what has changed. Called when something was changed, moved, added or
    /// removed.</summary>
    internal void Mark() => _isDirty = true;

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
        _picture.Damage.Clear();
        if (!_isDirty || IsSuspended)
            return;
        _isDirty = false;
        _picture.Begin().Build(stage);
        SKRectI surface = new(0, 0, stage.Surface.Width, stage.Surface.Height);
        if (_isAllDirty)
            _picture.Damage.Add(surface, surface);
        _isAllDirty = false;
        _picture.FindDamage(surface);
        foreach (var part in _picture.Damage.Parts)
            _picture.Draw(stage.Surface.Picture.Canvas, part, stage.Surface.Background.ToSkia());
    }

    private (Picture Picture, SKRectI All) PictureOf(SceneObject target, float scale)
    {
        stage.Layout.ForceUpdate(target);
        var rect = target.Rect;
        var size = Vector2.Max(Vector2.One, rect.Size * scale);
        SKRectI all = new(0, 0, (int)MathF.Ceiling(size.X), (int)MathF.Ceiling(size.Y));
        Matrix3x2 toPixels = new(scale, 0, 0, -scale, -rect.Min.X * scale, rect.Max.Y * scale);
        Picture picture = new();
        picture.Begin().BuildBelow(target, toPixels, all, isAlone: true);
        return (picture, all);
    }

    private Vector2 ToPixel(Vector2 place) => new(place.X, stage.Surface.Height - place.Y);

    /// <summary>Graphics that were enabled below an inactive object become visible only now.</summary>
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
