using System.Numerics;

namespace Cairnel.Analysis;

/// <summary>Tells which harmonics of the mains frequency are hum. Hum keeps its level and phase for seconds. A string
/// that has the frequency of a harmonic fades, and begins with another phase at each strum.</summary>
internal sealed class HumHarmonics
{
    /// <summary>The number of blocks that are compared, about ten seconds.</summary>
    private const int MaxBlocks = 80;
    /// <summary>The number of blocks after which hum can be told from noise.</summary>
    private const int MinBlocks = 3;

    /// <summary>The minimum power of a harmonic that may be hum, relative to the variance of its median.</summary>
    private const double LikelyRatio = 9;
    /// <summary>The minimum power of a harmonic that is certainly hum. Among thirty harmonics, strings often make some
    /// likely, but hardly ever one certain.</summary>
    private const double CertainRatio = 27;

    /// <summary>The maximum change of hum, in dB per block. Strings fade by more.</summary>
    private const double MaxChangeDecibels = 0.5;

    /// <summary>The minimum number of harmonics in a hum. At first they have to be certain.</summary>
    private const int MinHarmonics = 4;

    /// <summary>The number of blocks after which it is known that the hum has stopped.</summary>
    private const int BlocksToStop = 10;

    /// <summary>The maximum phase error of the fundamental that is measured, in radians.</summary>
    private const double MaxPhaseError = 0.3;

    /// <summary>How much other sounds lower the certainty of the phase, relative to the hum.</summary>
    private const double OtherWeight = 10;

    private readonly float[] _wave;

    /// <summary>A period of each harmonic, as cosine and sine.</summary>
    private readonly (float[] Cosine, float[] Sine)[] _tones;

    /// <summary>The amplitudes of the harmonics in the latest blocks.</summary>
    private readonly Complex[][] _blocks;
    /// <summary>The power of the whole signal in these blocks.</summary>
    private readonly double[] _powers = new double[MaxBlocks];

    /// <summary>The quieter half of the blocks, the latest first. Hum is learned from them, between the
    /// strums.</summary>
    private readonly List<Complex[]> _quietBlocks = [];

    /// <summary>The median amplitude of each harmonic.</summary>
    private readonly Complex[] _medians;

    /// <summary>The power of each harmonic, relative to the variance of its median; 0 if its level changes.</summary>
    private readonly double[] _ratios;
    private bool _isHumming;
    private int _nextBlock;
    private int _blockCount;

    public HumHarmonics(int period, int harmonics)
    {
        _wave = new float[period];
        _tones = [.. Enumerable.Range(1, harmonics).Select(harmonic => CreateTone(harmonic, period))];
        _blocks = [.. Enumerable.Range(0, MaxBlocks).Select(_ => new Complex[harmonics])];
        _medians = new Complex[harmonics];
        _ratios = new double[harmonics];
    }

    /// <summary>One period of the hum; silent if there is none.</summary>
    public ReadOnlySpan<float> Wave => _wave;

    /// <summary>Learns from a block, which is a few periods of the mains frequency.</summary>
    /// <param name="periodSum">The samples of all periods in the block, added up.</param>
    /// <param name="periods">The number of periods in the block.</param>
    /// <param name="power">The power of the signal in the block.</param>
    /// <returns>The samples by which the hum is later than before, and how little else sounds, from 0 to 1.</returns>
    public (double Delay, double Certainty) AddBlock(ReadOnlySpan<float> periodSum, int periods, double power)
    {
        var block = _blocks[_nextBlock];
        var scale = 2.0 / (periods * periodSum.Length);
        for (var i = 0; i < block.Length; i++)
        {
            block[i] = new Complex(
                scale * VectorMath.Dot(periodSum, _tones[i].Cosine), scale * VectorMath.Dot(periodSum, _tones[i].Sine));
        }

        var (phaseError, certainty) = FindPhaseError(block);
        for (var i = 0; i < block.Length; i++)
            block[i] *= Complex.FromPolarCoordinates(1, -(i + 1) * phaseError);
        _powers[_nextBlock] = power;
        _nextBlock = (_nextBlock + 1) % MaxBlocks;
        _blockCount = Math.Min(_blockCount + 1, MaxBlocks);
        // Leaves out the blocks in which it still hummed.
        if (HasStopped())
            _blockCount = BlocksToStop;
        FindQuietBlocks();
        FindHum();
        return (phaseError / (2 * Math.PI) * periodSum.Length, certainty);
    }

    private static (float[] Cosine, float[] Sine) CreateTone(int harmonic, int period)
    {
        var cosine = new float[period];
        var sine = new float[period];
        for (var i = 0; i < period; i++)
            (sine[i], cosine[i]) = MathF.SinCos(2 * MathF.PI * (harmonic * i % period) / period);
        return (cosine, sine);
    }

    private static double Power(Complex amplitude) =>
        amplitude.Real * amplitude.Real + amplitude.Imaginary * amplitude.Imaginary;

    private static double Median(Span<double> values)
    {
        values.Sort();
        return (values[(values.Length - 1) / 2] + values[values.Length / 2]) / 2;
    }

    /// <summary>Returns the index of a block by its age; 0 is the latest.</summary>
    private int IndexOf(int age) => (_nextBlock - 1 - age + MaxBlocks) % MaxBlocks;

    /// <summary>Finds by how much the phase of the fundamental differs from the blocks before, in radians, and how
    /// little else sounds, from 0 to 1. Harmonics at which a string sounds count little.</summary>
    private (double Error, double Certainty) FindPhaseError(Complex[] block)
    {
        double error = 0, weights = PeakList.SilentPower;
        double humPower = 0, otherPower = PeakList.SilentPower;
        for (var i = 0; i < block.Length; i++)
        {
            var power = Power(_medians[i]);
            if (power == 0 || _blockCount >= MinBlocks && _ratios[i] < LikelyRatio)
                continue;
            // A phase error alone doesn't change the level.
            var levelError = block[i].Magnitude - _medians[i].Magnitude;
            humPower += power;
            otherPower += levelError * levelError;
            var weight = (i + 1) / (Power(block[i] - _medians[i]) + 0.01 * power);
            error += weight * (block[i] * Complex.Conjugate(_medians[i])).Imaginary;
            weights += weight * (i + 1) * power;
        }

        var certainty = humPower / (humPower + OtherWeight * otherPower);
        return (Math.Clamp(error / weights, -MaxPhaseError, MaxPhaseError), certainty);
    }

    /// <summary>Whether the hum has stopped: then removing it has added power to the latest blocks.</summary>
    private bool HasStopped()
    {
        if (_blockCount <= BlocksToStop)
            return false;
        var removed = 0.0;
        for (var i = 0; i < _medians.Length; i++)
        {
            for (var age = 0; _ratios[i] > LikelyRatio && age < BlocksToStop; age++)
            {
                var amplitude = _blocks[IndexOf(age)][i];
                removed += Power(amplitude) - Power(amplitude - _medians[i]);
            }
        }

        return removed < 0;
    }

    private void FindQuietBlocks()
    {
        Span<double> powers = stackalloc double[_blockCount];
        for (var age = 0; age < _blockCount; age++)
            powers[age] = _powers[IndexOf(age)];
        var maxPower = _blockCount < 2 * MinBlocks ? double.MaxValue : Median(powers);
        _quietBlocks.Clear();
        for (var age = 0; age < _blockCount; age++)
        {
            if (_powers[IndexOf(age)] <= maxPower)
                _quietBlocks.Add(_blocks[IndexOf(age)]);
        }
    }

    private void FindHum()
    {
        for (var i = 0; i < _medians.Length; i++)
            _ratios[i] = FindRatio(i);
        var minRatio = _isHumming ? LikelyRatio : CertainRatio;
        _isHumming = _ratios.Count(ratio => ratio > minRatio) >= MinHarmonics;
        Array.Clear(_wave);
        if (!_isHumming)
            return;
        for (var i = 0; i < _medians.Length; i++)
        {
            if (_ratios[i] < LikelyRatio)
                continue;
            VectorMath.AddScaled(_wave, _tones[i].Cosine, (float)_medians[i].Real);
            VectorMath.AddScaled(_wave, _tones[i].Sine, (float)_medians[i].Imaginary);
        }
    }

    /// <summary>Updates the median of a harmonic, and returns its power relative to the variance, or 0 if the level
    /// changes.</summary>
    private double FindRatio(int harmonic)
    {
        var count = _quietBlocks.Count;
        Span<double> values = stackalloc double[count];
        for (var i = 0; i < count; i++)
            values[i] = _quietBlocks[i][harmonic].Real;
        var real = Median(values);
        for (var i = 0; i < count; i++)
            values[i] = _quietBlocks[i][harmonic].Imaginary;
        var median = new Complex(real, Median(values));
        _medians[harmonic] = median;
        if (count < MinBlocks)
            return 0;
        for (var i = 0; i < count; i++)
            values[i] = Power(_quietBlocks[i][harmonic] - median);
        var ratio = Power(median) * count / (Median(values) + double.Epsilon);
        return ratio > LikelyRatio && IsSteady(harmonic, values[..(count / 2)]) ? ratio : 0;
    }

    /// <summary>Whether a harmonic is about as loud in the newer half of the blocks as in the older one. The change may
    /// grow with the distance between these halves.</summary>
    /// <param name="harmonic">The index of the harmonic.</param>
    /// <param name="values">Memory for half of the blocks.</param>
    private bool IsSteady(int harmonic, Span<double> values)
    {
        var median = Complex.Conjugate(_medians[harmonic]);
        for (var i = 0; i < values.Length; i++)
            values[i] = (_quietBlocks[i][harmonic] * median).Real;
        var newer = Median(values);
        for (var i = 0; i < values.Length; i++)
            values[i] = (_quietBlocks[^(i + 1)][harmonic] * median).Real;
        var older = Median(values);
        return newer > 0 && older > 0
            && Math.Abs(20 * Math.Log10(newer / older)) < MaxChangeDecibels * values.Length;
    }
}
