using System.Collections;
using System.Reflection;

namespace Tamsil.Firebase;

using Orvo.Core.Extensions;

/// <summary>Excludes a property from what is stored in the cloud.</summary>
[AttributeUsage(AttributeTargets.Property)]
public sealed class DoNotSerializeAttribute : Attribute;

/// <summary>Converts typed values to the form in which the cloud stores them, here called variants, and back: scalars,
/// lists, and maps from names. A record is a map of its properties, and is read by a constructor with parameters of the
/// same names.</summary>
public static partial class FirebaseSchema
{
    public static object? ToVariant(object? value) => value switch
    {
        null or int or long or float or double or string or bool => value,
        DateTime date => date.ToRoundTripString(),
        TimeSpan span => span.TotalSeconds,
        IContentIdentifier identifier => identifier.IdentifierString,
        IEnumerable sequence => SequenceToVariant(sequence),
        Enum member => member.ToString(),
        _ => value.GetType().GetProperties(BindingFlags.Public | BindingFlags.Instance)
            .Where(static p => p.CanRead && p.GetIndexParameters().Length == 0 &&
                !p.IsDefined(typeof(DoNotSerializeAttribute)))
            .ToTrie(static p => p.Name, p => ToVariant(p.GetValue(value))),
    };

    public static IAssocable<string, object?> ToVariant<T>(T value) =>
        (IAssocable<string, object?>?)ToVariant((object?)value)
            ?? throw new InvalidCastException($"Null can't be stored as a {typeof(T).Name}.");

    private static object SequenceToVariant(IEnumerable sequence)
    {
        if (ArgumentsOf(sequence.GetType(), typeof(IReadOnlyDictionary<,>)) is not { } map)
            return sequence.Cast<object?>().Select(ToVariant).ToList();
        if (map[0] != typeof(string))
            throw new InvalidDataException("Cannot serialize assocables with key types other than `string`.");
        return MakeGenericMethod(nameof(MapToVariant), map[1]).Invoke(null, [sequence])!;
    }

    private static IAssocable<string, object?> MapToVariant<V>(IReadOnlyDictionary<string, V> map) =>
        map.ToTrie(static m => m.Key, static m => ToVariant((object?)m.Value));

    /// <summary>The type arguments with which a type, or one of its interfaces, fills this generic type. Null if it
    /// doesn't.</summary>
    private static Type[]? ArgumentsOf(Type type, Type generic) => type.GetInterfaces().Prepend(type)
        .FirstOrDefault(i => i.IsGenericType && i.GetGenericTypeDefinition() == generic)?.GetGenericArguments();

    private static MethodInfo MakeGenericMethod(string name, Type argument) => typeof(FirebaseSchema)
        .GetMethod(name, BindingFlags.NonPublic | BindingFlags.Static)!.MakeGenericMethod(argument);
}
