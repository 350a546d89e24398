namespace Engine;

/// <summary>The components that XML templates can name. Templates can't create or call any others, since they may come
/// from outside.</summary>
public static class ComponentNames
{
    private static readonly Dictionary<string, Type> Types = [];

    /// <summary>Lets templates name this type: by its own name, and by these others.</summary>
    public static void Add<T>(params ReadOnlySpan<string> names) where T : Component, new()
    {
        Types[typeof(T).Name] = typeof(T);
        foreach (var name in names)
            Types[name] = typeof(T);
    }

    public static Type? Find(string name) => Types.GetValueOrDefault(name);

    internal static bool Has(Type type) => Types.ContainsValue(type);
}
