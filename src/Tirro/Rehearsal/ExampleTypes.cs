using System.Reflection;

namespace Tirro;

/// <summary>The runtime compiles a generic method once for all classes, and tells of it with a placeholder in their
/// stead. Where a method asks for a certain ability, the compiler that works ahead passes over the placeholder, for it
/// has none. So a real class stands there.</summary>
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
            // Other classes are asked for by their names, and are found there.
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
