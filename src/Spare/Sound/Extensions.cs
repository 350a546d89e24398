namespace Spare;

/// <summary>Clears, fills and copies arrays of samples.</summary>
public static class Extensions
{
    public static void Clear(this float[] samples) => Array.Clear(samples);

    public static void Clear(this double[] samples) => Array.Clear(samples);

    /// <summary>Clears the samples from the first to the last, inclusively.</summary>
    public static void Clear(this float[] samples, int first, int last) =>
        Array.Clear(samples, first, last - first + 1);

    public static void Fill(this double[] samples, double value) => Array.Fill(samples, value);

    /// <summary>Copies samples, as far as both arrays are long enough.</summary>
    public static void CopyTo(this float[] samples, int start, float[] target, int targetStart, int count)
    {
        var missing = Math.Max(0, -Math.Min(start, targetStart));
        start = start + missing;
        targetStart = targetStart + missing;
        count = count - missing;
        count = Math.Min(count, Math.Min(samples.Length - start, target.Length - targetStart));
        if (count > 0)
            Array.Copy(samples, start, target, targetStart, count);
    }
}
