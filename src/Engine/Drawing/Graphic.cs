using SkiaSharp;

namespace Engine;

/// A component that draws its object's rectangle, and by default takes the hits on it.
public abstract class Graphic : Component, IDrawn
{
    private DrawnState _drawn;
    private Colour _colour = Colour.White;
    private Material? _material;
    private int _drawnVersion;

    public Colour Colour
    {
        get => _colour;
        set
        {
            if (_colour == value)
                return;
            _colour = value;
            MarkPicture();
        }
    }

    /// Values that this kind of graphic draws by, for those that have some.
    public Material? Material
    {
        get => _material;
        set
        {
            if (_material == value)
                return;
            _material = value;
            MarkPicture();
        }
    }

    public bool TakesHits { get; set; } = true;

    /// How far the picture goes beyond the rectangle: left, top, right, bottom.
    protected internal virtual Padding Overflow => default;

    /// The versions of everything shared that it shows, added up.
    protected internal virtual int LookVersion => _material?.Version ?? 0;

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
