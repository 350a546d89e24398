using SkiaSharp;

namespace Engine;

/// A component that draws its object's rectangle, and by default takes the hits on it.
public abstract class Graphic : Component, IDrawn
{
    private DrawnState _drawn;
    private int _drawnVersion;

    public Colour Colour { get; set => SetLook(ref field, value); } = Colour.White;

    /// Values that this kind of graphic draws by, for those that have some.
    public Material? Material { get; set => SetLook(ref field, value); }

    public bool TakesHits { get; set; } = true;

    /// How far the picture goes beyond the rectangle: left, top, right, bottom.
    protected internal virtual Padding Overflow => default;

    /// The versions of everything shared that it shows, added up.
    protected internal virtual int LookVersion => Material?.Version ?? 0;

    ref DrawnState IDrawn.Drawn => ref _drawn;

    /// The picture is another one than the one that was drawn last.
    internal bool IsMarked { get; set; } = true;

    /// To be called when the graphic would draw itself differently from now on.
    public void MarkPicture()
    {
        IsMarked = true;
        Stage.Current?.Painter.Mark();
    }

    /// To be called when it also reaches further than before.
    protected void MarkOverflow()
    {
        ObjectOrNone?.ForgetPictureBounds();
        MarkPicture();
    }

    /// Sets a value that decides how the graphic looks.
    protected void SetLook<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        MarkPicture();
    }

    /// Sets one that also decides how far the graphic reaches beyond its rectangle.
    protected void SetReach<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        MarkOverflow();
    }

    /// Whether a place inside the rectangle, in local coordinates, belongs to the graphic.
    protected internal virtual bool IsHit(Vector2 local) => true;

    /// Draws into the rectangle (0, 0, width, height), y growing downwards.
    protected internal abstract void Draw(in DrawArea area);

    void IDrawn.Draw(in DrawArea area) => Draw(area);

    bool IDrawn.AddDamage(Damage damage, in DrawItem item, SKRectI surface)
    {
        var version = LookVersion;
        var unchanged = !IsMarked && version == _drawnVersion;
        (IsMarked, _drawnVersion) = (false, version);
        return unchanged;
    }

    protected internal override void EnableStep() => MarkOverflow();

    protected internal override void DisableStep() => MarkOverflow();
}
