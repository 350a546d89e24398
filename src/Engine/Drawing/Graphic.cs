using SkiaSharp;

namespace Engine;

/// <summary>A component that draws its object's rectangle, and by default takes the hits on it.</summary>
public abstract class Graphic : Component, IDrawn
{
    private DrawnState _drawn;
    private int _drawnVersion;

    public Colour Colour { get; set => SetAndInvalidate(ref field, value); } = Colour.White;

    /// <summary>Values that this kind of graphic draws by, for those that have some.</summary>
    public Material? Material { get; set => SetAndInvalidate(ref field, value); }

    public bool IsHitTestVisible { get; set; } = true;

    /// <summary>How far the picture goes beyond the rectangle: left, top, right, bottom.</summary>
    protected internal virtual Padding Overflow => default;

    /// <summary>The versions of everything shared that it shows, added up.</summary>
    protected internal virtual int StyleVersion => Material?.Version ?? 0;

    ref DrawnState IDrawn.Drawn => ref _drawn;

    /// <summary>The picture is another one than the one that was drawn last.</summary>
    internal bool IsDirty { get; set; } = true;

    /// <summary>To be called when the graphic would draw itself differently from now on.</summary>
    public void Invalidate()
    {
        IsDirty = true;
        Stage.Current?.Renderer.Mark();
    }

    /// <summary>To be called when it also reaches further than before.</summary>
    protected void InvalidateBounds()
    {
        ObjectOrNull?.InvalidatePictureBounds();
        Invalidate();
    }

    /// <summary>Sets a value that decides how the graphic looks.</summary>
    protected void SetAndInvalidate<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        Invalidate();
    }

    /// <summary>Sets one that also decides how far the graphic reaches beyond its rectangle.</summary>
    protected void SetAndInvalidateBounds<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        InvalidateBounds();
    }

    /// <summary>Whether a place inside the rectangle, in local coordinates, belongs to the graphic.</summary>
    protected internal virtual bool IsHit(Vector2 local) => true;

    /// <summary>Draws into the rectangle (0, 0, width, height), y growing downwards.</summary>
    protected internal abstract void Draw(in DrawArea area);

    void IDrawn.Draw(in DrawArea area) => Draw(area);

    bool IDrawn.AddDamage(Damage damage, in DrawItem item, SKRectI surface)
    {
        var version = StyleVersion;
        var unchanged = !IsDirty && version == _drawnVersion;
        IsDirty = false;
        _drawnVersion = version;
        return unchanged;
    }

    protected internal override void EnableStep() => InvalidateBounds();

    protected internal override void DisableStep() => InvalidateBounds();
}
