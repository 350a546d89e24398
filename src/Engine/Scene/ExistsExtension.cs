using System.Diagnostics.CodeAnalysis;

namespace Engine;

/// A reference to something destroyed counts as missing.
public static class ExistsExtension
{
    public static bool IsAlive([NotNullWhen(true)] this Component? component) => component is { Exists: true };

    public static bool IsAlive([NotNullWhen(true)] this SceneObject? target) => target is { Exists: true };

    /// The component, or nothing if it was destroyed: `header.OrNone()?.Show()`.
    public static T? OrNone<T>(this T? component) where T : Component =>
        component is { Exists: true } ? component : null;

    public static SceneObject? OrNone(this SceneObject? target) => target is { Exists: true } ? target : null;
}
