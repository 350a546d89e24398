namespace Spare;

/// <summary>Computes animations with several steps.</summary>
internal static class AnimationStep
{
    /// <summary>Returns the progress of a step with this start and length.</summary>
    public static float GetProgress(float time, float begin, float length) =>
        Ease.Default.Evaluate(Math.Clamp((time - begin) / length, 0, 1));
}
