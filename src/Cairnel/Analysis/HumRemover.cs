namespace Cairnel.Analysis;

/// <summary>Takes the hum of the mains away. It repeats 50 or 60 times a second, so one period of it can be learned
/// while nothing is played, and taken from all that follow. A string repeats at its own times, and stays.</summary>
internal sealed class HumRemover(double frequency, double rate, int hop)
{
    /// <summary>The periods in which a change of the hum is learned.</summary>
    private const double Periods = 25;

    /// <summary>The periods after which the wave is known well enough to be taken away, and to show how exactly the
    /// mains keep time. If it was taken away while it is learned, hum would fade as a string does.</summary>
    private const double Known = 12;

    /// <summary>The part of a delay that is made up for at once, and the part by which the next ones are expected to be
    /// longer.</summary>
    private const double Shift = 0.15, Stretch = 0.005;

    /// <summary>In samples. What seems to come later than that is no delay.</summary>
    private const double MaxDelay = 12;

    private const double Silence = PeakList.Silence;

    /// <summary>Seconds until a sound that goes on belongs to the room, and is no string.</summary>
    private const double Timeout = 1;

    /// <summary>One period, and its first sample once more.</summary>
    private readonly float[] _wave = new float[(int)Math.Round(rate / frequency) + 1];

    /// <summary>What of the samples that came last is hum, how it goes on from each to the next, and what else is
    /// heard.</summary>
    private readonly float[] _hum = new float[hop], _slopes = new float[hop], _rest = new float[hop];

    /// <summary>Where in the wave the next sample lies, and how far it is from there to the one after it.</summary>
    private double _place, _step = 1;

    private double _learned, _saved, _room = double.MaxValue;

    /// <summary>The power of the hum in as many samples as came last.</summary>
    public double Power { get; private set; }

    private int Period => _wave.Length - 1;

    /// <summary>Learns from a hop, and takes the hum out of it if that is wanted.</summary>
    public void Hear(Span<float> samples, bool takes)
    {
        Expect();
        samples.CopyTo(_rest);
        VectorMath.Add(_rest, _hum, -1);
        Power = VectorMath.Product(_hum, _hum);
        double left = VectorMath.Product(_rest, _rest), saved = VectorMath.Product(samples, _hum) + VectorMath.Product(_rest, _hum);
        var isKnown = _learned > Known;
        if (takes && isKnown)
            _rest.CopyTo(samples);
        // The less is played, the more is learned. Beside a loud hum a faint string does no harm.
        _room = Math.Min(left, _room * (1 + hop / rate / Timeout)) + Silence;
        var quiet = Math.Min(1, Math.Pow((2 * _room + Power / 5) / left, 2));
        _saved += quiet * (saved - _saved) / 10;
        // Where more is left than was heard, there is no hum, or none any more.
        if (isKnown && _saved < 0)
        {
            Array.Clear(_wave);
            (_learned, _saved) = (0, 0);
            return;
        }

        Learn(quiet);
        if (isKnown)
            KeepTime(quiet * Power / (Power + left + Silence) * VectorMath.Product(_rest, _slopes)
                / (VectorMath.Product(_slopes, _slopes) + Silence));
    }

    private void Expect()
    {
        var place = _place;
        for (var at = 0; at < hop;)
        {
            var (start, count) = Next(ref place, hop - at);
            _wave.AsSpan(start, count).CopyTo(_hum.AsSpan(at));
            _wave.AsSpan(start + 1, count).CopyTo(_slopes.AsSpan(at));
            at += count;
        }

        VectorMath.Add(_slopes, _hum, -1);
    }

    /// <param name="quiet">How little is played, from 0 to 1.</param>
    private void Learn(double quiet)
    {
        _learned += quiet * hop / Period;
        var part = (float)(quiet / Math.Min(1 + _learned, Periods));
        for (var at = 0; at < hop;)
        {
            var (start, count) = Next(ref _place, hop - at);
            VectorMath.Add(_wave.AsSpan(start, count), _rest.AsSpan(at), part);
            at += count;
        }

        _wave[^1] = _wave[0];
    }

    /// <summary>The next samples, as far as they lie one after the other in the wave: a step is hardly more or less
    /// than one, so it takes long until one is left out or comes twice.</summary>
    private (int Start, int Count) Next(ref double place, int most)
    {
        var start = (int)place;
        var share = place - start;
        var even = _step < 1 ? share / (1 - _step) : (1 - share) / (_step - 1);
        var count = (int)Math.Min(Math.Min(most, Period - start), 1 + even);
        place += count * _step;
        if (place >= Period)
            place -= Period;
        return (start, count);
    }

    /// <param name="delay">The samples by which the wave came late.</param>
    private void KeepTime(double delay)
    {
        delay = Math.Clamp(delay, -MaxDelay, MaxDelay);
        _place = (_place + Shift * delay + Period) % Period;
        _step = Math.Clamp(_step + Stretch * delay / hop, 0.998, 1.002);
    }
}
