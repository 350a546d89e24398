using System.Diagnostics.CodeAnalysis;

namespace Engine;

/// <summary>A reference to something destroyed counts as missing.</summary>
public static class ExistsExtension
{
    public static bool IsAlive([NotNullWhen(true)] this Component? component) => component is { Exists: true };

    public static bool IsAlive([NotNullWhen(true)] this SceneObject? target) => target is { Exists: true };

    /// <summary>The component, or nothing if it was destroyed: `header.OrNone()?.Show()`.</summary>
    public static T? OrNull<T>(this T? component) where T : Component =>
        component is { Exists: true } ? component : null;

    public static SceneObject? OrNull(this SceneObject? target) => target is { Exists: true } ? target : null;
}
