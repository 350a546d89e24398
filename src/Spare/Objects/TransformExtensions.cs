namespace Orvo.Core.Extensions;

/// <summary>Describes where an object is in its scene.</summary>
public static class TransformExtensions
{
    /// <summary>Returns the path, starting from the enclosing view or linked behaviour.</summary>
    public static string GetPathInScene(this SceneObject? t) =>
        t is null ? ""
        : t.Get<View>() is not null || t.Get<LinkedBehaviour>() is not null ? t.Name
        : $"{t.Parent.GetPathInScene()}/{t.Name}";
}
