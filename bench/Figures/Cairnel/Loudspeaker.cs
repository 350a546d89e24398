using Support.Measures;
using Support.Sounds;

namespace Figures;

/// How many chords of songs count while the microphone hears the song out of a small loudspeaker too: of a learner who
/// plays them, of one who always plays another chord of the song, and of one who is silent.
internal static class Loudspeaker
{
    private const double Firm = 0.07, Soft = 0.02;

    private static readonly int[] s_songs = [101, 108, 118, 120];
    private static readonly double[] s_levels = [0, 0.002, 0.007, 0.02, 0.05];
    private static readonly double[] s_delays = [0.03, 0.1, 0.25];

    public static void Print()
    {
        var songs = s_songs.AsParallel().Select(static id => new PlayedSong(id)).ToArray();
        Console.WriteLine("\nSong out of a loudspeaker      firm: right  wrong     soft: right  wrong    silent");
        foreach (var level in s_levels)
            foreach (var delay in level == 0 ? s_delays[..1] : s_delays)
            {
                double Counted(double strum, int off) => songs.AsParallel().WithDegreeOfParallelism(4)
                    .Select(song => Count(song, level, delay, strum, off)).Average();
                Console.WriteLine(
                    $"{(level == 0 ? "none" : $"{20 * Math.Log10(level / Firm),3:F0} dB, {delay * 1000,3:F0} ms late"),-30}"
                    + $"{Counted(Firm, 0),12:P0} {Counted(Firm, 1),6:P0} {Counted(Soft, 0),15:P0} {Counted(Soft, 1),6:P0} "
                    + $"{Counted(0, 0),9:P0}");
            }
    }

    /// The part of the chords that count.
    private static double Count(PlayedSong song, double level, double delay, double strum, int off)
    {
        var sound = Noise.Pink(PlayedSong.Seconds, 0.0005, 1);
        if (level > 0)
        {
            var heard = Room.Reverberate(SmallLoudspeaker.Play(song.Recording));
            sound.Add(heard, delay, level / Sound.Rms(heard));
        }

        if (strum > 0)
            sound.Add(Play(song, strum, off), delay);
        var judge = new ChordJudge(sound, Strum.Standard.Min(), Strum.Standard.Max() + 7);
        return song.Chords.Average(chord => judge.Accepts(Notes(chord.Name), chord.At) < chord.End ? 1.0 : 0);
    }

    /// <param name="song">What is played along.</param>
    /// <param name="level">How loud a strum is.</param>
    /// <param name="off">How far from the right one the chord is that is played, among those of the song.</param>
    private static float[] Play(PlayedSong song, double level, int off)
    {
        var names = song.Chords.Select(static chord => chord.Name).Distinct().ToList();
        var strings = new NylonStrings(names.Count);
        var random = new Random(1);
        var sound = Sound.Silence(PlayedSong.Seconds);
        foreach (var (beat, next) in song.Beats.Zip(song.Beats.Skip(1)))
        {
            var wanted = song.Chords.LastOrDefault(chord => chord.At < beat + 0.01).Name;
            if (wanted is null || next > PlayedSong.Seconds)
                continue;
            var notes = Notes(names[(names.IndexOf(wanted) + off) % names.Count]);
            var strum = Strum.Play(notes, strings.Play, next - beat, random.Next())
                .Struck(level * (0.7 + 0.6 * random.NextDouble()));
            sound.Add(strum, beat + 0.03 * (random.NextDouble() - 0.3));
        }

        return sound;
    }

    private static int[] Notes(string chord) =>
        Strum.Notes(Strum.Standard, Strum.Chords.First(shape => shape.Name == chord).Frets);
}
