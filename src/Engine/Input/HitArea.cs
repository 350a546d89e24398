namespace Engine;

/// Takes hits on its rectangle, and shows nothing.
public sealed class HitArea : Graphic
{
    protected internal override void Draw(in DrawArea area) { }
}
