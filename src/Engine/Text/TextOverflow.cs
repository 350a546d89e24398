namespace Engine;

/// <summary>What happens to a text that doesn't fit its rectangle.</summary>
public enum TextOverflow
{
    Visible,

    /// <summary>The text is cut off where it doesn't fit, and ends with an ellipsis.</summary>
    Ellipsis,
}
