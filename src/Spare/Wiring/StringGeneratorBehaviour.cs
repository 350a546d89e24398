namespace Orvo.Core;

public interface IStringGenerator
{
    string Value { get; }
}

/// <summary>Puts texts of other objects together, with ";" between them.</summary>
public sealed class StringGeneratorBehaviour : Behaviour, IStringGenerator
{
    /// <summary>A named value of an object. The name helps whoever reads a scene; the value is read by a plain
    /// call.</summary>
    public sealed record Property(string PropertyName, Func<object?> Read);

    public IReadOnlyList<Property> PropertyList { get; set; } = [];

    public string Value => string.Join(';', PropertyList.Select(static p => p.Read()?.ToString()));
}
