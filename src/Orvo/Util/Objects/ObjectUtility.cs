namespace Orvo.Core.Utility;

public static class ObjectUtility
{
    /// At the end of the frame, so that whoever uses it in this one is not disturbed.
    public static void DestroySafely(SceneObject? obj) => obj?.Destroy();
}
