/*
 * Prints how exactly and how soon plucked strings are recognised. Every kind of string in
 * `s_strings` is combined with every place in `s_places`, which makes 20 rows. For each row,
 * `Print` plays all notes in all detunings, adds the background and lets `StringTrial` judge the
 * result. The rows then show medians and averages beside the worst trials.
 */
using Cairnel.Tests.Measures;
using Cairnel.Tests.Sounds;

namespace Cairnel.Figures;

/// <summary>How well every open string of the four tunings is heard.</summary>
internal static class Tuning
{
    /// <summary>
    /// In semitones, so that a detuning in cents is added as a hundredth.
    /// </summary>
    private static readonly int[] s_openStrings = [50, 55, 59, 60, 62, 64, 66, 67, 69, 71];
    private static readonly int[] s_detunings = [-40, -27, -13, 0, 7, 20];

    private static readonly (string Name, Func<Pluck, float[]> Play)[] s_strings =
    [
        ("loop", LoopString.Play),
        ("partials", PartialString.Play),
        ("weak base", pluck => PartialString.Play(pluck with { Fundamental = 0.05, Position = 0.13, Stiffness = 8e-5 })),
        ("no base", pluck => PartialString.Play(pluck with { Fundamental = 0, Position = 0.3 })),
        ("at middle", pluck => PartialString.Play(pluck with { Position = 0.48, Ring = 2.5 })),
    ];

    /// <summary>
    /// Pluck and background stay separate, because `StringTrial` takes them as two arguments. The
    /// number given to `Struck` sets how strong the pluck is against the noise.
    /// </summary>
    private static readonly (string Name, Func<float[], int, (float[], float[])> Place)[] s_places =
    [
        ("clean", (pluck, seed) => (pluck.Struck(0.1), Noise.White(2.5, 1e-5, seed))),
        ("soft", (pluck, seed) => (pluck.Struck(0.008), Noise.Pink(2.5, 2e-4, seed))),
        ("room", (pluck, seed) => (Room.Reverberate(pluck.Struck(0.05)), Noise.Pink(2.5, 0.005, seed))),
        ("hiss", (pluck, seed) => (Room.Reverberate(pluck.Struck(0.05)), Noise.White(2.5, 0.005, seed))),
    ];

    public static void Print()
    {
        Console.WriteLine("Open strings, 40 cents flat to 20 sharp");
        Console.WriteLine("string     place  median  95 of 100  beyond 50 c  first (worst)   shown (worst)  share");
        foreach (var (place, put) in s_places)
        {
            foreach (var (name, play) in s_strings)
            {
                // Ten notes in six detunings make 60 trials; note 60 at 40 cents flat is 59.6.
                // `AsOrdered` ties the index to the position in the query, so a note gets the same
                // seed, and with it the same sound, in every run.
                var trials = (from note in s_openStrings from cents in s_detunings select note + cents / 100.0)
                    .AsParallel().AsOrdered().WithDegreeOfParallelism(4).Select((note, seed) =>
                    {
                        var (pluck, background) = put(play(new Pluck { Note = note, Seed = seed }), seed);
                        return (note, Trial: new StringTrial(note, pluck, background));
                    }).ToArray();
                // Pools the errors of all trials, without their sign. Sorting is what makes the
                // picks by index below a median and a percentile: of 200 errors, the 95 % mark is
                // at index 190. The multiplication has to come before the integer division.
                var errors = trials.SelectMany(trial => trial.Trial.Errors).Select(Math.Abs).Order().ToArray();
                var first = trials.Select(t => t.Trial.First * 1000).Order().ToArray();
                // The last two numbers are the notes of the slowest first recognition and of the
                // lowest share shown, to tell which trial to look at.
                Console.WriteLine($"{name,-10} {place,-6} {errors[errors.Length / 2],6:F2} {errors[errors.Length * 95 / 100],10:F2} " +
                    $"{errors.Count(e => e > 50),12} {first[first.Length / 2],6:F0} ({first[^1]:F0}) ms " +
                    $"{trials.Average(t => t.Trial.Shown),7:P1} ({trials.Min(t => t.Trial.Shown):P0}) {trials.Min(t => t.Trial.EarlyShare),6:F2}" +
                    $"   worst {trials.MaxBy(t => t.Trial.First).note:F2} {trials.MinBy(t => t.Trial.Shown).note:F2}");
            }
        }
    }
}
