using System.Numerics;
using System.Runtime.InteropServices;

namespace Cairnel.Analysis;

/// <summary>
/// Measures a string whose pitch is roughly known to a fraction of a cent: each partial is turned back by its expected
/// frequency, and what still turns is the error. The longer a string has sounded, the longer the look at it.
/// </summary>
internal sealed class PartialMeter
{
    public const int BlockLength = 128;
    public const int Blocks = 64;
    private const int MostPartials = 8;
    private const float HighestFrequency = 4500;

    private readonly float _rate;
    private readonly float[] _cosine = new float[BlockLength], _sine = new float[BlockLength];
    private readonly Complex[][] _turns = new Complex[MostPartials][];
    private readonly float[] _energy = new float[Blocks];
    private readonly float[][] _windows = new float[Blocks / 2 + 1][];

    public PartialMeter(float rate)
    {
        _rate = rate;
        for (var i = 0; i < MostPartials; i++)
            _turns[i] = new Complex[Blocks];
        for (var i = 1; i < _windows.Length; i++)
            _windows[i] = Window.Hann(i);
    }

    public static int Samples => Blocks * BlockLength;

    /// <param name="history">What was heard.</param>
    /// <param name="expected">The pitch to start from, at most a third of a semitone off.</param>
    public Reading Measure(SignalHistory history, in Reading expected)
    {
        var samples = history.Latest(Samples);
        var partials = Math.Clamp((int)(HighestFrequency / expected.Frequency), 1, MostPartials);
        for (var n = 1; n <= partials; n++)
            TurnBack(samples, expected.Partial(n), _turns[n - 1]);
        for (var block = 0; block < Blocks; block++)
        {
            var energy = 0f;
            foreach (var sample in samples.Slice(block * BlockLength, BlockLength))
                energy += sample * sample;
            _energy[block] = energy / BlockLength;
        }
        var length = SinceOnset(partials) & ~3;
        while (true)
        {
            var reading = Fit(expected, partials, length);
            if (length <= 16 || reading.Drift < 6)
                return reading;
            length = Math.Max(16, (length / 2) & ~3);
        }
    }

    /// <summary>Sums each block of samples against a wave of the given frequency.</summary>
    private void TurnBack(ReadOnlySpan<float> samples, double frequency, Complex[] turns)
    {
        var angle = -2 * Math.PI * frequency / _rate;
        var step = Complex.FromPolarCoordinates(1, angle);
        var wave = Complex.One;
        for (var i = 0; i < BlockLength; i++, wave *= step)
            (_cosine[i], _sine[i]) = ((float)wave.Real, (float)wave.Imaginary);
        var cosine = MemoryMarshal.Cast<float, Vector<float>>(_cosine);
        var sine = MemoryMarshal.Cast<float, Vector<float>>(_sine);
        var start = Complex.One;
        for (var block = 0; block < Blocks; block++, start *= wave)
        {
            var heard = MemoryMarshal.Cast<float, Vector<float>>(samples.Slice(block * BlockLength, BlockLength));
            Vector<float> real = default, imaginary = default;
            for (var i = 0; i < heard.Length; i++)
            {
                real += heard[i] * cosine[i];
                imaginary += heard[i] * sine[i];
            }
            turns[block] = new Complex(Vector.Sum(real), Vector.Sum(imaginary)) * start;
        }
    }

    /// <summary>How many blocks have passed since the string was last struck.</summary>
    private int SinceOnset(int partials)
    {
        const int smooth = 4;
        Span<double> level = stackalloc double[Blocks - smooth + 1];
        for (var block = 0; block < level.Length; block++)
        {
            for (var n = 0; n < partials; n++)
            {
                var sum = Complex.Zero;
                for (var i = 0; i < smooth; i++)
                    sum += _turns[n][block + i];
                level[block] += sum.Real * sum.Real + sum.Imaginary * sum.Imaginary;
            }
        }
        for (var block = level.Length - 1; block >= smooth; block--)
        {
            if (level[block] > 3 * level[block - smooth])
                return Math.Clamp(Blocks - block, 12, Blocks);
        }
        return Blocks;
    }

    private Reading Fit(in Reading expected, int partials, int length)
    {
        var span = length / 2;
        var quarter = length / 4;
        var window = _windows[span];
        float weight = 0, total = 0;
        for (var i = 0; i < span; i++)
        {
            weight += window[i];
            total += window[i] * _energy[Blocks - span + i];
        }
        total /= weight;

        Span<double> cents = stackalloc double[partials], power = stackalloc double[partials], drift = stackalloc double[partials];
        double tones = 0;
        for (var n = 0; n < partials; n++)
        {
            var first = Sum(_turns[n], Blocks - 2 * span, window);
            var second = Sum(_turns[n], Blocks - 2 * span + quarter, window);
            var third = Sum(_turns[n], Blocks - span, window);
            var early = (second * Complex.Conjugate(first)).Phase;
            var late = (third * Complex.Conjugate(second)).Phase;
            var toHertz = _rate / (2 * Math.PI * BlockLength);
            var toCents = 1200 / Math.Log(2) / expected.Partial(n + 1);
            cents[n] = (early + late) * toHertz / span * toCents;
            drift[n] = (late - early) * toHertz / quarter * toCents;
            var amplitude = 2 * third.Magnitude / (weight * BlockLength);
            power[n] = amplitude * amplitude / 2;
            tones += power[n];
        }

        // The power between the partials tells how far noise may have turned them.
        var noise = Math.Max(total - tones, total * 1e-5) / (_rate / 2) + 1e-16;
        double a = 0, b = 0, c = 0, d = 0, e = 0, drifts = 0, weights = 0;
        for (var n = 1; n <= partials; n++)
        {
            var seconds = span * BlockLength / _rate;
            var ratio = power[n - 1] / (noise * 1.5 / seconds);
            var hertz = Math.Sqrt(1 / ratio) / (2 * Math.PI * seconds);
            var error = hertz * 1731 / expected.Partial(n);
            var own = 0.1 + 0.2 * n;
            var w = 1 / (error * error + own * own);
            var stretch = n * n - 1;
            a += w;
            b += w * stretch;
            c += w * stretch * stretch;
            d += w * cents[n - 1];
            e += w * stretch * cents[n - 1];
            drifts += w * drift[n - 1];
            weights += w;
        }
        // Strings differ little in stiffness; without a prior one false partial would bend the whole row.
        const double known = 1 / (0.03 * 0.03);
        var offset = 866 * (expected.Stiffness - 4e-5);
        c += known;
        e -= known * offset;
        var determinant = a * c - b * b;
        var pitch = (d * c - b * e) / determinant;
        var bend = (a * e - b * d) / determinant;
        return new Reading
        {
            Frequency = expected.Frequency * Math.Pow(2, pitch / 1200),
            Stiffness = Math.Clamp(expected.Stiffness + bend / 866, 0, 3e-4),
            Drift = Math.Abs(drifts / weights),
            Uncertainty = Math.Sqrt(1 / weights),
            Power = tones,
            Total = total,
            Length = length,
        };
    }

    private static Complex Sum(Complex[] turns, int start, float[] window)
    {
        var sum = Complex.Zero;
        for (var i = 0; i < window.Length; i++)
            sum += turns[start + i] * window[i];
        return sum;
    }
}
