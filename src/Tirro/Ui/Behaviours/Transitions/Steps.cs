namespace Tirro.Shell;

/// Movements that consist of several steps, at any moment of them.
internal static class Steps
{
    /// How much of a step is done that begins then and takes so long.
    public static float At(float time, float begin, float length) =>
        Ease.Default.At(Math.Clamp((time - begin) / length, 0, 1));
}
