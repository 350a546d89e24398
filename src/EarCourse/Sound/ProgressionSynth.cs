using System.Text.RegularExpressions;

namespace Tirro.EarTraining;

/// <summary>Joins slices into one sound.</summary>
internal static partial class ProgressionSynth
{
    /// <summary>The exponent of the fade at the end: the last sample is quieter by e to the power of this.</summary>
    private const float EndFadeExponent = 5;

    /// <summary>Returns the gain of the next slice in a crossfade, which lasts from -1 to 1. Together with <see
    /// cref="GetFadeOutGain"/> the loudness stays constant.</summary>
    public static float GetFadeInGain(float t) => MathF.Sqrt((t + 1) * 0.5f);

    public static float GetFadeOutGain(float t) => MathF.Sqrt((1 - t) * 0.5f);

    /// <summary>Joins slices that overlap by <paramref name="crossfadeOverlap"/> samples. The end fades out.</summary>
    public static float[] ConcatSlices(ISliceSampler sampler, string[] sequence, int crossfadeOverlap, int endFadeout)
    {
        var output = new float[sequence.Sum(sampler.GetSliceLength)];
        var start = 0;
        for (var sliceIndex = 0; sliceIndex < sequence.Length; sliceIndex++)
        {
            var leadIn = sliceIndex > 0 ? crossfadeOverlap : 0;
            var leadOut = sliceIndex < sequence.Length - 1 ? crossfadeOverlap : 0;
            var slice = sampler.GetSliceAudioData(sequence[sliceIndex], leadIn, leadOut)
                ?? throw new InvalidOperationException($"{sampler.Name} has no slice {sequence[sliceIndex]}.");
            var length = slice.Length - leadIn - leadOut;
            FadeIn(slice.AsSpan(0, Math.Min(slice.Length, 2 * leadIn)), leadIn);
            FadeOut(slice.AsSpan(Math.Max(0, slice.Length - 2 * leadOut)), leadOut);
            // A slice begins earlier by its overlap with the one before. What lies outside of the whole sound is left
            // out.
            for (var i = Math.Max(0, leadIn - start); i < slice.Length && start - leadIn + i < output.Length; i++)
                output[start - leadIn + i] += slice[i];
            start += length;
        }

        // Applied in addition to the crossfade, or a short last slice would begin with a click.
        for (var i = Math.Max(0, output.Length - endFadeout + 1); i < output.Length; i++)
            output[i] *= MathF.Exp(-EndFadeExponent * (i - (output.Length - endFadeout)) / endFadeout);
        return output;
    }

    /// <summary>Mixes two sounds. The result is as long as the shorter one.</summary>
    public static float[] Mix(float[] a, float[] b, float gainA, float gainB) =>
        [.. a.Zip(b, (x, y) => x * gainA + y * gainB)];

    /// <summary>Creates a clip, or returns null if the data are invalid.</summary>
    public static SoundClip? DataToAudioClip(float[] data, int frequency)
    {
        try
        {
            return new(data, 1, frequency);
        }
        catch (ArgumentException error)
        {
            Log.Error(error);
            return null;
        }
    }

    /// <summary>Returns the chord names in a text, whatever separates them.</summary>
    public static string[] ParseProgression(string progression) =>
        [.. ChordPattern().Matches(progression).Select(static match => match.Value)];

    private static void FadeIn(Span<float> samples, int overlap)
    {
        for (var i = 0; i < samples.Length; i++)
            samples[i] *= GetFadeInGain((float)(i - overlap) / overlap);
    }

    private static void FadeOut(Span<float> samples, int overlap)
    {
        for (var i = 0; i < samples.Length; i++)
            samples[i] *= GetFadeOutGain((float)(i + 1 - overlap) / overlap);
    }

    [GeneratedRegex(@"[\w'#]+")]
    private static partial Regex ChordPattern();
}
