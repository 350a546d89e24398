using System.Reflection;

namespace Orvo.Teardown;

/// <summary>Finds types and methods by their names.</summary>
public static class TeardownUtils
{
    private const BindingFlags Any =
        BindingFlags.Static | BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic;

    /// <summary>Does nothing. Only an editor that starts the app repeatedly has to clean up.</summary>
    public static void OnExitEditorPlayMode(Action teardownAction) { }

    /// <summary>Returns a type of a loaded assembly, or null.</summary>
    public static Type? Spelunk(string assemblyName, string qualifiedName) => AppDomain.CurrentDomain.GetAssemblies()
        .FirstOrDefault(a => a.GetName().Name == assemblyName)?.GetType(qualifiedName);

    public static object? InvokeMethod(Type type, string methodName, object? target, params object?[] args) =>
        type.GetMethod(methodName, Any)?.Invoke(target, args);
}
