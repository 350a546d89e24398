namespace Cairnel.Analysis;

/// <summary>One of four samples is enough for what lies below 4 kHz, and a spectrum of them takes a fifth of the work.
/// What lies higher is taken away first, or it would turn into tones that nobody plays.</summary>
internal sealed class DecimatedHistory(int length)
{
    public const int Factor = 4;

    private static readonly float[] AntiAliasFilter = LowPass(48);

    private readonly float[] _samples = new float[length / Factor];
    private int _pending;

    public ReadOnlySpan<float> Latest(int count) => _samples.AsSpan(_samples.Length - count);

    /// <param name="heard">All the samples.</param>
    /// <param name="added">How many of them are new.</param>
    public void Update(ReadOnlySpan<float> heard, int added)
    {
        var count = (_pending + added) / Factor;
        var end = heard.Length - added - _pending;
        _pending = (_pending + added) % Factor;
        _samples.AsSpan(count).CopyTo(_samples);
        foreach (ref var sample in _samples.AsSpan(_samples.Length - count))
        {
            end += Factor;
            sample = VectorMath.Dot(heard.Slice(end - AntiAliasFilter.Length, AntiAliasFilter.Length), AntiAliasFilter);
        }
    }

    /// <summary>Leaves the lower half of the band as it is, and stops whatever would fold back into that
    /// half.</summary>
    private static float[] LowPass(int length)
    {
        var weights = Window.Hann(length);
        for (var i = 0; i < length; i++)
        {
            var turn = Math.PI * (i - (length - 1) / 2.0) / Factor;
            weights[i] *= (float)(Math.Sin(turn) / turn);
        }
        var sum = weights.Sum();
        return Array.ConvertAll(weights, weight => weight / sum);
    }
}
