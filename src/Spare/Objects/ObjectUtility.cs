namespace Orvo.Core.Utility;

public static class ObjectUtility
{
    /// <summary>At the end of the frame, so that whoever uses it in this one is not disturbed.</summary>
    public static void DestroySafely(SceneObject? obj) => obj?.Destroy();
}
