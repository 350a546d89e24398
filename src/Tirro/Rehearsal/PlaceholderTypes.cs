using System.Reflection;

namespace Tirro;

/// <summary>Replaces placeholders in generic methods. The runtime compiles a method once for all classes, and reports
/// it with a placeholder. Where a method has constraints, the ahead-of-time compiler ignores the placeholder, which
/// doesn't satisfy them, so it is replaced by a real class.</summary>
internal static class PlaceholderTypes
{
    private static readonly Type Placeholder = Type.GetType("System.__Canon", throwOnError: true)!;

    public static MethodBase ReplacePlaceholders(MethodBase method)
    {
        try
        {
            var type = ReplacePlaceholders(method.DeclaringType!);
            var replaced = (MethodBase)type.GetMemberWithSameMetadataDefinitionAs(method);
            return replaced is MethodInfo { IsGenericMethodDefinition: true } definition
                ? definition.MakeGenericMethod(ReplacePlaceholders(method.GetGenericArguments()))
                : replaced;
        }
        catch (ArgumentException)
        {
            // The constraints of this method don't allow a string either, so it stays as it is.
            return method;
        }
    }

    private static Type[] ReplacePlaceholders(Type[] types) => [.. types.Select(ReplacePlaceholders)];

    private static Type ReplacePlaceholders(Type type) => type switch
    {
        { IsArray: true } => ReplacePlaceholders(type.GetElementType()!).MakeArrayType(),
        { IsGenericType: true } =>
            type.GetGenericTypeDefinition().MakeGenericType(ReplacePlaceholders(type.GetGenericArguments())),
        _ => type == Placeholder ? typeof(string) : type,
    };
}
