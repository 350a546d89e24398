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

    public static readonly Dictionary<string, Way> Ways = new()
    {
        ["firm"] = new(0.07),
        ["soft"] = new(0.015),
        ["without a pause"] = new(0.07) { Beat = 0.45 },
        ["soft, without a pause"] = new(0.015) { Beat = 0.54 },
        ["in a loud room"] = new(0.07, Room: 0.004),
        ["over a faint song"] = new(0.07, Song: 0.001),
        ["over a song"] = new(0.07, Song: 0.004),
        ["soft, over a song"] = new(0.015, Song: 0.002),
        ["muted"] = new(0.05) { Damped = [0, 1, 2, 3] },
        ["muted, over a song"] = new(0.05, Song: 0.004) { Damped = [0, 1, 2, 3] },
        ["string 1 damped"] = new(0.07) { Damped = [0] },
        ["string 2 damped"] = new(0.07) { Damped = [1] },
        ["string 3 damped"] = new(0.07) { Damped = [2] },
        ["string 4 damped"] = new(0.07) { Damped = [3] },
        ["nobody, faint song"] = new(0, Song: 0.001),
        ["nobody, song"] = new(0, Song: 0.004),
        ["nobody, loud song"] = new(0, Song: 0.008),
    };

    /// <param name="way">One of <see cref="Ways"/>.</param>
    /// <param name="tuning">The open strings.</param>
    public StrumFigures(string way, int[] tuning)
    {
        var (level, room, song) = Ways[way];
        var damped = Ways[way].Damped;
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
                    var strum = Strum.Play(trial.notes, trial.strings.Item, End - Struck, seed, damped).Struck(level);
                    for (var time = Struck; time >= 0; time -= Ways[way].Beat)
                        sound = sound.With(strum, time);
                }

                return new ChordJudge(sound, tuning.Min(), tuning.Max() + 7).Accepts(trial.notes, Struck) - Struck;
            }).Order().ToArray();
        Accepted = times.Count(double.IsFinite) / (double)times.Length;
        Delay = times[times.Length / 2];
    }

    /// The part of the strums that counted as the chord.
    public double Accepted { get; }

    /// Seconds from the stroke until half of them were accepted.
    public double Delay { get; }

    /// The level of a strum, of the room, and of a song that leaks.
    public sealed record Way(double Strum, double Room = 0.0005, double Song = 0)
    {
        /// These strings don't ring.
        public int[] Damped { get; init; } = [];

        /// Seconds from each strum to the next since the microphone was opened; or there is only one strum, in the end.
        public double Beat { get; init; } = double.PositiveInfinity;
    }
}
