namespace Engine;

/// <summary>An edge of a rectangle or of the surface.</summary>
public enum Edge
{
    Left,
    Right,
    Top,
    Bottom,
}
