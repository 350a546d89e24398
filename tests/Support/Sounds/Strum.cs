namespace Support.Sounds;

/// Several strings struck by one movement of the hand.
internal static class Strum
{
    /// The open strings of a tuning, from the one nearest to the player's chin.
    public static readonly int[] Standard = [67, 60, 64, 69], LowG = [55, 60, 64, 69];

    public static readonly int[] D = [69, 62, 66, 71], Baritone = [50, 55, 59, 64];

    /// The frets of common chords, in the order of the strings.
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
    /// <param name="seed">Chooses how evenly the hand strikes and how well the strings are tuned.</param>
    /// <param name="damped">The strings that a finger touches, so that they hardly sound.</param>
    public static float[] Play(int[] notes, Func<Pluck, float[]> play, double seconds, int seed, params int[] damped)
    {
        var random = new Random(seed);
        var sound = Sound.Silence(seconds);
        var after = 0.0;
        var strings = Enumerable.Range(0, notes.Length);
        foreach (var i in random.Next(3) == 0 ? strings.Reverse() : strings)
        {
            var pluck = new Pluck
            {
                Note = notes[i] + 0.16 * (random.NextDouble() - 0.5),
                Seconds = seconds,
                Position = 0.15 + 0.2 * random.NextDouble(),
                Ring = 1.5 + 2 * random.NextDouble(),
                Seed = random.Next(),
            };
            var heard = play(pluck).Struck(0.03 + 0.03 * random.NextDouble());
            sound = sound.With(damped.Contains(i) ? Damp(heard) : heard, after);
            after += 0.004 + 0.014 * random.NextDouble();
        }
        return sound;
    }
    private static float[] Damp(float[] sound)
    {
        const double fading = 0.03 * Sound.Rate;
        return [.. sound.Select((sample, i) => (float)(sample * Math.Exp(-i / fading)))];
    }
}
