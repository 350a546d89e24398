using System.Collections.Concurrent;
using Support.Sounds;

namespace Support.Measures;

/// <summary>Measures how many strums are accepted under certain conditions, over many chords and instruments.</summary>
internal sealed class StrumMeasurement
{
    private const double SongBegins = 2, LastStrumBegins = 2.7, End = 3.6;
    private const int Instruments = 3;

    private static readonly float[][] Songs =
        [.. Enumerable.Range(1, 8).Select(seed => SongFromLoudspeaker.Play(End - SongBegins, 1, seed))];

    /// <summary>Most conditions share the same strums and rooms at other levels, so these are kept.</summary>
    private static readonly ConcurrentDictionary<(string Notes, int Seed), float[]> Strums = [];
    private static readonly ConcurrentDictionary<int, float[]> Rooms = [];
    private static readonly Hand DefaultHand = new();

    public static readonly Dictionary<string, Conditions> ConditionsByName = new()
    {
        ["firm"] = new(0.07),
        ["soft"] = new(0.015),
        ["with the thumb"] = new(0.05) { Hand = new() { Hardness = 0.05, MaxSecondsBetweenStrings = 0.035 } },
        ["up, with a nail"] =
            new(0.07) { Hand = new() { Hardness = 1, MaxSecondsBetweenStrings = 0.01, IsUpStrum = true } },
        ["string by string"] = new(0.07) { Hand = new() { MaxSecondsBetweenStrings = 0.15 } },
        ["15 cents flat"] = new(0.07) { Hand = new() { DetuneSemitones = -0.15 } },
        ["a string 20 cents sharp"] = new(0.07) { Hand = new() { StringDetuneSemitones = [0.2] } },
        ["without a pause"] = new(0.07) { Beat = 0.45 },
        ["soft, without a pause"] = new(0.015) { Beat = 0.54 },
        ["right after F"] = new(0.07) { After = "F" },
        ["far away in a room"] = new(0.03) { Echo = 0.5 },
        ["microphone turned down"] = new(0.005, Room: 0.00004),
        ["cheap microphone"] = new(0.03) { IsCheap = true },
        ["in a loud room"] = new(0.07, Room: 0.004),
        ["while somebody talks"] = new(0.07) { Speech = 0.005 },
        ["softly with the thumb"] = new(0.015) { Hand = new() { Hardness = 0.05, MaxSecondsBetweenStrings = 0.035 } },
        ["badly tuned"] = new(0.07) { Hand = new() { DetuneSemitones = 0.2, StringDetuneSemitones = [-0.4] } },
        ["soft, beside a fan"] = new(0.015, Room: 0.0002) { Fan = 0.005 },
        ["slowly"] = new(0.07) { Beat = 1.3 },
        ["softly and slowly"] = new(0.015) { Beat = 1.3 },
        ["string 3 a fret off, fan"] = new(0.07, Room: 0.0002) { Fan = 0.01, FretOff = 2 },
        ["string 2 damped, fan"] = new(0.07, Room: 0.0002) { Fan = 0.01, Hand = new() { DampedStrings = [1] } },
        ["nobody, fan"] = new(0, Room: 0.0002) { Fan = 0.01 },
        ["beside a television"] = new(0.07) { Speech = 0.02 },
        ["over a loudspeaker"] = new(0.07, Song: 0.02),
        ["nobody, loudspeaker"] = new(0, Song: 0.02),
        ["nobody, loud loudspeaker"] = new(0, Song: 0.05),
        ["nobody, cheap microphone"] = new(0, Song: 0.02) { IsCheap = true },
        ["nobody, television"] = new(0) { Speech = 0.02 },
        ["while the mains hum"] = new(0.07) { Hum = 0.01 },
        ["soft, with loud hum"] = new(0.015) { Hum = 0.015 },
        ["over a faint song"] = new(0.07, Song: 0.001),
        ["over a song"] = new(0.07, Song: 0.004),
        ["soft, over a song"] = new(0.015, Song: 0.002),
        ["muted"] = new(0.05) { Hand = new() { DampedStrings = [0, 1, 2, 3] } },
        ["muted, over a song"] = new(0.05, Song: 0.004) { Hand = new() { DampedStrings = [0, 1, 2, 3] } },
        ["string 1 damped"] = new(0.07) { Hand = new() { DampedStrings = [0] } },
        ["string 2 damped"] = new(0.07) { Hand = new() { DampedStrings = [1] } },
        ["string 3 damped"] = new(0.07) { Hand = new() { DampedStrings = [2] } },
        ["string 4 damped"] = new(0.07) { Hand = new() { DampedStrings = [3] } },
        ["string 1 a fret off"] = new(0.07) { FretOff = 0 },
        ["string 2 a fret off"] = new(0.07) { FretOff = 1 },
        ["string 3 a fret off"] = new(0.07) { FretOff = 2 },
        ["string 4 a fret off"] = new(0.07) { FretOff = 3 },
        ["nobody, faint song"] = new(0, Song: 0.001),
        ["nobody, song"] = new(0, Song: 0.004),
        ["nobody, loud song"] = new(0, Song: 0.008),
    };

    /// <param name="conditions">One of <see cref="ConditionsByName"/>.</param>
    /// <param name="tuning">The open strings.</param>
    public StrumMeasurement(string conditions, int[] tuning)
    {
        var damps = ConditionsByName[conditions].Hand.DampedStrings;
        var times = (
            from chord in Strum.Chords
            let notes = Strum.Notes(tuning, chord.Frets)
            // If another string has the damped string's note in any octave, the chord is complete without it.
            where damps.Length != 1 || notes.Count(note => (note - notes[damps[0]]) % 12 == 0) == 1
            from instrument in Enumerable.Range(0, Instruments)
            select (notes, instrument)).AsParallel().WithDegreeOfParallelism(4).Select(trial =>
                new ChordJudge(Play(ConditionsByName[conditions], tuning, trial.notes, trial.instrument), tuning.Min(), tuning.Max() + 7)
                    .FindAcceptance(trial.notes, LastStrumBegins) - LastStrumBegins).Order().ToArray();
        AcceptedShare = times.Count(double.IsFinite) / (double)times.Length;
        MedianSeconds = times[times.Length / 2];
    }

    /// <summary>The share of the strums that counted as the chord.</summary>
    public double AcceptedShare { get; }

    /// <summary>The median time from the strum until it was accepted, in seconds.</summary>
    public double MedianSeconds { get; }

    private static float[] Play(Conditions conditions, int[] tuning, int[] notes, int instrument)
    {
        var seed = notes.Sum() + 1000 * instrument;
        var strings = new NylonStrings(seed);
        var played = Sound.Silence(End);
        if (conditions.After is { } before)
        {
            var frets = Strum.Chords.First(chord => chord.Name == before).Frets;
            var strum = Strum.Play(Strum.Notes(tuning, frets), strings.Play, 0.6, seed).WithStruckLevel(
                conditions.Strum);
            played.Add(strum, LastStrumBegins - 0.6);
        }

        if (conditions.Strum > 0)
        {
            int[] fretted = [.. notes.Select((note, i) => i == conditions.FretOff ? note + 1 : note)];
            float[] Strummed() => Strum.Play(fretted, strings.Play, End - LastStrumBegins, seed, conditions.Hand);
            var strum = (conditions.Hand == DefaultHand
                ? Strums.GetOrAdd((string.Join(' ', fretted), seed), _ => Strummed()) : Strummed()).WithStruckLevel(conditions.Strum);
            for (var time = LastStrumBegins; time >= 0; time -= conditions.Beat)
                played.Add(strum, time);
        }

        if (conditions.Echo > 0)
            played = RoomReverb.Apply(played, conditions.Echo);
        played.Add(Rooms.GetOrAdd(seed, static seed => Noise.Pink(End, 1, seed)), gain: conditions.Room);
        if (conditions.Song > 0)
            played.Add(Songs[seed % Songs.Length], SongBegins, conditions.Song);
        if (conditions.Speech > 0)
            played.Add(Speech.Talk(End, conditions.Speech, 110 + seed % 120, seed));
        if (conditions.Fan > 0)
            played.Add(Noise.Fan(End, conditions.Fan, seed));
        if (conditions.Hum > 0)
            played.Add(Noise.Hum(End, conditions.Hum, seed % 2 == 0 ? 49.99 : 60.01, seed));
        return conditions.IsCheap ? CheapMicrophone.Record(played) : played;
    }

    /// <summary>How a strum is played, and what else the microphone records. Strum, Room and Song are levels.</summary>
    public sealed record Conditions(double Strum, double Room = 0.0005, double Song = 0)
    {
        public Hand Hand { get; init; } = new();

        /// <summary>The index of the string that is pressed one fret too high; null if all are right.</summary>
        public int? FretOff { get; init; }

        /// <summary>Seconds from each strum to the next, since the microphone was opened. By default there is only the
        /// last one.</summary>
        public double Beat { get; init; } = double.PositiveInfinity;

        /// <summary>The chord that was strummed 0.6 seconds before; null for none.</summary>
        public string? After { get; init; }

        /// <summary>The level of the room's echoes, relative to the strum.</summary>
        public double Echo { get; init; }

        /// <summary>The level of speech in the background.</summary>
        public double Speech { get; init; }

        /// <summary>The level of a fan in the background.</summary>
        public double Fan { get; init; }

        /// <summary>The level of mains hum from a badly shielded cable.</summary>
        public double Hum { get; init; }

        public bool IsCheap { get; init; }
    }
}
