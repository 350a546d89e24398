using SkiaSharp;

namespace Engine;

/// <summary>Draws the scenes when something has changed, and only where it has.</summary>
public sealed class SceneRenderer(Stage stage)
{
    private readonly Picture _picture = new();
    private bool _isDirty = true;
    private bool _isAllDirty = true;

    /// <summary>Set by a host in frames that nobody will see; the next one that is seen shows what has changed in them
    /// too.</summary>
    internal bool IsSuspended { get; set; }

    /// <summary>What the last frame has drawn anew, for a host that shows only that. Empty after a frame that changed
    /// nothing.</summary>
    public IReadOnlyList<SKRectI> Changed => _picture.Damage.Parts;

    /// <summary>The topmost graphic that takes hits at this place in surface pixels, y growing upwards, as it was last
    /// drawn.</summary>
    public Graphic? Hit(Vector2 place) => _picture.List.Hit(ToPixel(place));

    /// <summary>All that take hits there, the topmost first.</summary>
    public List<Graphic> HitAll(Vector2 place)
    {
        List<Graphic> all = [];
        _picture.List.Hit(ToPixel(place), all);
        return all;
    }

    /// <summary>A tree by itself on clear ground, at its own size: so many pixels for each of its units.</summary>
    public Texture Render(SceneObject target, float scale = 1)
    {
        var (picture, all) = PictureOf(target, scale);
        using var surface = OffScreen.Create(all.Width, all.Height);
        picture.Draw(surface.Canvas, all, SKColors.Transparent);
        return new(surface.Snapshot()) { Name = target.Name };
    }

    /// <summary>The same as a document of one page, in which texts and shapes are sharp at any size: a PDF file, with
    /// so many points for each unit.</summary>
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

    /// <summary>Does a part of what another page would need before it can be drawn. False if nothing is left to
    /// do.</summary>
    public bool Prepare() => Stage.GetState<TilePool>().Prepare();

    /// <summary>Another one whenever something may lie above others than before.</summary>
    internal int OrderVersion { get; private set; }

    /// <summary>Something shows itself differently, stands elsewhere, or has come or gone.</summary>
    internal void Mark() => _isDirty = true;

    /// <summary>Everything has to be drawn anew.</summary>
    internal void InvalidateAll() => _isDirty = _isAllDirty = true;

    /// <summary>Objects came, went, or lie above others than before.</summary>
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

    /// <summary>What was switched on below an inactive object is seen only now.</summary>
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
