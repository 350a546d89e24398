using System.Globalization;
using System.Reflection;

namespace Engine;

/// <summary>Finds public methods and properties of a component or object by name, and calls them with one argument or
/// none.</summary>
internal static class NamedOperation
{
    /// <summary>Finds the overload for an argument of this type, or else the one without arguments.</summary>
    public static Action<object?>? FindByArgumentType(object target, string name, Type? argument)
    {
        var overloads = FindOverloads(target, name);
        if (argument is not null
            && overloads.Find(m => GetParameterType(m)?.IsAssignableFrom(argument) == true) is { } matching)
        {
            return value => Call(target, matching, value);
        }

        return overloads.Find(m => GetParameterType(m) is null) is { } parameterless ? _ =>
            Call(target, parameterless) : null;
    }

    /// <summary>Finds the overload for this argument. XML templates give all arguments as text, which is converted to a
    /// number or a truth value if only such an overload exists.</summary>
    public static Action? FindByArgument(object target, string name, object argument)
    {
        var overloads = FindOverloads(target, name);
        if (overloads.Find(m => GetParameterType(m)?.IsInstanceOfType(argument) == true) is { } exact)
            return () => Call(target, exact, argument);
        if (argument is not string text
            || overloads.Find(m => GetParameterType(m) is { IsPrimitive: true }) is not { } method)
        {
            return null;
        }

        var value = Convert.ChangeType(text, GetParameterType(method)!, CultureInfo.InvariantCulture);
        return () => Call(target, method, value);
    }

    private static List<MethodInfo> FindOverloads(object target, string name)
    {
        var type = target.GetType();
        var overloads = type.GetMethods(BindingFlags.Instance | BindingFlags.Public)
            .Where(m => m.Name == name && !m.IsGenericMethod && m.GetParameters().Length < 2).ToList();
        if (type.GetProperty(name, BindingFlags.Instance | BindingFlags.Public)?.SetMethod is { IsPublic: true } setter)
            overloads.Add(setter);
        return overloads;
    }

    private static Type? GetParameterType(MethodInfo method) => method.GetParameters().FirstOrDefault()?.ParameterType;

    /// <summary>Calls the method, unless the target was destroyed.</summary>
    private static void Call(object target, MethodInfo method, params object?[] arguments)
    {
        if (target is not (Component { Exists: false } or SceneObject { Exists: false }))
            method.Invoke(target, BindingFlags.DoNotWrapExceptions, null, arguments, null);
    }
}
