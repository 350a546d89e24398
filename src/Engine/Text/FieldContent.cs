namespace Engine;

/// <summary>The kind of text that a field accepts, and how it is shown.</summary>
public enum FieldContent
{
    Standard,
    Integer,
    Password,
}
