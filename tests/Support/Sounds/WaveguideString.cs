/*
 * Each pluck starts as a burst of noise in an array about one period long. On each pass a sample
 * goes through the loss filter, two fixed allpasses and a tuning allpass, and returns to its own
 * slot for the next round. Play first works out the delay and loss of these filters at the
 * fundamental, because length, tuning and gain are derived from them.
 */
namespace Support.Sounds;

/// <summary>Synthesises a plucked string as a digital waveguide: a delay line with a filter for its losses, two for its
/// stiffness, and one that tunes the loop exactly. The instrument's body filters the result.</summary>
internal static class WaveguideString
{
    private const double LossFilter = 0.12;
    private const double StiffnessFilter = -0.12;

    /// <summary>Plays one note each second.</summary>
    public static float[] Play(int[] notes)
    {
        var sound = Sound.Silence(notes.Length);
        foreach (var (i, note) in notes.Index())
            sound.Add(Play(new Pluck { Note = note, Seed = i }).WithStruckLevel(0.1), i);
        return sound;
    }

    public static float[] Play(Pluck pluck)
    {
        var turn = 2 * Math.PI * pluck.Frequency / Sound.Rate;
        var rest = Sound.Rate / pluck.Frequency - Delay(Loss, turn) - 2 * Delay(z => AllPass(z, StiffnessFilter), turn);
        // Leaves 0.5 to just under 1.5 samples for the tuning allpass: a rest of 100.3 gives
        // length 99 and fraction 1.3.
        var length = (int)(rest - 0.5);
        var fraction = rest - length;
        // With this coefficient the allpass has a phase delay of fraction samples at the
        // fundamental. A fraction of 1 gives 0, a plain delay of one sample.
        var trim = Math.Sin((1 - fraction) * turn / 2) / Math.Sin((1 + fraction) * turn / 2);
        var loss = Complex.Abs(Loss(Complex.FromPolarCoordinates(1, turn)));
        // In Ring seconds the wave makes Ring * Frequency rounds, so this factor leaves a
        // thousandth of it, -60 dB. Dividing by loss makes up for what the loss filter already
        // takes at the fundamental.
        var gain = Math.Pow(10, -3 / (pluck.Ring * pluck.Frequency)) / loss;

        var line = Excitation(length, pluck);
        var samples = Sound.Silence(pluck.Seconds);
        double lossMemory = 0;
        var first = new AllPassFilter(StiffnessFilter);
        var second = new AllPassFilter(StiffnessFilter);
        var last = new AllPassFilter(trim);
        for (var i = 0; i < samples.Length; i++)
        {
            var wave = line[i % length];
            samples[i] = (float)wave;
            var lost = gain * ((1 - LossFilter) * wave + LossFilter * lossMemory);
            lossMemory = wave;
            line[i % length] = last.Next(second.Next(first.Next(lost)));
        }
        return InstrumentBody.Resonate(samples);
    }

    private static double[] Excitation(int length, Pluck pluck)
    {
        var random = new Random(pluck.Seed);
        var burst = new double[length];
        double soft = 0;
        for (var i = 0; i < length; i++)
            burst[i] = soft += pluck.Hardness * (random.NextDouble() * 2 - 1 - soft);
        // At least 1, because a shift of 0 would subtract the burst from itself and leave silence.
        var comb = Math.Max(1, (int)(pluck.Position * length));
        var line = new double[length];
        for (var i = 0; i < length; i++)
            line[i] = burst[i] - burst[(i + comb) % length];
        return line;
    }

    private static Complex Loss(Complex z) => 1 - LossFilter + LossFilter / z;

    private static Complex AllPass(Complex z, double coefficient) => (coefficient + 1 / z) / (1 + coefficient / z);

    private static double Delay(Func<Complex, Complex> filter, double turn) =>
        -filter(Complex.FromPolarCoordinates(1, turn)).Phase / turn;

    private struct AllPassFilter(double coefficient)
    {
        private double _input, _output;

        public double Next(double value)
        {
            _output = coefficient * (value - _output) + _input;
            _input = value;
            return _output;
        }
    }
}
