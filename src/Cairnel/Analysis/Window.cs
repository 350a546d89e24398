namespace Cairnel.Analysis;

internal static class Window
{
    /// How many bins of noise a raised cosine lets into one.
    public const float HannWidth = 1.5f;

    /// A raised cosine: loud tones hide next to nothing beside them.
    public static float[] Hann(int length)
    {
        var window = new float[length];
        for (var i = 0; i < length; i++)
            window[i] = (float)(0.5 - 0.5 * Math.Cos(2 * Math.PI * (i + 0.5) / length));
        return window;
    }
}
