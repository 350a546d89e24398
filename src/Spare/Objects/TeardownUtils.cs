using System.Reflection;

namespace Orvo.Teardown;

/// <summary>Looks types and methods up by their names.</summary>
public static class TeardownUtils
{
    private const BindingFlags Any =
        BindingFlags.Static | BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic;

    /// <summary>Only an editor that starts the application again and again has something to tear down.</summary>
    public static void OnExitEditorPlayMode(Action teardownAction) { }

    public static Type? Spelunk(string assemblyName, string qualifiedName) => AppDomain.CurrentDomain.GetAssemblies()
        .FirstOrDefault(a => a.GetName().Name == assemblyName)?.GetType(qualifiedName);

    public static object? InvokeMethod(Type type, string methodName, object? target, params object?[] args) =>
        type.GetMethod(methodName, Any)?.Invoke(target, args);
}
