/*
 * Works out by reflection which public members a copied component takes over, caches the result
 * per type, and gives Copier a reader for each member and a writer, which is null where the
 * existing value must be filled instead.
 */
using System.Collections.Concurrent;
using System.Reflection;

namespace Engine;

/// <summary>A public member of a component whose value copies of the component take over. Lists and events that can't
/// be set are filled instead.</summary>
internal sealed record CopiedMember(Func<object, object?> Read, Action<object, object?>? Write)
{
    private static readonly ConcurrentDictionary<Type, CopiedMember[]> Cache = new();

    public static CopiedMember[] FindAll(Type type) => Cache.GetOrAdd(type, static t =>
    [
        .. t.GetFields().Where(f => !f.IsStatic && !f.IsInitOnly).Select(f => new CopiedMember(f.GetValue, f.SetValue)),
        .. t.GetProperties(BindingFlags.Instance | BindingFlags.Public).Where(IsCopied).Select(Create),
    ]);

    private static CopiedMember Create(PropertyInfo property) =>
        new(property.GetValue, property.SetMethod is { IsPublic: true } ? property.SetValue : null);

    /// <summary>
    /// Without a public setter a property passes only if its type can be filled: a get-only
    /// List&lt;int&gt; is copied, a get-only int is not.
    /// </summary>
    private static bool IsCopied(PropertyInfo property) =>
        property.GetMethod is { IsPublic: true } && property.GetIndexParameters().Length == 0 &&
        !property.IsDefined(typeof(DerivedAttribute)) &&
        (property.SetMethod is { IsPublic: true } || IsFillable(property.PropertyType));

    /// <summary>
    /// Matches List&lt;&gt; itself, so a get-only property declared as IList&lt;int&gt; is left
    /// out.
    /// </summary>
    private static bool IsFillable(Type type) =>
        type.IsAssignableTo(typeof(ISceneEvent)) ||
        type.IsGenericType && type.GetGenericTypeDefinition() == typeof(List<>);
}
