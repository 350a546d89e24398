namespace Cairnel.Analysis;

/// <summary>Creates windows: weights that fade samples in and out, so that a spectrum isn't disturbed by their
/// ends.</summary>
internal static class Window
{
    /// <summary>The equivalent noise bandwidth of a Hann window, in bins.</summary>
    public const float HannWidth = 1.5f;

    /// <summary>Creates a Hann window, which keeps the side lobes of loud tones low.</summary>
    public static float[] Hann(int length)
    {
        var window = new float[length];
        for (var i = 0; i < length; i++)
            window[i] = (float)(0.5 - 0.5 * Math.Cos(2 * Math.PI * (i + 0.5) / length));
        return window;
    }
}
