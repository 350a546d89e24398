namespace Cairnel.Analysis;

internal static class Window
{
    /// <summary>How many bins of noise a raised cosine lets into one.</summary>
    public const float HannWidth = 1.5f;

    /// <summary>A raised cosine: loud tones hide next to nothing beside them.</summary>
    public static float[] Hann(int length)
    {
        var window = new float[length];
        for (var i = 0; i < length; i++)
            window[i] = (float)(0.5 - 0.5 * Math.Cos(2 * Math.PI * (i + 0.5) / length));
        return window;
    }
}
