/*
 * Prints a row for each background sound, with the seconds of right and of other notes for a firm
 * pluck, a soft one and one recorded through CheapMicrophone. Measure makes a trial from each note
 * and string kind, mixes pink noise, background and pluck, lets PitchReading listen, and averages
 * the counted readings. The backgrounds are functions of a seed, so that they can differ from
 * trial to trial.
 */
using Support.Measures;
using Support.Sounds;

namespace Figures;

/// <summary>Measures how long a string is detected beside background noise, and how long another note is
/// reported.</summary>
internal static class TuningWithBackgroundNoise
{
    /// <summary>
    /// The background plays alone for 3 s before the string rings, 5.5 s in all. Readings from
    /// those first seconds are counted too, so a hum taken for a note shows up under "another".
    /// </summary>
    private const double PluckTime = 3, RingSeconds = 2.5, End = PluckTime + RingSeconds;
    /// <summary>
    /// In semitones: for note 60, a reading of 60.4 is still the right note and 60.6 is another.
    /// </summary>
    private const double WrongNoteDistance = 0.5;

    private static readonly (string Name, Func<int, float[]> Make)[] Sounds =
    [
        ("nothing", _ => []),
        ("faint hum", seed => Noise.Hum(End, 0.003, 49.98, seed)),
        ("hum", seed => Noise.Hum(End, 0.01, 60.02, seed)),
        ("loud hum", seed => Noise.Hum(End, 0.03, 49.98, seed)),
        ("fan", seed => Noise.Fan(End, 0.003, seed)),
        ("loud fan", seed => Noise.Fan(End, 0.01, seed)),
        ("television", seed => Television(seed, 0.003)),
        ("loud television", seed => Television(seed, 0.01)),
    ];

    public static void Print()
    {
        Console.WriteLine($"\nA string that rings for {RingSeconds} s     firm: heard  another     soft: heard  another"
            + "     automatic gain: heard  another");
        foreach (var (name, make) in Sounds)
        {
            var (firm, soft, gain) = (Measure(make, 0.05), Measure(make, 0.015), Measure(make, 0.03, CheapMicrophone.Record));
            Console.WriteLine(
                $"{name,-34}{firm.Heard,10:F2} s {firm.Other,6:F2} s {soft.Heard,13:F2} s {soft.Other,6:F2} s "
                + $"{gain.Heard,23:F2} s {gain.Other,6:F2} s");
        }
    }

    /// <summary>Returns the seconds during which the right note and other notes are shown.</summary>
    private static (double Heard, double Other) Measure(
        Func<int, float[]> make, double level, Func<float[], float[]>? microphone = null)
    {
        int[] notes = [55, 60, 64, 67, 69];
        var trials = (from note in notes from kind in TuningAccuracy.StringKinds.Keys select (note, kind))
            .AsParallel().WithDegreeOfParallelism(4).Select(trial =>
            {
                var (note, kind) = trial;
                // Seeds depend only on the note and the kind, so each row and level uses the same
                // plucks, and rows differ by their background.
                var pluck = TuningAccuracy.StringKinds[kind](new() { Note = note, Seed = note, Seconds = RingSeconds });
                var sound = Noise.Pink(End, 0.0002, note).MixedWith(make(note + kind.Length))
                    .MixedWith(pluck.WithStruckLevel(level), PluckTime);
                var shown = PitchReading.Listen(microphone?.Invoke(sound) ?? sound)
                    .Where(static moment => moment.F0 > 0 && moment.Share > 0.3).ToArray();
                var other = shown.Count(moment => Math.Abs(moment.F0 - note) > WrongNoteDistance);
                return (Heard: shown.Length - other, Other: other);
            }).ToArray();
        // Each reading stands for 512 samples, which turns the average count into seconds.
        const double hop = 512.0 / Sound.Rate;
        return (trials.Average(static trial => trial.Heard) * hop, trials.Average(static trial => trial.Other) * hop);
    }

    /// <summary>
    /// The product is taken before the remainder, so the third argument stays within 110 to 229:
    /// seed 60 gives 1740 % 120 = 60, hence 170.
    /// </summary>
    private static float[] Television(int seed, double level) =>
        RoomReverb.Apply(Speech.Talk(End, level, 110 + 29 * seed % 120, seed), 1);
}
