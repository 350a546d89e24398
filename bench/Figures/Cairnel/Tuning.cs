/*
 * Prints one row for each place and string kind, with every detuned open string measured together
 * by a single TuningFigures.
 */
using Support.Measures;

namespace Figures;

/// <summary>How well every open string of the four tunings is heard, from 40 cents flat to 20 sharp.</summary>
internal static class Tuning
{
    private static readonly int[] Detunings = [-40, -27, -13, 0, 7, 20];

    public static void Print()
    {
        Console.WriteLine("Open strings           error in cents    wrong     first reading      shown       share");
        Console.WriteLine("                      median 95 of 100   notes    median   worst    mean  worst   worst");
        // Notes count semitones, so cents are divided by 100: note 60 at -40 cents becomes 59.6.
        // The divisor must stay a double, because integer division would turn all these detunings
        // into 0.
        var notes = (from note in TuningFigures.OpenStrings from cents in Detunings select note + cents / 100.0)
            .ToArray();
        foreach (var place in TuningFigures.Places.Keys)
        {
            foreach (var kind in TuningFigures.Strings.Keys)
            {
                var heard = new TuningFigures(kind, place, notes);
                // The two first-reading times are multiplied by 1000 to be shown in milliseconds.
                Console.WriteLine($"{place,-8} {kind,-10} " +
                    $"{heard.MedianError,8:F2} {heard.MostErrors,9:F2} {heard.WrongNotes,7} " +
                    $"{heard.MedianFirst * 1000,6:F0} ms {heard.LastFirst * 1000,5:F0} ms " +
                    $"{heard.Shown,6:P0} {heard.LeastShown,7:P0} {heard.LeastShare,8:F2}");
            }
        }
    }
}
