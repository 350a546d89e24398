/*
 * Crosses the open strings with six detunings into one array of notes, then builds a
 * TuningAccuracy for each pair of surroundings and string kind and prints its results as a row.
 * The rows share that array, so they differ in nothing but place and kind.
 */
using Support.Measures;

namespace Figures;

/// <summary>Measures the pitch detection for the open strings of all tunings, from 40 cents flat to 20 cents
/// sharp.</summary>
internal static class OpenStringAccuracy
{
    private static readonly int[] Detunings = [-40, -27, -13, 0, 7, 20];

    public static void Print()
    {
        Console.WriteLine("Open strings           error in cents    wrong     first reading      shown       share");
        Console.WriteLine("                      median 95 of 100   notes    median   worst    mean  worst   worst");
        // Notes count in semitones, so cents are divided by 100: note 60 at -40 cents becomes
        // 59.6. The divisor must stay a double, since whole division would turn each of these
        // detunings into 0.
        var notes = (from note in TuningAccuracy.OpenStrings from cents in Detunings select note + cents / 100.0)
            .ToArray();
        foreach (var place in TuningAccuracy.Surroundings.Keys)
        {
            foreach (var kind in TuningAccuracy.StringKinds.Keys)
            {
                var heard = new TuningAccuracy(kind, place, notes);
                Console.WriteLine($"{place,-8} {kind,-10} " +
                    $"{heard.MedianError,8:F2} {heard.Error95,9:F2} {heard.WrongNoteCount,7} " +
                    $"{heard.MedianFirstSeconds * 1000,6:F0} ms {heard.MaxFirstSeconds * 1000,5:F0} ms " +
                    $"{heard.AverageShownShare,6:P0} {heard.MinShownShare,7:P0} {heard.MinEarlyEnergyShare,8:F2}");
            }
        }
    }
}
