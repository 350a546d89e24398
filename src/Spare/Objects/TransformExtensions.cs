using Orvo.UI;

namespace Orvo.Core.Extensions;

public static class TransformExtensions
{
    /// <summary>From the view or linked behaviour around it on.</summary>
    public static string GetPathInScene(this SceneObject? t) =>
        t is null ? ""
        : t.Get<View>() is not null || t.Get<LinkedBehaviour>() is not null ? t.Name
        : $"{t.Parent.GetPathInScene()}/{t.Name}";
}
