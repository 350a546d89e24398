namespace Cairnel.Analysis;

/// <summary>One of four samples is enough for what lies below 4 kHz, and a spectrum of them takes a fifth of the work.
/// What lies higher is taken away first, or it would turn into tones that nobody plays.</summary>
internal sealed class DecimatedHistory(int length)
{
    public const int Step = 4;

    private static readonly float[] Smoothing = LowPass(48);

    private readonly float[] _samples = new float[length / Step];
    private int _left;

    public ReadOnlySpan<float> Latest(int count) => _samples.AsSpan(_samples.Length - count);

    /// <param name="heard">All the samples.</param>
    /// <param name="added">How many of them are new.</param>
    public void Follow(ReadOnlySpan<float> heard, int added)
    {
        var count = (_left + added) / Step;
        var end = heard.Length - added - _left;
        _left = (_left + added) % Step;
        _samples.AsSpan(count).CopyTo(_samples);
        foreach (ref var sample in _samples.AsSpan(_samples.Length - count))
        {
            end += Step;
            sample = VectorMath.Product(heard.Slice(end - Smoothing.Length, Smoothing.Length), Smoothing);
        }
    }

    /// <summary>Leaves the lower half of the band as it is, and stops whatever would fold back into that
    /// half.</summary>
    private static float[] LowPass(int length)
    {
        var weights = Window.Hann(length);
        for (var i = 0; i < length; i++)
        {
            var turn = Math.PI * (i - (length - 1) / 2.0) / Step;
            weights[i] *= (float)(Math.Sin(turn) / turn);
        }
        var sum = weights.Sum();
        return Array.ConvertAll(weights, weight => weight / sum);
    }
}
