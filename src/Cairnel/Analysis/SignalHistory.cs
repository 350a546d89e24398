namespace Cairnel.Analysis;

/// <summary>The last samples heard, in one piece, without the rumble and the offset that microphones add.</summary>
internal sealed class SignalHistory
{
    private readonly float[] _samples;
    private readonly HighPass _rumble;

    public SignalHistory(int length, float rate)
    {
        _samples = new float[length];
        _rumble = new HighPass(60, rate);
    }

    public void Add(ReadOnlySpan<float> hop)
    {
        hop = hop[Math.Max(0, hop.Length - _samples.Length)..];
        _samples.AsSpan(hop.Length).CopyTo(_samples);
        var latest = _samples.AsSpan(_samples.Length - hop.Length);
        for (var i = 0; i < hop.Length; i++)
            latest[i] = _rumble.Next(hop[i]);
    }

    public ReadOnlySpan<float> Latest(int count) => _samples.AsSpan(_samples.Length - count);

    public void Clear() => Array.Clear(_samples);
}
