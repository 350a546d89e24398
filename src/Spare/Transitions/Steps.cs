namespace Tirro.Shell;

/// <summary>Movements that consist of several steps, at any moment of them.</summary>
internal static class Steps
{
    /// <summary>How much of a step is done that begins then and takes so long.</summary>
    public static float At(float time, float begin, float length) =>
        Ease.Default.Evaluate(Math.Clamp((time - begin) / length, 0, 1));
}
