using System.Reflection;

namespace Tirro;

/// <summary>Replaces placeholders in generic methods. The runtime compiles a method once for all classes, and reports
/// it with a placeholder. Where a method has constraints, the ahead-of-time compiler ignores the placeholder, which
/// doesn't satisfy them, so it is replaced by a real class.</summary>
internal static class ExampleTypes
{
    private static readonly Type Placeholder = Type.GetType("System.__Canon", throwOnError: true)!;

    public static MethodBase Name(MethodBase method)
    {
        try
        {
            var named = (MethodBase)Name(method.DeclaringType!).GetMemberWithSameMetadataDefinitionAs(method);
            return named is MethodInfo { IsGenericMethodDefinition: true } open
                ? open.MakeGenericMethod(Name(method.GetGenericArguments()))
                : named;
        }
        catch (ArgumentException)
        {
            // Other classes are found by their names.
            return method;
        }
    }

    private static Type[] Name(Type[] types) => [.. types.Select(Name)];

    private static Type Name(Type type) => type switch
    {
        { IsArray: true } => Name(type.GetElementType()!).MakeArrayType(),
        { IsGenericType: true } =>
            type.GetGenericTypeDefinition().MakeGenericType(Name(type.GetGenericArguments())),
        _ => type == Placeholder ? typeof(string) : type,
    };
}
