namespace Engine;

/// <summary>An invisible rectangle that a pointer can hit.</summary>
public sealed class Touchable : Graphic
{
    protected internal override void Draw(in DrawArea area) { }
}
