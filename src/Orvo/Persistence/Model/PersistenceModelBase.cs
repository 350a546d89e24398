using System.Collections;
using System.Globalization;
using System.Text;
using Orvo.Core.Extensions;

namespace Orvo.Persistence;

/// <summary>The base of stores that keep values as text. Converts values to text and back.</summary>
public abstract class PersistenceModelBase : IPersistenceModel
{
    public abstract PersistencePolicy Policy { get; }

    public abstract void Serialize(string key, object? value);

    public abstract Promise<object?> Deserialize(string key, Type fieldType);

    public abstract bool ShouldHandle(PersistencePolicy policy, string key, Type fieldType);

    public static string? SerializeToString(object? value) => value switch
    {
        null => null,
        Enum or string or bool => value.ToString(),
        float or double or int or long => ((IFormattable)value).ToString(null, CultureInfo.InvariantCulture),
        DateTime date => date.ToRoundTripString(),
        IJsonSerializable record => record.Json.ToJson(),
        _ => Convert.ToBase64String(Encoding.UTF8.GetBytes(JsonRecord.ToJson(value).ToJson())),
    };

    /// <summary>Converts a text to a value of this type, never of a type that the text itself names. Unknown names of
    /// enum members become the default.</summary>
    public static object? DeserializeFromString(string text, Type type)
    {
        if (type == typeof(string))
            return text;
        if (type.IsEnum)
        {
            return Enum.TryParse(type, text, ignoreCase: true, out var named) && Enum.IsDefined(type, named)
                ? named
                : Activator.CreateInstance(type);
        }

        if (type == typeof(bool))
            return bool.Parse(text);
        if (type == typeof(DateTime))
            return text.ToRoundTripDateTime();
        if (type == typeof(float) || type == typeof(double) || type == typeof(int) || type == typeof(long))
            return Convert.ChangeType(text, type, CultureInfo.InvariantCulture);
        if (type.IsAssignableTo(typeof(IJsonSerializable)))
        {
            var record = (IJsonSerializable)Activator.CreateInstance(type)!;
            record.Json = JsonNode.Parse(text);
            return record;
        }

        return Nullable.GetUnderlyingType(type) is { } underlying
            ? DeserializeFromString(text, underlying)
            : JsonRecord.FromJson(JsonNode.Parse(Encoding.UTF8.GetString(Convert.FromBase64String(text))), type);
    }

    /// <summary>Returns the element type of a sequence type, or null for other types.</summary>
    public static Type? GetBaseTypeOfEnumerable(Type type)
    {
        if (!type.IsAssignableTo(typeof(IEnumerable)))
            return null;
        var element = type.GetInterfaces().Append(type)
            .FirstOrDefault(t => t.IsGenericType && t.GetGenericTypeDefinition() == typeof(IEnumerable<>))?
            .GetGenericArguments()[0] ?? typeof(object);
        return Nullable.GetUnderlyingType(element) ?? element;
    }

    /// <summary>Converts a value by a constructor with one parameter or an implicit conversion. Returns null if there
    /// is neither.</summary>
    public static object? ImplicitConversionUsingReflection(object? value, Type targetType)
    {
        if (value is null || targetType.IsInstanceOfType(value))
            return value;
        var type = value.GetType();
        foreach (var constructor in targetType.GetConstructors())
        {
            if (constructor.GetParameters() is [var only] && only.ParameterType.IsAssignableFrom(type))
                return constructor.Invoke([value]);
        }

        var conversion = type.GetMethods().Concat(targetType.GetMethods()).FirstOrDefault(
            m => m is { IsStatic: true, Name: "op_Implicit" } && m.ReturnType == targetType
                && m.GetParameters()[0].ParameterType.IsAssignableFrom(type));
        return conversion?.Invoke(null, [value]);
    }

    protected static bool IsKeyValuePair(Type type) =>
        type.IsGenericType && type.GetGenericTypeDefinition() == typeof(KeyValuePair<,>);

    /// <summary>Converts a pair of any types to one whose key is a text.</summary>
    public static KeyValuePair<string?, object?> EraseKeyValuePair(object pair)
    {
        var type = pair.GetType();
        return new(
            SerializeToString(type.GetProperty("Key")!.GetValue(pair)), type.GetProperty("Value")!.GetValue(pair));
    }

    /// <summary>Creates a pair of types that are known only at run time.</summary>
    public static object ReifyKeyValuePair(object? key, object? value, Type keyType, Type valueType) =>
        Activator.CreateInstance(typeof(KeyValuePair<,>).MakeGenericType(keyType, valueType), key, value)!;
}
