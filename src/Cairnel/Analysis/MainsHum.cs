namespace Cairnel.Analysis;

/// Takes the hum of the mains away. It repeats 50 or 60 times a second, so one period of it can be learned while
/// nothing is played, and taken from all that follow. A string repeats at its own times, and stays.
internal sealed class MainsHum(double frequency, double rate)
{
    /// The periods in which a change of the hum is learned.
    private const double Periods = 25;

    /// The periods after which the wave is known well enough to be taken away, and to show how exactly the mains keep
    /// time. If it was taken away while it is learned, hum would fade as a string does.
    private const double Known = 12;

    /// The part of a delay that is made up for at once, and the part by which the next ones are expected to be longer.
    private const double Shift = 0.15, Stretch = 0.005;

    /// In samples. What seems to come later than that is no delay.
    private const double LongestDelay = 12;

    private const double Silence = PeakList.Silence;

    /// Seconds until a sound that goes on belongs to the room, and is no string.
    private const double Patience = 1;

    private readonly float[] _wave = new float[(int)Math.Round(rate / frequency)];

    /// Where in the wave the next sample lies, and how far it is from there to the one after it.
    private double _place, _step = 1;

    private double _learned, _saved, _room = double.MaxValue;

    /// The power of the hum in as many samples as came last.
    public double Power { get; private set; }

    /// Learns from samples, and takes the hum out of them if that is wanted.
    public void Hear(Span<float> samples, bool takes)
    {
        double heard = 0, hum = 0, left = 0, late = 0, slopes = 0;
        var place = _place;
        var isKnown = _learned > Known;
        takes &= isKnown;
        foreach (ref var sample in samples)
        {
            var i = (int)place;
            double wave = _wave[i], slope = _wave[i + 1 < _wave.Length ? i + 1 : 0] - wave;
            heard += (double)sample * sample;
            var rest = sample - wave;
            if (takes)
                sample = (float)rest;
            hum += wave * wave;
            left += rest * rest;
            late += rest * slope;
            slopes += slope * slope;
            place = After(place);
        }

        Power = hum;
        // The less is played, the more is learned. Beside a loud hum a faint string does no harm.
        _room = Math.Min(left, _room * (1 + samples.Length / rate / Patience)) + Silence;
        var quiet = Math.Min(1, Math.Pow((2 * _room + hum / 5) / left, 2));
        _saved += quiet * (heard - left - _saved) / 10;
        // Where more is left than was heard, there is no hum, or none any more.
        if (isKnown && _saved < 0)
        {
            Array.Clear(_wave);
            (_learned, _saved) = (0, 0);
            return;
        }

        Learn(samples, quiet, takes);
        if (isKnown)
            KeepTime(quiet * hum / (hum + left + Silence) * late / (slopes + Silence), samples.Length);
    }

    /// <param name="samples">What was heard.</param>
    /// <param name="quiet">How little of it is played, from 0 to 1.</param>
    /// <param name="isTaken">Whether the wave was taken from the samples.</param>
    private void Learn(ReadOnlySpan<float> samples, double quiet, bool isTaken)
    {
        _learned += quiet * samples.Length / _wave.Length;
        var part = (float)(quiet / Math.Min(1 + _learned, Periods));
        foreach (var sample in samples)
        {
            _wave[(int)_place] += part * (isTaken ? sample : sample - _wave[(int)_place]);
            _place = After(_place);
        }
    }

    /// <param name="delay">The samples by which the wave came late.</param>
    /// <param name="samples">How many have gone by meanwhile.</param>
    private void KeepTime(double delay, int samples)
    {
        delay = Math.Clamp(delay, -LongestDelay, LongestDelay);
        _place = (_place + Shift * delay + _wave.Length) % _wave.Length;
        _step = Math.Clamp(_step + Stretch * delay / samples, 0.998, 1.002);
    }

    private double After(double place) =>
        place + _step < _wave.Length ? place + _step : place + _step - _wave.Length;
}
