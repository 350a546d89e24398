/*
 * Prints the share, longest duration and energy of notes reported in sounds without a pitch, where
 * any note is a mistake. Generated sounds and recordings both pass through `PitchReading.Listen`
 * and `NoteSteadiness` before the private `Print` writes a row.
 */
using System.Buffers.Binary;
using Support.Measures;
using Support.Sounds;

namespace Figures;

/// <summary>Measures how long notes are reported in sounds without a pitch.</summary>
internal static class FalseNotes
{
    public static void Print()
    {
        Console.WriteLine("\nSounds without a note       shown   longest   loudest");
        foreach (var (name, make) in PitchlessSounds.Sounds)
        {
            // Eight seeds make the figures depend less on one random sound. Their order is not
            // kept, nor needed for an average and maxima.
            var heard = Enumerable.Range(1, 8).AsParallel().WithDegreeOfParallelism(4)
                .Select(seed => new NoteSteadiness(PitchReading.Listen(make(seed)))).ToArray();
            Print(name, heard);
        }
    }

    /// <summary>Measures a 16-bit mono recording with the library's sample rate.</summary>
    public static void PrintFile(string path)
    {
        // The samples must begin after exactly 44 bytes, as in a plain WAV file; the header itself
        // is not checked.
        var bytes = File.ReadAllBytes(path).AsSpan(44);
        // Two bytes make a sample, and an odd last byte is dropped.
        var sound = new float[bytes.Length / 2];
        for (var i = 0; i < sound.Length; i++)
            sound[i] = BinaryPrimitives.ReadInt16LittleEndian(bytes[(2 * i)..]) / 32768f;
        Print(Path.GetFileName(path), new NoteSteadiness(PitchReading.Listen(sound)));
    }

    private static void Print(string name, params NoteSteadiness[] heard) =>
        Console.WriteLine($"{name,-26} {heard.Average(h => h.ShownShare),6:P1} {heard.Max(h => h.LongestNoteSeconds) * 1000,6:F0} ms " +
            $"{heard.Max(h => h.MaxEnergy),9:F0}");
}
