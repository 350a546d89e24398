namespace Orvo.Core;

/// <summary>Has a text for other components, such as the id of a popup.</summary>
public interface IStringGenerator
{
    string Value { get; }
}

/// <summary>Joins texts of other objects with ";".</summary>
public sealed class StringGeneratorBehaviour : Behaviour, IStringGenerator
{
    /// <summary>A named value of an object. The name is only informative; the value is read by the function.</summary>
    public sealed record Property(string PropertyName, Func<object?> Read);

    public IReadOnlyList<Property> PropertyList { get; set; } = [];

    public string Value => string.Join(';', PropertyList.Select(static p => p.Read()?.ToString()));
}
