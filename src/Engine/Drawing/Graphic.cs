using SkiaSharp;

namespace Engine;

/// <summary>A component that draws its object's rectangle, which by default can be hit by the pointer.</summary>
public abstract class Graphic : Component, IDrawable
{
    private DrawnState _drawn;
    private int _drawnVersion;

    public Colour Colour { get; set => SetAndInvalidate(ref field, value); } = Colour.White;

    /// <summary>The shared values with which some kinds of graphics are drawn.</summary>
    public Material? Material { get; set => SetAndInvalidate(ref field, value); }

    public bool IsHitTestVisible { get; set; } = true;

    /// <summary>How far the graphic extends beyond the rectangle: left, top, right, bottom.</summary>
    protected internal virtual Padding Overflow => default;

    /// <summary>The sum of the versions of all shared styles that the graphic uses.</summary>
    protected internal virtual int StyleVersion => Material?.Version ?? 0;

    ref DrawnState IDrawable.Drawn => ref _drawn;

    /// <summary>Whether the graphic has changed since it was last drawn.</summary>
    internal bool IsDirty { get; set; } = true;

    /// <summary>Has the graphic redrawn in the next frame.</summary>
    public void Invalidate()
    {
        IsDirty = true;
        Stage.Current?.Renderer.RequestRedraw();
    }

    /// <summary>Has the graphic redrawn after a change of <see cref="Overflow"/>.</summary>
    protected void InvalidateBounds()
    {
        ObjectOrNull?.InvalidatePictureBounds();
        Invalidate();
    }

    /// <summary>Sets a field, and redraws the graphic if the value is new.</summary>
    protected void SetAndInvalidate<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        Invalidate();
    }

    /// <summary>Sets a field that also changes how far the graphic extends beyond its rectangle.</summary>
    protected void SetAndInvalidateBounds<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        InvalidateBounds();
    }

    /// <summary>Whether a point of the rectangle, in local coordinates, belongs to the graphic.</summary>
    protected internal virtual bool IsHit(Vector2 local) => true;

    /// <summary>Draws into the rectangle (0, 0, width, height), where y points down.</summary>
    protected internal abstract void Draw(in DrawArea area);

    void IDrawable.Draw(in DrawArea area) => Draw(area);

    bool IDrawable.AddDamage(Damage damage, in DrawItem item, SKRectI surface)
    {
        var version = StyleVersion;
        var isUnchanged = !IsDirty && version == _drawnVersion;
        IsDirty = false;
        _drawnVersion = version;
        return isUnchanged;
    }

    protected internal override void EnableStep() => InvalidateBounds();

    protected internal override void DisableStep() => InvalidateBounds();
}
