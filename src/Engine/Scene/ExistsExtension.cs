using System.Diagnostics.CodeAnalysis;

namespace Engine;

/// <summary>Checks whether the object or component behind a reference was destroyed, since such references don't become
/// null by themselves.</summary>
public static class ExistsExtension
{
    public static bool IsAlive([NotNullWhen(true)] this Component? component) => component is { Exists: true };

    public static bool IsAlive([NotNullWhen(true)] this SceneObject? target) => target is { Exists: true };

    /// <summary>Returns the component, or null if it was destroyed: <c>header.OrNull()?.Show()</c>.</summary>
    public static T? OrNull<T>(this T? component) where T : Component =>
        component is { Exists: true } ? component : null;

    public static SceneObject? OrNull(this SceneObject? target) => target is { Exists: true } ? target : null;
}
