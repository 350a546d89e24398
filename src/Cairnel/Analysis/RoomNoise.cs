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
    private readonly float _binWidth, _hopSeconds;
    private int _next, _count;
    private bool _knows;

    public RoomNoise(Spectrum spectrum, float hopSeconds)
    {
        _binWidth = spectrum.BinWidth;
        _hopSeconds = hopSeconds;
        _power = new float[spectrum.Power.Length];
        for (var i = 0; i < Delay; i++)
            _pending[i] = new float[_power.Length];
    }

    /// <summary>The power of the whole room.</summary>
    public double Total { get; private set; }

    /// <summary>Fills in what a tone has to exceed in each bin to be no chance.</summary>
    public void Exceeded(Span<float> floor)
    {
        for (var i = 0; i < floor.Length; i++)
            floor[i] = 8 * _power[i] + 1e-11f;
    }

    /// <summary>The power in each hertz around a frequency.</summary>
    public double Density(double frequency) =>
        _power[Math.Min((int)(frequency / _binWidth + 0.5), _power.Length - 1)] / (Window.HannWidth * _binWidth);

    /// <param name="power">A spectrum without a string in it.</param>
    /// <param name="seconds">How long it takes to get used to a new sound.</param>
    public void Hear(ReadOnlySpan<float> power, float seconds)
    {
        var oldest = _pending[_next];
        if (_count == Delay)
        {
            var pace = _knows ? _hopSeconds / seconds : 1;
            _knows = true;
            for (var i = 0; i < oldest.Length; i++)
                _power[i] += pace * (oldest[i] - _power[i]);
            Total = Spectrum.Sum(_power);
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
