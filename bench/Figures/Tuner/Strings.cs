/*
 * Plucks simulated strings slightly out of tune and prints, for each kind of pluck in each place,
 * how many are reported as tuned and how fast the needle reacts. A kind makes the samples, a place
 * then sets their level and may add noise or reverb, and the private Print runs the result through
 * a listener for each tuning.
 */
using Support.Sounds;

namespace Figures;

/// <summary>Measures how soon strings are reported as tuned, and how often wrong ones are.</summary>
internal static class Strings
{
    private static readonly (string Name, int[] Notes)[] Tunings =
    [
        ("standard", [69, 64, 60, 67]), ("low G", [69, 64, 60, 55]), ("D", [71, 66, 62, 69]),
        ("baritone", [64, 59, 55, 50]),
    ];

    private static readonly (string Name, Func<Pluck, float[]> Play)[] Kinds =
    [
        ("nail", WaveguideString.Play),
        ("fingertip", pluck => WaveguideString.Play(pluck with { Hardness = 0.12 })),
        ("partials", AdditiveString.Play),
        ("hard", HardPluck.Play),
        ("short", pluck => AdditiveString.Play(pluck with { Thump = 0.3, Ring = 2 })),
        (
            "weak base",
            pluck => AdditiveString.Play(pluck with { Fundamental = 0.05, Position = 0.13, Stiffness = 8e-5 })),
    ];

    private static readonly (string Name, Func<float[], int, float[]> Place)[] Places =
    [
        ("clean", (pluck, _) => pluck.WithStruckLevel(0.1)),
        ("soft", (pluck, seed) => pluck.WithStruckLevel(0.008).MixedWith(Noise.Pink(2, 2e-4, seed))),
        ("room", (pluck, seed) => RoomReverb.Apply(pluck.WithStruckLevel(0.05)).MixedWith(Noise.Pink(2, 0.002, seed))),
    ];

    public static void Print()
    {
        Console.WriteLine(
            "Strings of four tunings       2 cents off: in tune    after   worst"
            + "    8 cents off: in tune    needle   worst");
        foreach (var (place, put) in Places)
        {
            foreach (var (kind, play) in Kinds)
                Print($"{kind}, {place}", pluck => put(play(pluck), pluck.Seed));
        }
    }

    /// <summary>
    /// Prints one row from 4 tunings * 4 strings * 4 offsets. Seeds run from 1 to 64 in each row,
    /// so rows differ by sound and not by chance.
    /// </summary>
    private static void Print(string name, Func<Pluck, float[]> play)
    {
        List<double> good = [], moved = [];
        int all = 0, bad = 0, seed = 0;
        foreach (var (_, notes) in Tunings)
        {
            using Listener listener = new(notes);
            for (var i = 0; i < notes.Length; i++)
            {
                foreach (var cents in (int[])[-2, 2, -8, 8])
                {
                    var isGood = Math.Abs(cents) == 2;
                    // The tuner's string index runs opposite to the notes: notes[0] is string 3.
                    listener.Mean(notes.Length - 1 - i);
                    // An offset of -8 cents on note 69 is played as 68.92. Wrong strings sound for
                    // two seconds, which gives the tuner longer to report them by mistake.
                    listener.Hear(
                        play(new() { Note = notes[i] + cents / 100.0, Seconds = isGood ? 1 : 2, Seed = ++seed }));
                    if (!isGood)
                        bad += listener.InTuneAfter is null ? 0 : 1;
                    else if (listener.InTuneAfter is { } time)
                        good.Add(time);
                    // Counts only the plucks 2 cents off. There are as many 8 cents off, 32 each,
                    // so the row uses it for both.
                    all += isGood ? 1 : 0;
                    listener.Hear(play(new() { Note = notes[i] - 0.3, Seconds = 0.4, Seed = seed }));
                    // A needle that never moved counts as infinity, so it sorts last and shows as
                    // the worst.
                    moved.Add(listener.NeedleAfter ?? double.PositiveInfinity);
                }
            }
        }

        good.Sort();
        moved.Sort();
        Console.WriteLine(
            $"{name,-28} {good.Count,12} of {all,-4} {Middle(good) * 1000,8:F0} ms {good.LastOrDefault() * 1000,4:F0}"
            + $" ms {bad,17} of {all,-4} {Middle(moved) * 1000,9:F0} ms {moved[^1] * 1000,4:F0} ms");
    }

    /// <summary>
    /// Takes the upper of two middle values; an empty list gives NaN, as when no string was
    /// reported.
    /// </summary>
    private static double Middle(List<double> sorted) => sorted.Count > 0 ? sorted[sorted.Count / 2] : double.NaN;
}
