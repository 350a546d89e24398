namespace Engine;

/// <summary>From where a partly filled image grows.</summary>
public enum ImageFill
{
    Left,
    Right,
    Top,
    Bottom,
    Clockwise,
    CounterClockwise,
}
