namespace Engine;

public enum TextOverflow
{
    Visible,

    /// <summary>What does not fit is cut off, and dots stand for it.</summary>
    Ellipsis,
}
