namespace Engine;

/// From where a partly filled image grows.
public enum ImageFill
{
    Left,
    Right,
    Top,
    Bottom,
    Clockwise,
    CounterClockwise,
}
