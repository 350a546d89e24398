namespace Engine;

/// <summary>Takes hits on its rectangle, and shows nothing.</summary>
public sealed class Touchable : Graphic
{
    protected internal override void Draw(in DrawArea area) { }
}
