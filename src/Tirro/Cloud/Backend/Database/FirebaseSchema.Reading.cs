/*
 * Builds typed objects from a node's stored content by reflection. FromVariant picks the route by
 * the form of the value: FromMap for maps, ToList for lists and FromScalar for the rest. FromMap
 * in turn decides between a typed map, a list and a record, and each of these calls FromVariant
 * for its parts, down to the scalars.
 */
using System.Collections;
using System.Globalization;
using System.Reflection;

namespace Tamsil.Firebase;

public static partial class FirebaseSchema
{
    /// <summary>
    /// Synchronized is ignored, so a node that hasn't arrived is read from whatever its local copy
    /// holds, at first an empty map.
    /// </summary>
    public static T? FromVariant<T>(FirebaseNodeState state) => FromVariant<T>(state.Data);

    public static T? FromVariant<T>(object? variant) => (T?)FromVariant(variant, typeof(T));

    /// <summary>Converts a stored value. If there is none, returns an empty object of types that can be created without
    /// arguments, and null for others.</summary>
    public static object? FromVariant(object? variant, Type type)
    {
        // A nullable type is read as its underlying type, since a boxed int also serves as an
        // int?.
        type = Nullable.GetUnderlyingType(type) ?? type;
        return variant switch
        {
            null => type.GetConstructor([])?.Invoke(null),
            _ when type.IsInstanceOfType(variant) => variant,
            IAssocable<string, object?> map => FromMap(map, type),
            IEnumerable list and not string => ToList(list.Cast<object?>(), type),
            _ => FromScalar(variant, type),
        };
    }

    /// <summary>
    /// A map becomes a list only if all its keys consist of digits. They are sorted as numbers, so
    /// "10" follows "2", and gaps close: {0: a, 2: b} gives [a, b].
    /// </summary>
    private static object? FromMap(IAssocable<string, object?> map, Type type)
    {
        if (type.IsGenericType && ArgumentsOf(type, typeof(IAssocable<,>)) is { } arguments)
        {
            return arguments[0] == typeof(string)
                ? MakeGenericMethod(nameof(ToMap), arguments[1]).Invoke(null, [map])
                : throw new InvalidDataException($"Cannot serialize to {type} because the key is not a string");
        }
        // The cloud returns lists as maps from indices.
        return type.IsGenericType && ArgumentsOf(type, typeof(IEnumerable<>)) is not null &&
            ArgumentsOf(type, typeof(IReadOnlyDictionary<,>)) is null &&
            map.All(static m => int.TryParse(m.Key, NumberStyles.None, CultureInfo.InvariantCulture, out _))
                ? ToList(map.OrderBy(static m => int.Parse(m.Key, CultureInfo.InvariantCulture))
                    .Select(m => m.Value), type)
                : ToRecord(map, type);
    }

    /// <summary>
    /// Called only by reflection from FromMap, so the compiler won't notice if its parameters no
    /// longer fit that call.
    /// </summary>
    private static IAssocable<string, V?> ToMap<V>(IAssocable<string, object?> map) =>
        map.ToTrie(static m => m.Key, static m => FromVariant<V>(m.Value));

    /// <summary>Tries the record's constructors, those with most parameters first.</summary>
    private static object? ToRecord(IAssocable<string, object?> map, Type type)
    {
        List<Exception> errors = [];
        // The longest constructor goes first because one without parameters would succeed at once
        // and drop the stored members. Errors are logged only if no constructor works.
        foreach (var constructor in type.GetConstructors().OrderByDescending(static c => c.GetParameters().Length))
        {
            try
            {
                return constructor.Invoke([.. constructor.GetParameters().Select(p => ReadArgument(map, p))]);
            }
            catch (Exception error)
            {
                errors.Add(error);
            }
        }

        Log.Error(
            $"[FirebaseSchema] Could not serialize {type} from {map} due to{new AggregateException(errors)}");
        return null;
    }

    /// <summary>
    /// Members are found by the parameter's name. A missing int takes the parameter's default, or
    /// throws if there is none, which makes ToRecord try the next constructor. A missing List is
    /// created empty, so its default isn't used.
    /// </summary>
    private static object? ReadArgument(IAssocable<string, object?> map, ParameterInfo parameter) =>
        FromVariant(map.Get(parameter.Name!), parameter.ParameterType)
            ?? (parameter.HasDefaultValue
                ? parameter.DefaultValue
                : throw new InvalidDataException(
                    $"Argument {parameter.Name} is required but not found in serialized representation."));

    private static object ToList(IEnumerable<object?> items, Type type)
    {
        if (!type.IsGenericType || ArgumentsOf(type, typeof(IEnumerable<>)) is not [var element])
            throw new InvalidDataException($"Could not deserialize an object list as {type}");
        // The result is a List, so the requested type must be List itself or an interface that it
        // implements. An element that can't be converted ends the whole list.
        var list = (IList)Activator.CreateInstance(typeof(List<>).MakeGenericType(element))!;
        foreach (var item in items)
            list.Add(FromVariant(item, element));
        return list;
    }

    private static object FromScalar(object value, Type type)
    {
        var text = Convert.ToString(value, CultureInfo.InvariantCulture) ?? "";
        if (type.IsEnum)
            return Enum.Parse(type, text, ignoreCase: true);
        // Stored numbers may be wider than the target, so they are converted; one out of range
        // throws.
        if (type == typeof(int) || type == typeof(long) || type == typeof(float) || type == typeof(double) ||
            type == typeof(bool))
        {
            return Convert.ChangeType(value, type, CultureInfo.InvariantCulture);
        }

        if (type == typeof(DateTime))
            return DateTime.Parse(text, CultureInfo.InvariantCulture, DateTimeStyles.RoundtripKind);
        // Durations are stored in seconds: 90 gives a minute and a half.
        if (type == typeof(TimeSpan))
            return TimeSpan.FromSeconds(Convert.ToDouble(value, CultureInfo.InvariantCulture));
        // Other types are created by a public constructor whose only parameter accepts the value
        // as stored. A stored long doesn't match an int parameter.
        return type.GetConstructors()
            .FirstOrDefault(c => c.GetParameters() is [var only] && only.ParameterType.IsInstanceOfType(value))
            ?.Invoke([value])
            ?? throw new ArgumentOutOfRangeException(type.Name, value, "Could not deserialize");
    }
}
