namespace Orvo.Core.Utility;

/// <summary>Destroys objects that may already be gone.</summary>
public static class ObjectUtility
{
    /// <summary>Destroys an object at the end of the frame, so that code which still uses it isn't disturbed.</summary>
    public static void DestroySafely(SceneObject? obj) => obj?.Destroy();
}
