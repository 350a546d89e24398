namespace Support.Sounds;

/// <summary>Synthesises strums, each over several strings.</summary>
internal static class Strum
{
    /// <summary>The open strings of each tuning as MIDI notes, beginning with the one nearest to the player's
    /// chin.</summary>
    public static readonly int[] Standard = [67, 60, 64, 69], LowG = [55, 60, 64, 69];

    public static readonly int[] D = [69, 62, 66, 71], Baritone = [50, 55, 59, 64];

    /// <summary>The frets of common chords, in the order of the strings.</summary>
    public static readonly (string Name, int[] Frets)[] Chords =
    [
        ("C", [0, 0, 0, 3]), ("Cm", [0, 3, 3, 3]), ("C7", [0, 0, 0, 1]), ("Cmaj7", [0, 0, 0, 2]), ("D", [2, 2, 2, 0]),
        ("Dm", [2, 2, 1, 0]), ("D7", [2, 2, 2, 3]), ("Em", [0, 4, 3, 2]), ("E7", [1, 2, 0, 2]), ("F", [2, 0, 1, 0]),
        ("Fm", [1, 0, 1, 3]), ("G", [0, 2, 3, 2]), ("Gm", [0, 2, 3, 1]), ("G7", [0, 2, 1, 2]), ("A", [2, 1, 0, 0]),
        ("Am", [2, 0, 0, 0]), ("A7", [0, 1, 0, 0]), ("Bb", [3, 2, 1, 1]), ("Bm", [4, 2, 2, 2]), ("B7", [2, 3, 2, 2]),
    ];

    public static int[] Notes(int[] tuning, int[] frets) => [.. tuning.Zip(frets, (open, fret) => open + fret)];

    /// <param name="notes">The notes of the strings in the order in which they are struck.</param>
    /// <param name="play">The kind of string.</param>
    /// <param name="seconds">How long it is heard.</param>
    /// <param name="seed">Chooses the timing of the strings, and small errors of their tuning.</param>
    /// <param name="hand">How the hand strums. By default firmly, and usually downwards.</param>
    public static float[] Play(int[] notes, Func<Pluck, float[]> play, double seconds, int seed, Hand? hand = null)
    {
        hand ??= new();
        var random = new Random(seed);
        var sound = Sound.Silence(seconds);
        var after = 0.0;
        var strings = Enumerable.Range(0, notes.Length);
        foreach (var i in random.Next(3) == 0 || hand.IsUpStrum ? strings.Reverse() : strings)
        {
            var pluck = new Pluck
            {
                Note = notes[i] + 0.16 * (random.NextDouble() - 0.5) + hand.DetuneSemitones
                    + hand.StringDetuneSemitones.ElementAtOrDefault(i),
                Seconds = seconds,
                Position = 0.15 + 0.2 * random.NextDouble(),
                Ring = 1.5 + 2 * random.NextDouble(),
                Hardness = hand.Hardness,
                Seed = random.Next(),
            };
            var heard = play(pluck).WithStruckLevel(0.03 + 0.03 * random.NextDouble());
            sound.Add(hand.DampedStrings.Contains(i) ? Damp(heard) : heard, after);
            after += hand.MaxSecondsBetweenStrings * (0.2 + 0.8 * random.NextDouble());
        }

        return sound;
    }

    private static float[] Damp(float[] sound)
    {
        const double fading = 0.03 * Sound.Rate;
        return [.. sound.Select((sample, i) => (float)(sample * Math.Exp(-i / fading)))];
    }
}

/// <summary>How a hand strums.</summary>
internal sealed record Hand
{
    /// <summary>The indices of strings that a finger touches by accident, so that they hardly sound.</summary>
    public int[] DampedStrings { get; init; } = [];

    public bool IsUpStrum { get; init; }

    /// <summary>The maximum time from one string to the next, in seconds.</summary>
    public double MaxSecondsBetweenStrings { get; init; } = 0.018;

    /// <summary>From a soft thumb (0) to a nail (1).</summary>
    public double Hardness { get; init; } = 0.4;

    /// <summary>By how many semitones the whole instrument is tuned too high.</summary>
    public double DetuneSemitones { get; init; }

    /// <summary>By how many semitones each string is tuned too high in addition. Strings without a value are
    /// right.</summary>
    public double[] StringDetuneSemitones { get; init; } = [];
}
