namespace Orvo.UI.Visual;

/// A place that can be touched and is not seen.
public sealed class Touchable : Graphic
{
    protected override void Draw(in DrawArea area) { }
}
