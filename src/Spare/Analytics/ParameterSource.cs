namespace Orvo.UI.Visual;

/// <summary>The source of an event's parameter.</summary>
public sealed class ParameterSource
{
    public required string Id { get; init; }

    /// <summary>The object or component to read from. If it is null or destroyed, the triggering event is
    /// used.</summary>
    public object? Source { get; init; }

    /// <summary>The name of a field, a property or a method without parameters.</summary>
    public required string FieldName { get; init; }
}
