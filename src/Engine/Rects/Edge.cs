namespace Engine;

public enum Edge
{
    Left,
    Right,
    Top,
    Bottom,
}
