namespace Engine;

/// What a text field takes, and how it shows it.
public enum FieldContent
{
    Standard,
    Integer,
    Password,
}
