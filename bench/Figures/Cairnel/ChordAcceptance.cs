/*
 * Prints three tables about chord recognition: ways to strum, clean strums in each tuning, and
 * sounds without a chord. The first relies on `StrumMeasurement`; the other two ask a `ChordJudge`
 * when it would accept a given chord. A result of `FindAcceptance` that isn't finite means that
 * the chord was not accepted. One judge is asked about many chords, so a sound is analysed for the
 * chord played and for all the wrong ones together.
 */
using Support.Measures;
using Support.Sounds;

namespace Figures;

/// <summary>Measures how many strummed chords are accepted, and how many others are accepted by mistake.</summary>
internal static class ChordAcceptance
{
    private static readonly (string Name, int[] Strings)[] Tunings =
        [("standard", Strum.Standard), ("low G", Strum.LowG), ("D", Strum.D), ("baritone", Strum.Baritone)];

    public static void Print()
    {
        // A heading is 17 wide to stand above a share of 8, a space and a time of 8.
        var tunings = string.Concat(Tunings.Select(tuning => $"{tuning.Name,17}"));
        Console.WriteLine($"\nWays to strum             {tunings}");
        foreach (var way in StrumMeasurement.ConditionsByName.Keys)
        {
            // Lazy: the measurements run while `Concat` below goes through them, once for each
            // tuning. A median that isn't finite leaves its column blank.
            var figures = Tunings.Select(tuning => new StrumMeasurement(way, tuning.Strings));
            Console.WriteLine($"{way,-26}" + string.Concat(figures.Select(heard =>
                $"{heard.AcceptedShare,8:P0} {(double.IsFinite(heard.MedianSeconds) ? $"{heard.MedianSeconds * 1000:F0} ms" : ""),8}")));
        }

        Console.WriteLine("\nStrummed chords          accepted   after   others accepted, and of which most");
        foreach (var (tuning, strings) in Tunings)
        {
            // The end is exclusive, as the label `40 to 79` for 40 and 80 shows. Each tuning is
            // judged twice, within its own range and within this wider one that is the same for
            // all.
            Print(tuning, strings, strings.Min(), strings.Max() + 7);
            Print($"{tuning}, 40 to 79", strings, 40, 80);
        }

        Console.WriteLine("\nSounds without a chord     chords accepted in 10 s");
        foreach (var (name, make) in PitchlessSounds.Sounds)
            Console.WriteLine($"{name,-26} {MeasureFalseAcceptances(make),6:P1}");
    }

    private static void Print(string name, int[] strings, int lowest, int end)
    {
        const double before = 0.3;
        const int instruments = 5;
        var chords = ChordsInTuning(strings);
        // Every chord is played on five instruments. The strum starts at 0.3 s and lasts 1.2 s, so
        // it ends together with the 1.5 s of noise. Its own seed depends on both instrument and
        // chord: instrument 2 with notes that add up to 263 gives 463.
        var strums = (from chord in chords from seed in Enumerable.Range(1, instruments) select (chord, seed))
            .AsParallel().AsOrdered().WithDegreeOfParallelism(4).Select(strum =>
            {
                var play = new NylonStrings(strum.seed).Play;
                var sound = Strum.Play(strum.chord.Notes, play, 1.2, strum.seed * 100 + strum.chord.Notes.Sum());
                var heard = Noise.Pink(1.5, 0.0005, strum.seed).MixedWith(sound, before);
                return (Played: strum.chord, Judge: new ChordJudge(heard, lowest, end));
            }).ToArray();
        // Subtracting the lead-in gives the time since the strum, so an acceptance at 0.45 s
        // counts as 150 ms. Strums that were not accepted stay in the array, so the share and the
        // middle index refer to all strums.
        var times = strums.Select(strum => strum.Judge.FindAcceptance(strum.Played.Notes) - before).Order().ToArray();
        // Asks each recording about every other chord. Chords with the same set of notes are left
        // out, whatever their order or doubling, because accepting one for the other is no
        // mistake.
        var others = (
            from strum in strums
            from other in chords
            where !other.Notes.ToHashSet().SetEquals(strum.Played.Notes)
            let accepted = double.IsFinite(strum.Judge.FindAcceptance(other.Notes))
            select (accepted, Pair: $"{strum.Played.Name} for {other.Name}")).ToArray();
        var wrong = others.Where(other => other.accepted).Select(other => other.Pair).ToArray();
        // A pair comes up once for each instrument, so dividing by their number gives how often it
        // is confused: 3 of 5 is 60 %.
        var often = wrong.CountBy(pair => pair).OrderByDescending(pair => pair.Value).Take(5)
            .Select(pair => $"{pair.Key} {(double)pair.Value / instruments:P0}");
        Console.WriteLine($"{name,-24} {times.Count(double.IsFinite) / (double)times.Length,6:P0} " +
            $"{times[times.Length / 2] * 1000,6:F0} ms " +
            $"{wrong.Length / (double)others.Length,7:P1}   {string.Join(", ", often)}");
    }

    /// <summary>
    /// Four seeds in four tunings make 16 trials. Each chord counts as 1 or 0, so the average is
    /// the share of chords accepted.
    /// </summary>
    private static double MeasureFalseAcceptances(Func<int, float[]> make) =>
        (from seed in Enumerable.Range(1, 4) from tuning in Tunings select (seed, tuning.Strings))
            .AsParallel().WithDegreeOfParallelism(4).SelectMany(trial =>
            {
                var judge = new ChordJudge(make(trial.seed), trial.Strings.Min(), trial.Strings.Max() + 7);
                return ChordsInTuning(trial.Strings).Select(
                    chord => double.IsFinite(judge.FindAcceptance(chord.Notes)) ? 1.0 : 0);
            }).Average();

    /// <summary>
    /// The notes depend on the strings, so a chord has to be worked out anew for each tuning.
    /// </summary>
    private static (string Name, int[] Notes)[] ChordsInTuning(int[] strings) =>
        [.. Strum.Chords.Select(chord => (chord.Name, Strum.Notes(strings, chord.Frets)))];
}
