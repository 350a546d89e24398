using Support.Sounds;

namespace Support.Measures;

/// How a way of strumming is judged, over many chords and kinds of strings.
internal sealed class StrumFigures
{
    private const double Begin = 2, Struck = 2.7, End = 3.6;

    private static readonly Func<Pluck, float[]>[] s_strings =
        [LoopString.Play, pluck => LoopString.Play(pluck with { Hardness = 0.12 }), PartialString.Play];

    private static readonly float[][] s_songs =
        [.. Enumerable.Range(1, 8).Select(seed => LeakingSong.Play(End - Begin, 1, seed))];

    /// The level of a strum, of the room, and of a song that leaks; and which strings are damped.
    public static readonly Dictionary<string, (double Strum, double Room, double Song, int[] Damped)> Ways = new()
    {
        ["firm"] = (0.07, 0.0005, 0, []),
        ["soft"] = (0.015, 0.0005, 0, []),
        ["in a loud room"] = (0.07, 0.004, 0, []),
        ["over a faint song"] = (0.07, 0.0005, 0.001, []),
        ["over a song"] = (0.07, 0.0005, 0.004, []),
        ["soft, over a song"] = (0.015, 0.0005, 0.002, []),
        ["muted"] = (0.05, 0.0005, 0, [0, 1, 2, 3]),
        ["muted, over a song"] = (0.05, 0.0005, 0.004, [0, 1, 2, 3]),
        ["string 1 damped"] = (0.07, 0.0005, 0, [0]),
        ["string 2 damped"] = (0.07, 0.0005, 0, [1]),
        ["string 3 damped"] = (0.07, 0.0005, 0, [2]),
        ["string 4 damped"] = (0.07, 0.0005, 0, [3]),
        ["nobody, faint song"] = (0, 0.0005, 0.001, []),
        ["nobody, song"] = (0, 0.0005, 0.004, []),
        ["nobody, loud song"] = (0, 0.0005, 0.008, []),
    };

    /// <param name="way">One of <see cref="Ways"/>.</param>
    /// <param name="tuning">The open strings.</param>
    public StrumFigures(string way, int[] tuning)
    {
        var (level, room, song, damped) = Ways[way];
        var times = (
            from chord in Strum.Chords
            let notes = Strum.Notes(tuning, chord.Frets)
            // Where another string has the note, an octave apart or not, the chord is whole without this one.
            where damped.Length != 1 || notes.Count(note => (note - notes[damped[0]]) % 12 == 0) == 1
            from strings in s_strings.Index()
            select (notes, strings)).AsParallel().WithDegreeOfParallelism(4).Select(trial =>
            {
                var seed = trial.notes.Sum() + 1000 * trial.strings.Index;
                var sound = Noise.Pink(End, room, seed).With(s_songs[seed % s_songs.Length].Times(song), Begin);
                if (level > 0)
                {
                    var strum = Strum.Play(trial.notes, trial.strings.Item, End - Struck, seed, damped);
                    sound = sound.With(strum.Struck(level), Struck);
                }

                return new ChordJudge(sound, tuning.Min(), tuning.Max() + 7).Accepts(trial.notes) - Struck;
            }).Order().ToArray();
        Accepted = times.Count(double.IsFinite) / (double)times.Length;
        Delay = times[times.Length / 2];
    }

    /// The part of the strums that counted as the chord.
    public double Accepted { get; }

    /// Seconds from the stroke until half of them were accepted.
    public double Delay { get; }
}
