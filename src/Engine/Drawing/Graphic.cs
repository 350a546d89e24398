namespace Engine;

/// A component that draws its object's rectangle, and by default takes the hits on it.
public abstract class Graphic : Component
{
    private Colour _colour = Colour.White;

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

    public bool TakesHits { get; set; } = true;

    /// To be called when the graphic would draw itself differently from now on.
    public void MarkPicture() => Stage.Current?.Painter.Mark(this);

    /// Draws into the rectangle (0, 0, width, height), y growing downwards.
    protected internal abstract void Draw(in DrawArea area);
}
