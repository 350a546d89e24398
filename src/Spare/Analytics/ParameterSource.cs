namespace Orvo.UI.Visual;

/// <summary>Where a parameter of an event comes from.</summary>
public sealed class ParameterSource
{
    /// <summary>The parameter's name.</summary>
    public required string Id { get; init; }

    /// <summary>The object or component to read from; without one, or when it is gone, the event that has triggered all
    /// this.</summary>
    public object? Source { get; init; }

    /// <summary>A field, a property or a method without parameters, by its name.</summary>
    public required string FieldName { get; init; }
}
