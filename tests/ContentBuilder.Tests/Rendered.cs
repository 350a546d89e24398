using System.Globalization;
using System.Numerics;
using Cairnel;
using NVorbis;

namespace ContentBuilder.Tests;

/// <summary>Reads the rendered sounds, and measures them.</summary>
internal static class Rendered
{
    private const int Hop = 512;

    /// <summary>Returns the channels of a rendered file, up to this time in seconds.</summary>
    public static float[][] Recording(string path, double end = double.PositiveInfinity) =>
        Trial.Unpack(File.ReadAllBytes(PathOf(path)), end);

    /// <summary>Returns the numbers of a tag in the file.</summary>
    public static double[] Remark(string path, string name)
    {
        using VorbisReader file = new(PathOf(path));
        return [.. file.Tags.GetTagSingle(name).Split(' ').Select(static figure =>
            double.Parse(figure, CultureInfo.InvariantCulture))];
    }

    /// <summary>Returns one of the single sounds.</summary>
    public static float[] Sound(string path) => Assert.Single(Recording($"sounds/{path}.wav"));

    /// <summary>Checks that the transition from the end to the beginning is as smooth as the rest.</summary>
    public static void AssertLoopsSmoothly(float[] sound)
    {
        float[] around = [.. sound[^20..], .. sound[..20]];
        double[] bends =
            [.. Enumerable.Range(1, 38).Select(i => Math.Abs(around[i - 1] - 2.0 * around[i] + around[i + 1]))];
        Assert.InRange(bends[18..20].Max(), 0, 0.01 + 1.5 * bends[..15].Concat(bends[24..]).Max());
    }

    /// <summary>Returns the difference of a sound from a note in cents, by the phase of its fundamental.</summary>
    public static double CentsOff(float[] sound, double note, double from = 0.3, double seconds = 0.4)
    {
        var frequency = Track.Frequency(note);
        var turn = Phase(from + seconds) / Phase(from);
        return 1200 * Math.Log2(1 + turn.Phase / (2 * Math.PI * seconds) / frequency);

        Complex Phase(double second)
        {
            Complex sum = 0;
            var start = (int)(second * Track.Rate);
            const int length = Track.Rate / 10;
            for (var i = 0; i < length; i++)
            {
                var window = 1 - Math.Cos(2 * Math.PI * i / length);
                sum += Complex.FromPolarCoordinates(window * sound[start + i],
                    -2 * Math.PI * frequency * (start + i) / Track.Rate);
            }

            return sum;
        }
    }

    /// <summary>Returns the notes that the tuner reads, with −1 for none.</summary>
    public static List<float> ReadPitches(float[] sound)
    {
        PitchClassifier classifier = new(Hop);
        List<float> notes = [];
        for (var start = 0; start + Hop <= sound.Length; start += Hop)
        {
            classifier.Process(sound.AsSpan(start, Hop));
            notes.Add(classifier.Get(Parameter.F0));
        }

        return notes;
    }

    public static string PathOf(string path) => Path.Combine(AppContext.BaseDirectory, "content", path);
}
