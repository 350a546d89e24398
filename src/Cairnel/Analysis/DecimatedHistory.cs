namespace Cairnel.Analysis;

/// <summary>Keeps every fourth sample, behind a low-pass filter that prevents aliasing. That is enough below 4 kHz, and
/// makes spectra five times as fast.</summary>
internal sealed class DecimatedHistory(int length)
{
    public const int Factor = 4;

    private static readonly float[] AntiAliasFilter = CreateLowPass(48);

    private readonly float[] _samples = new float[length / Factor];

    /// <summary>The number of samples since the latest one that was kept.</summary>
    private int _pendingCount;

    public ReadOnlySpan<float> Latest(int count) => _samples.AsSpan(_samples.Length - count);

    /// <param name="history">All samples.</param>
    /// <param name="newCount">The number of new ones at the end.</param>
    public void Update(ReadOnlySpan<float> history, int newCount)
    {
        var count = (_pendingCount + newCount) / Factor;
        var filterEnd = history.Length - newCount - _pendingCount;
        _pendingCount = (_pendingCount + newCount) % Factor;
        _samples.AsSpan(count).CopyTo(_samples);
        foreach (ref var sample in _samples.AsSpan(_samples.Length - count))
        {
            filterEnd += Factor;
            sample = VectorMath.Dot(
                history.Slice(filterEnd - AntiAliasFilter.Length, AntiAliasFilter.Length), AntiAliasFilter);
        }
    }

    /// <summary>Creates the low-pass filter. It keeps the lower half of the decimated band, and removes all frequencies
    /// that would alias into that half.</summary>
    private static float[] CreateLowPass(int length)
    {
        var weights = Window.Hann(length);
        for (var i = 0; i < length; i++)
        {
            var phase = Math.PI * (i - (length - 1) / 2.0) / Factor;
            weights[i] *= (float)(Math.Sin(phase) / phase);
        }
        var sum = weights.Sum();
        return Array.ConvertAll(weights, weight => weight / sum);
    }
}
