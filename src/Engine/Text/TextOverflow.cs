namespace Engine;

public enum TextOverflow
{
    Visible,

    /// What does not fit is cut off, and dots stand for it.
    Ellipsis,
}
