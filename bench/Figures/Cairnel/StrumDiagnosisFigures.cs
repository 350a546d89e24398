/*
 * Synthesizes strums with known mistakes, has StrumOutcome diagnose them, and compares each answer
 * with the mistake. MistakesIn lists the mistakes possible for a chord shape in a tuning, each
 * with its own check of the result. Diagnose turns one into sound and listens, and Print sums up
 * all trials with the same mistake name in one row. This is repeated for each condition of level,
 * room noise and voice.
 */
using Modules.Audio.Chords;
using Support.Measures;
using Support.Sounds;

namespace Figures;

/// <summary>Measures how often the diagnosis of wrong strums is correct.</summary>
internal static class StrumDiagnosisFigures
{
    /// <summary>
    /// The sound lasts 1 + 1.1 + 0.2 = 2.3 s: noise alone before the strum, and a short rest after
    /// it.
    /// </summary>
    private const double StrumTime = 1, RingSeconds = 1.1, End = StrumTime + RingSeconds + 0.2;

    private static readonly string[] CommonChords = ["C", "Am", "F", "G7", "G", "C7", "Dm", "D", "A", "Em", "E7", "Bb"];

    private static readonly (string Name, int[] Strings)[] Tunings =
        [("standard", Strum.Standard), ("low G", Strum.LowG), ("D", Strum.D), ("baritone", Strum.Baritone)];

    private static readonly (string Name, double Strum, double Room, double Voice)[] Conditions =
    [
        ("firm", 0.05, 0.0005, 0), ("soft", 0.015, 0.0005, 0), ("in a loud room", 0.05, 0.004, 0),
        ("beside a voice", 0.05, 0.0005, 0.02), ("beside a loud one", 0.05, 0.0005, 0.06),
    ];

    public static void Print()
    {
        foreach (var (place, level, room, voice) in Conditions)
        {
            Console.WriteLine($"\n{place,-26}  counts    true  careful  noise  silent   wrong, and which most");
            var told = (
                from tuning in Tunings
                from chord in Strum.Chords
                where CommonChords.Contains(chord.Name)
                from way in MistakesIn(tuning.Strings, chord.Frets)
                select (way, tuning, chord.Name)).AsParallel().AsOrdered().WithDegreeOfParallelism(4)
                .Select(trial => (trial.way, Told: Diagnose(trial.way, trial.tuning.Strings, level, room, voice),
                    At: $"{trial.tuning.Name} {trial.Name}"))
                .ToArray();
            // Groups keep the order in which their names first appear, so rows follow MistakesIn.
            // Mistakes on different strings, chords and tunings share a row if their names are
            // equal.
            foreach (var kind in told.GroupBy(static trial => trial.way.Name))
                Print(kind.Key, [.. kind.Select(static trial => (trial.Told, trial.way.IsTrue, trial.At))]);
        }
    }

    private static void Print(string name, (StrumOutcome Told, Func<StrumResult, bool> IsTrue, string At)[] trials)
    {
        // The first matching arm wins, so the order matters. Null is handled before Strum is read,
        // and the trial's own check comes before Other, so that Other is "true" where it is the
        // expected answer.
        var answers = trials.Select(static trial => trial switch
        {
            { Told.Counts: true } => "counts",
            { Told.Strum: null } => "silent",
            { Told.Strum: { } strum } when trial.IsTrue(strum) => "true",
            { Told.Strum.Fault: StrumFault.Other } => "careful",
            { Told.Strum.Fault: StrumFault.Noise } => "noise",
            _ => $"{trial.Told.Strum.Value.Fault} for {trial.At}",
        }).ToArray();
        string[] kinds = ["counts", "true", "careful", "noise", "silent"];
        // Except removes duplicates too, so each example is listed once. The share of wrong
        // answers is therefore counted from the full list.
        var wrong = answers.Except(kinds).ToArray();
        Console.WriteLine($"{name,-26}"
            + string.Concat(kinds.Select(kind => $"{answers.Count(kind.Equals) / (double)answers.Length,8:P0}"))
            + $"{answers.Count(answer => !kinds.Contains(answer)) / (double)answers.Length,8:P0}   "
            + string.Join(", ", wrong.Take(3)));
    }

    private static StrumOutcome Diagnose(Mistake way, int[] open, double level, double room, double voice)
    {
        // Depends on the notes alone, so a trial repeats exactly in any thread. Mistakes that
        // differ only in the hand get the same noise and strings, which keeps them comparable.
        var seed = 31 * way.Played.Sum() + way.Wanted.Sum();
        var sound = Noise.Pink(End, room, seed).MixedWith(
            Strum.Play(way.Played, new NylonStrings(seed).Play, RingSeconds, seed, way.Hand).WithStruckLevel(level), StrumTime);
        if (voice > 0)
            sound.Add(Speech.Talk(End, voice, 110 + seed % 120, seed));
        return StrumOutcome.Listen(sound, open, way.Wanted);
    }

    /// <summary>
    /// Yields the right strum first, then mistakes of the whole instrument, then those of single
    /// strings. Both arrays have one entry per string, in the same order. A result names a string
    /// by its open note, which is why the checks compare StringNote with an entry of open.
    /// </summary>
    private static IEnumerable<Mistake> MistakesIn(int[] open, int[] frets)
    {
        var wanted = Strum.Notes(open, frets);
        yield return new("right", wanted, wanted, new(), static heard => heard.Fault == StrumFault.None);
        foreach (var by in new[] { -0.4, -0.7, -1 })
        {
            yield return new($"all {-100 * by} cents low", wanted, wanted, new() { DetuneSemitones = by },
                static heard => heard.Fault == StrumFault.OutOfTune);
        }

        Random random = new(wanted.Sum());
        // Each string sinks by its own 0.3 to 1.3 semitones. The seed comes from the chord, so the
        // pattern is the same in each run.
        double[] sunk = [.. open.Select(_ => -0.3 - random.NextDouble())];
        yield return new(
            "new strings", wanted, wanted, new() { StringDetuneSemitones = sunk }, static heard => heard.IsOutOfTune);
        yield return new("open strings", open, wanted, new(),
            static heard => heard.Fault is StrumFault.OpenStrings or StrumFault.OpenString);
        for (var i = 0; i < open.Length; i++)
        {
            var (at, fret, note) = (open[i], frets[i], wanted[i]);
            // If another string has the same note, a detuned one is expected to be reported
            // without a string, as 0. With 67, 60, 64, 67 this holds for the first and last.
            // LowString has to name the string in either case.
            var isAlone = wanted.Count(note.Equals) == 1;
            foreach (var by in new[] { -0.35, -0.6, -0.8, 0.5 })
            {
                var bends = new double[open.Length];
                bends[i] = by;
                yield return new($"a string {100 * by} cents", wanted, wanted, new() { StringDetuneSemitones = bends },
                    heard => heard.StringNote == (isAlone ? at : 0) && heard.Fault == StrumFault.StringOutOfTune
                        || heard.StringNote == at && heard.Fault == StrumFault.LowString);
            }

            yield return new("a string muffled", wanted, wanted, new() { DampedStrings = [i] },
                heard => heard.StringNote == at
                    && heard.Fault is StrumFault.QuietString or StrumFault.TouchedString or StrumFault.NoLowG);
            // A semitone too high has no fault of its own, so the cautious Other is the right
            // answer here.
            yield return new("a finger a fret too high", With(i, note + 1), wanted, new(),
                static heard => heard.Fault == StrumFault.Other);
            // The remaining mistakes lift or move a finger, and an open string has none.
            if (fret == 0)
                continue;
            // With a single finger, lifting it would repeat the "open strings" trial above.
            if (frets.Count(static fret => fret > 0) > 1)
            {
                yield return new("a string open", With(i, at), wanted, new(), heard => heard.StringNote == at
                    && heard.Fault is StrumFault.OpenString or StrumFault.LowString);
            }

            // The finger moves from string i to the one before, which must be open in the chord.
            // With open strings 67, 60, 64, 69 and fret 3 on the last, the last sounds 69 and its
            // neighbour 64 + 3 = 67.
            if (i > 0 && frets[i - 1] == 0)
            {
                yield return new("a finger on the next string",
                    [.. With(i, at).Select((old, s) => s == i - 1 ? old + fret : old)], wanted, new(),
                    heard => heard.StringNote == at && heard.Fault == StrumFault.OtherString);
            }
        }

        // Nobody has a choice of octaves with the other tunings.
        if (open[0] is 55 or 67)
        {
            // Moves the first string's wanted note, with its fret, by an octave: up if the open
            // string is 55, down if it is 67.
            yield return new("the other G", With(0, wanted[0] + (open[0] == 55 ? 12 : -12)), wanted, new(),
                static heard => heard.Traits.SameAdviceFault == StrumFault.OtherG);
        }

        // Returns a copy, since the other mistakes share the wanted array.
        int[] With(int at, int note) => [.. wanted.Select((old, i) => i == at ? note : old)];
    }

    /// <summary>A wrong strum, and the check of its diagnosis.</summary>
    private sealed record Mistake(string Name, int[] Played, int[] Wanted, Hand Hand, Func<StrumResult, bool> IsTrue);
}
