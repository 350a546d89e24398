/*
 * Lists the fields and properties of a type by reflection and wraps each in a record with
 * delegates to read and write it, so that callers need only the instance and no reflection of
 * their own.
 */
using System.Reflection;
using System.Runtime.CompilerServices;

namespace Orvo.Persistence;

/// <summary>A member of a model record, for code that doesn't know the record's type.</summary>
public sealed record SerializableMember(
    Func<object, object?> Getter, Action<object, object?> Setter, string Name, Type Type, Type ContainingType,
    IReadOnlyList<PersistAttribute> PersistenceAttributes)
{
    /// <summary>
    /// Private members are included, but reflection leaves out private members that a base type
    /// declares.
    /// </summary>
    private const BindingFlags SerializationFlags =
        BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic;

    /// <summary>Returns the fields, then the properties, without the compiler's backing fields.</summary>
    public static IEnumerable<SerializableMember> GetSerializableMembers(Type type) =>
        type.GetFields(SerializationFlags)
            .Where(f => !f.IsDefined(typeof(CompilerGeneratedAttribute)))
            .Select(f => new SerializableMember(f.GetValue, f.SetValue, f.Name, f.FieldType, type, Attributes(f)))
            .Concat(type.GetProperties(SerializationFlags)
                .Where(p => p is { CanRead: true, CanWrite: true } && p.GetIndexParameters().Length == 0)
                .Select(
                    p => new SerializableMember(p.GetValue, p.SetValue, p.Name, p.PropertyType, type, Attributes(p))));

    /// <summary>
    /// A member can carry several attributes. One without any gets an empty array, not null, and is
    /// still listed.
    /// </summary>
    private static PersistAttribute[] Attributes(MemberInfo member) =>
        [.. member.GetCustomAttributes<PersistAttribute>()];
}
