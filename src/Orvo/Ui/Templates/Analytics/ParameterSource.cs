namespace Orvo.UI.Visual;

/// Where a parameter of an event comes from.
public sealed class ParameterSource
{
    /// The parameter's name.
    public required string Id { get; init; }

    /// The object or component to read from; without one, or when it is gone, the event that has triggered all this.
    public object? Source { get; init; }

    /// A field, a property or a method without parameters, by its name.
    public required string FieldName { get; init; }
}
