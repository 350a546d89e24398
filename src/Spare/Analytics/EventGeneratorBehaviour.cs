using System.Reflection;
using Orvo.Remoting.Analytics;

namespace Orvo.UI.Visual;

/// <summary>Reads the parameters of an event when it occurs.</summary>
public abstract class EventGeneratorBehaviour : Component
{
    private const BindingFlags DeclaredMemberFlags =
        BindingFlags.DeclaredOnly | BindingFlags.Instance | BindingFlags.Static | BindingFlags.Public |
        BindingFlags.NonPublic;

    public IReadOnlyList<ParameterSource> Parameters { get; init; } = [];

    public Dictionary<string, object?> Serialize(ITypedEvent? triggeredBy) => Parameters.ToDictionary(
        static parameter => parameter.Id,
        parameter => GetProperty(GetIfAlive(parameter.Source) ?? triggeredBy, parameter.FieldName));

    /// <summary>Returns the value of a member by its name. A type's own members have priority over inherited
    /// ones.</summary>
    public static object? GetProperty(object? target, string fieldName)
    {
        if (target is null)
            return null;
        for (var type = target.GetType(); type is not null; type = type.BaseType)
        {
            if (type.GetField(fieldName, DeclaredMemberFlags) is { } field)
                return field.GetValue(target);
            if (type.GetProperty(fieldName, DeclaredMemberFlags) is { } property)
                return property.GetValue(target);
            if (type.GetMethod(fieldName, DeclaredMemberFlags, []) is { } method)
                return method.Invoke(target, null);
        }

        throw new KeyNotFoundException(
            $"{target.GetType().FullName} has no field, property or parameterless method '{fieldName}'");
    }

    /// <summary>Returns the members that <see cref="GetProperty"/> can read: fields, properties and methods without
    /// parameters, then those of the base types.</summary>
    public static IEnumerable<(string Name, Type Type)> GetAccessibleFields(Type type)
    {
        for (var current = type; current is not null && current != typeof(object); current = current.BaseType)
        {
            foreach (var field in current.GetFields(DeclaredMemberFlags))
                yield return (field.Name, field.FieldType);
            foreach (var property in current.GetProperties(DeclaredMemberFlags))
                yield return (property.Name, property.PropertyType);
            foreach (var method in current.GetMethods(DeclaredMemberFlags))
            {
                if (method.GetParameters().Length == 0)
                    yield return (method.Name, method.ReturnType);
            }
        }
    }

    private static object? GetIfAlive(object? source) =>
        source is Component { Exists: false } or SceneObject { Exists: false } ? null : source;
}

/// <summary>Sends events whose names the callers give.</summary>
public sealed class AdhocEventGenerator : EventGeneratorBehaviour
{
    public void TrackEventOfType(string eventType) => Analytics.Track(eventType, Serialize(null));
}
