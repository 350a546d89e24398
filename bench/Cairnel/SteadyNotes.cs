/*
 * Prints how much of a note is reported in sounds that contain none, so lower figures are better.
 * `Print` makes each sound of the table with eight seeds, passes it through `Moment.Listen` and
 * `Steadiness`, and sums up the results in one row. `PrintFile` takes the same path for a
 * recording.
 */
using System.Buffers.Binary;
using Cairnel.Tests.Measures;
using Cairnel.Tests.Sounds;

namespace Cairnel.Figures;

/// <summary>How long a note stands in sounds that have none.</summary>
internal static class SteadyNotes
{
    /// <summary>
    /// The functions take only the seed, so a row can be repeated with other random sounds. The hum
    /// that begins has 2 s of silence and 8 s of hum, to last as long as the others.
    /// </summary>
    private static readonly (string Name, Func<int, float[]> Make)[] s_sounds =
    [
        ("white noise", seed => Noise.White(10, 0.03, seed)),
        ("pink noise", seed => Noise.Pink(10, 0.03, seed)),
        ("quiet room", seed => Noise.Pink(10, 0.0007, seed)),
        ("claps", seed => Noise.Claps(10, 0.03, seed)),
        ("hum, 50 Hz", seed => Noise.Hum(10, 0.02, 50, seed)),
        ("hum, 60 Hz", seed => Noise.Hum(10, 0.02, 60, seed)),
        ("hum and noise", seed => Noise.Hum(10, 0.01, 50, seed).With(Noise.Pink(10, 0.002, seed))),
        ("hum that begins", seed => Sound.Silence(2).Then(Noise.Hum(8, 0.02, 50, seed))),
        ("low voice", seed => Speech.Talk(10, 0.05, 110, seed)),
        ("high voice", seed => Speech.Talk(10, 0.05, 210, seed)),
        ("child, in a room", seed => Room.Reverberate(Speech.Talk(10, 0.05, 300, seed))),
    ];

    public static void Print()
    {
        Console.WriteLine("\nSounds without a note       shown   longest   loudest");
        foreach (var (name, make) in s_sounds)
        {
            // The results may arrive in any order, which doesn't matter because the row holds only
            // an average and maxima.
            var heard = Enumerable.Range(1, 8).AsParallel().WithDegreeOfParallelism(4)
                .Select(seed => new Steadiness(Moment.Listen(make(seed)))).ToArray();
            Print(name, heard);
        }
    }

    /// <summary>The same for a recording: 16 bits, one channel, at the rate of the library.</summary>
    public static void PrintFile(string path)
    {
        // Skips 44 bytes, the length of a plain WAV header, without reading them, so the samples
        // must start right there. A shorter file makes `AsSpan` throw.
        var bytes = File.ReadAllBytes(path).AsSpan(44);
        var sound = new float[bytes.Length / 2];
        // Dividing by 32768 maps the samples to -1 up to just below 1: 16384 becomes 0.5.
        for (var i = 0; i < sound.Length; i++)
            sound[i] = BinaryPrimitives.ReadInt16LittleEndian(bytes[(2 * i)..]) / 32768f;
        Print(Path.GetFileName(path), new Steadiness(Moment.Listen(sound)));
    }

    /// <summary>
    /// The share is averaged over the seeds, while the other two columns show the worst of them. At
    /// least one result is needed, as `Average` throws on none.
    /// </summary>
    private static void Print(string name, params Steadiness[] heard) =>
        Console.WriteLine($"{name,-26} {heard.Average(h => h.Shown),6:P1} {heard.Max(h => h.Longest) * 1000,6:F0} ms " +
            $"{heard.Max(h => h.Loudest),9:F0}");
}
