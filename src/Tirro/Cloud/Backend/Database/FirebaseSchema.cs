using System.Collections;
using System.Reflection;

namespace Tamsil.Firebase;

using Orvo.Core;
using Orvo.Core.Extensions;

/// <summary>The property is left out of what the cloud keeps.</summary>
[AttributeUsage(AttributeTargets.Property)]
public sealed class DoNotSerializeAttribute : Attribute;

/// <summary>Typed values as the cloud keeps them, and back: scalars, lists and maps from names, here called variants. A
/// record is a map from its properties, and is read through the constructor whose parameters are called like
/// them.</summary>
public static partial class FirebaseSchema
{
    public static object? ToVariant(object? value) => value switch
    {
        null or int or long or float or double or string or bool => value,
        DateTime date => date.ToRoundTripString(),
        TimeSpan span => span.TotalSeconds,
        IContentIdentifier identifier => identifier.IdentifierString,
        IEnumerable sequence => FromSequence(sequence),
        Enum member => member.ToString(),
        _ => value.GetType().GetProperties(BindingFlags.Public | BindingFlags.Instance)
            .Where(static p => p.CanRead && p.GetIndexParameters().Length == 0 &&
                !p.IsDefined(typeof(DoNotSerializeAttribute)))
            .ToTrie(static p => p.Name, p => ToVariant(p.GetValue(value))),
    };

    public static IAssocable<string, object?> ToVariant<T>(T value) =>
        (IAssocable<string, object?>?)ToVariant((object?)value)
            ?? throw new InvalidCastException($"Nothing can't be stored as a {typeof(T).Name}.");

    private static object FromSequence(IEnumerable sequence)
    {
        if (ArgumentsOf(sequence.GetType(), typeof(IReadOnlyDictionary<,>)) is not { } map)
            return sequence.Cast<object?>().Select(ToVariant).ToList();
        if (map[0] != typeof(string))
            throw new InvalidDataException("Cannot serialize assocables with key types other than `string`.");
        return Generic(nameof(FromDictionary), map[1]).Invoke(null, [sequence])!;
    }

    private static IAssocable<string, object?> FromDictionary<V>(IReadOnlyDictionary<string, V> map) =>
        map.ToTrie(static m => m.Key, static m => ToVariant((object?)m.Value));

    /// <summary>What a type, or an interface of it, fills the generic one with; none if it is no such type.</summary>
    private static Type[]? ArgumentsOf(Type type, Type generic) => type.GetInterfaces().Prepend(type)
        .FirstOrDefault(i => i.IsGenericType && i.GetGenericTypeDefinition() == generic)?.GetGenericArguments();

    private static MethodInfo Generic(string name, Type argument) => typeof(FirebaseSchema)
        .GetMethod(name, BindingFlags.NonPublic | BindingFlags.Static)!.MakeGenericMethod(argument);
}
