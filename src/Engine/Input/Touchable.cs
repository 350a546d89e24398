namespace Engine;

/// Takes hits on its rectangle, and shows nothing.
public sealed class Touchable : Graphic
{
    protected internal override void Draw(in DrawArea area) { }
}
