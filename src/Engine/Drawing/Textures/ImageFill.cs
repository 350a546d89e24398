namespace Engine;

/// <summary>The direction in which a partly filled image grows.</summary>
public enum ImageFill
{
    Left,
    Right,
    Top,
    Bottom,
    Clockwise,
    CounterClockwise,
}
