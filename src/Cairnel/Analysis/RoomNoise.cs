namespace Cairnel.Analysis;

/// <summary>
/// Learns what a room sounds like while nothing is played: hiss, fans, mains hum. It learns from what was heard a
/// moment ago, so that a string is recognised before it could be taken for a part of the room.
/// </summary>
internal sealed class RoomNoise
{
    private const int Delay = 14;

    private readonly float[][] _pending = new float[Delay][];
    private readonly float[] _power;
    private readonly float _pace;
    private int _next, _count;
    private bool _knows;

    public RoomNoise(int bins, float hopSeconds)
    {
        _power = new float[bins];
        for (var i = 0; i < Delay; i++)
            _pending[i] = new float[bins];
        _pace = 1 - MathF.Exp(-hopSeconds / 0.4f);
    }

    public ReadOnlySpan<float> Power => _power;

    public void Hear(ReadOnlySpan<float> power)
    {
        var oldest = _pending[_next];
        if (_count == Delay)
        {
            var pace = _knows ? _pace : 1;
            _knows = true;
            for (var i = 0; i < oldest.Length; i++)
                _power[i] += pace * (oldest[i] - _power[i]);
        }
        else
        {
            _count++;
        }
        power.CopyTo(oldest);
        _next = (_next + 1) % Delay;
    }

    /// <summary>What is still pending belonged to a string.</summary>
    public void Forget() => _count = 0;
}
