/*
 * Synthesizes bars of one strummed chord and asks a ChordJudge whether they would pass as that
 * chord, or as a wanted one that differs in one string. This is repeated for each tuning, two
 * levels and several seeded instruments. JudgeSimilarChords yields one row per wanted chord, and
 * the private Print averages these rows into the rate for right chords, the rate for others and
 * the pairs most often confused.
 */
using Support.Measures;
using Support.Sounds;

namespace Figures;

/// <summary>Measures how often a chord is accepted as one that differs in a single string.</summary>
internal static class SimilarChords
{
    /// <summary>
    /// A run is 0.3 + 3 * 4 * 0.7 = 8.7 s long. Instruments is the number of seeds that each chord
    /// is played with.
    /// </summary>
    private const int Bars = 3, Beats = 4, Instruments = 4;
    private const double Beat = 0.7, LeadInSeconds = 0.3;

    /// <summary>The chords of the songs and lessons.</summary>
    private static readonly string[] Wanted =
        ["C", "G", "F", "G7", "Am", "D", "C7", "E7", "D7", "A", "Em", "Dm", "Bb", "E", "A7", "Bm"];

    private static readonly string[] Played =
    [
        .. from root in new[] { "C", "D", "E", "F", "G", "A", "B", "Bb" }
           from type in new[] { "", "m", "7", "maj7", "6", "sus4", "m7", "sus2" }
           select root + type,
    ];

    public static void Print()
    {
        Console.WriteLine("\nA bar of one chord        right   another, and which most");
        foreach (var tuning in new[] { "standard", "low-g", "d", "baritone" })
        {
            foreach (var (name, level) in new[] { ("firm", 0.07), ("soft", 0.02) })
                Print($"{tuning}, {name}", new(tuning), level);
        }
    }

    private static void Print(string name, Ukulele ukulele, double level)
    {
        // Runs share no random state, and AsOrdered keeps their order, so the threads don't affect
        // the result.
        var bars = (from chord in Played from seed in Enumerable.Range(1, Instruments) select (chord, seed))
            .AsParallel().AsOrdered().WithDegreeOfParallelism(4)
            .SelectMany(run => JudgeSimilarChords(ukulele, run.chord, level, run.seed)).ToArray();
        var others = bars.Where(static bar => bar.Played != bar.Wanted).ToArray();
        // Averages a pair over its instruments: 3 of 12 bars accepted, however spread, make 25%.
        var most = others.GroupBy(static bar => $"{bar.Played} for {bar.Wanted}")
            .Select(static pair => (pair.Key, Part: pair.Average(static bar => bar.Counted)))
            .Where(static pair => pair.Part > 0).OrderByDescending(static pair => pair.Part).Take(5);
        // Except also drops equal rows. The seed in each tuple keeps the instruments apart, which
        // would otherwise merge whenever their shares are equal.
        Console.WriteLine($"{name,-22}{bars.Except(others).Average(static bar => bar.Counted),9:P1}"
            + $"{others.Average(static bar => bar.Counted),10:P1}   "
            + string.Join(", ", most.Select(static pair => $"{pair.Key} {pair.Part:P0}")));
    }

    private static IEnumerable<(string Played, string Wanted, int Seed, double Counted)> JudgeSimilarChords(
        Ukulele ukulele, string played, double level, int seed)
    {
        var notes = ukulele.Notes(played);
        // Strings are compared one by one. Chords with the same set of notes are left out, even if
        // one string differs: 60, 64, 67, 60 and 60, 64, 67, 67 both consist of 60, 64 and 67.
        var near = Wanted.Where(wanted => wanted == played
            || ukulele.Notes(wanted).Zip(notes).Count(static pair => pair.First != pair.Second) == 1
                && !notes.ToHashSet().SetEquals(ukulele.Notes(wanted))).ToArray();
        if (near is [])
            yield break;
        var strings = new NylonStrings(7 * seed);
        var random = new Random(1000 * seed + notes.Sum());
        var sound = Noise.Pink(LeadInSeconds + Bars * Beats * Beat, 0.0005, seed);
        for (var i = 0; i < Bars * Beats; i++)
        {
            // The factor varies each strum from 0.7 to just under 1.3, so a level of 0.07 becomes
            // 0.049 to 0.091.
            sound.Add(Strum.Play(notes, strings.Play, Beat, random.Next())
                .WithStruckLevel(level * (0.7 + 0.6 * random.NextDouble())), LeadInSeconds + i * Beat);
        }

        ChordJudge judge = new(sound, ukulele.LowestNote, ukulele.EndNote);
        foreach (var wanted in near)
        {
            // The result is the share of bars in which the chord was accepted before the bar
            // ended. Bar 1 begins at 0.3 + 2.8 = 3.1 s, so only an acceptance before 5.9 s counts
            // for it.
            yield return (played, wanted, seed, Enumerable.Range(0, Bars).Average(bar =>
            {
                var begin = LeadInSeconds + bar * Beats * Beat;
                return judge.FindAcceptance(ukulele.Notes(wanted), begin) < begin + Beats * Beat ? 1.0 : 0;
            }));
        }
    }
}
