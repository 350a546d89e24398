namespace Engine;

/// <summary>What a text field takes, and how it shows it.</summary>
public enum FieldContent
{
    Standard,
    Integer,
    Password,
}
