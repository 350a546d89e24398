using Support.Measures;
using Support.Sounds;

namespace Figures;

/// <summary>How many chords of songs count while the microphone hears the song out of a small loudspeaker too: of a
/// learner who plays them, of one who always plays another chord, and of one who is silent.</summary>
internal static class Loudspeaker
{
    private const double Firm = 0.07, Soft = 0.02;

    /// <summary>Seconds by which devices are sooner once they were opened again.</summary>
    private const double Reopened = 0.01;

    /// <summary>Whose sound breaks off again and again.</summary>
    private const string BusyComputer = "song, busy computer";

    /// <summary>Firm strums are 11 dB louder than a song at 0.02.</summary>
    private static readonly (string Name, double Level, double Delay, Func<float[], float[]>? Microphone)[] Cases =
    [
        ("headphones", 0, 0.1, null),
        ("soft song", 0.007, 0.1, null),
        ("song", 0.02, 0.03, null),
        ("song, 100 ms later", 0.02, 0.1, null),
        ("song, 250 ms later", 0.02, 0.25, null),
        ("loud song", 0.05, 0.1, null),
        ("song, automatic gain", 0.02, 0.1, CheapMicrophone.Record),
        (BusyComputer, 0.02, 0.1, null),
    ];

    private static readonly int[] Songs = [101, 108, 118, 120];

    /// <summary>What is wanted right before or after would count for a moment, so the wrong chord is none of the
    /// song's.</summary>
    private static readonly string[] Others = ["F", "Em", "Dm", "D", "Am"];

    public static void Print()
    {
        Ukulele standard = new("standard");
        var songs = Songs.AsParallel().Select(static id => new PlayedSong(id)).ToArray();
        Console.WriteLine(
            "\nSong out of a loudspeaker   firm: right  wrong     soft: right  wrong     once a chord     silent");
        foreach (var (name, level, delay, microphone) in Cases)
        {
            Console.WriteLine($"{name,-26}{Counted(Firm, true),14:P0}{Counted(Firm, false),7:P0}"
                + $"{Counted(Soft, true),16:P0}{Counted(Soft, false),7:P0}"
                + $"{Counted(Firm, true, isOnce: true),17:P0}{Counted(0, true),11:P0}");

            double Counted(double strum, bool isRight, bool isOnce = false) =>
                songs.AsParallel().WithDegreeOfParallelism(4).Average(song =>
                {
                    var sound = Noise.Pink(song.Seconds, 0.0005, 1);
                    sound.Add(name == BusyComputer ? song.Heard.WithDropouts(seed: 1) : song.Heard, delay, level);
                    if (strum > 0)
                        sound.Add(Play(song, standard, strum, isRight, isOnce), delay);
                    return Count(song, standard, microphone?.Invoke(sound) ?? sound);
                });
        }
    }

    /// <summary>All songs from beginning to end, while they leak out of headphones or a loudspeaker: of a soft player
    /// no chord may stop counting in the middle, and of nobody hardly one may count.</summary>
    /// <param name="first">What was played right before each of them.</param>
    public static void PrintWhole(PlayedSong? first = null)
    {
        var songs = Directory.GetFiles(Path.Combine(Folders.Packaged, "songs"), "???.json")
            .Select(static file => int.Parse(Path.GetFileNameWithoutExtension(file))).Order()
            .AsParallel().WithDegreeOfParallelism(4).Select(static id => new PlayedSong(id, isWhole: true)).ToArray();
        Console.WriteLine("\nWhole songs, leaking at                soft: right    silent"
            + (first is null ? "" : "     after another song"));
        foreach (var tuning in new[] { "standard", "low-g", "d", "baritone" })
        {
            foreach (var leak in new[] { 0, 0.001, 0.004, 0.008, 0.02 })
                Print(tuning, new(leak));
        }

        foreach (var leak in new[] { 0.008, 0.02 })
        {
            foreach (var seconds in new[] { 0.03, 0.3, 0.6, 1.2 })
                Print("standard", new(leak, Late: seconds));
            foreach (var millionths in new[] { -300, -50, 50, 300 })
                Print("standard", new(leak, Drift: millionths));
            Print("standard", new(leak, Late: 0.6, Drift: 100));
        }

        foreach (var leak in new[] { 0.008, 0.02, 0.05 })
            Print("standard", new(leak, HasGain: true));

        void Print(string tuning, Leak leak)
        {
            Ukulele ukulele = new(tuning);
            Console.WriteLine($"{tuning,-14}{leak,-25}{Counted(Soft),12:P1}{Counted(0),10:P1}");

            double Counted(double strum) => songs.AsParallel().WithDegreeOfParallelism(4).Average(song =>
                Count(song, ukulele, Hear(song, leak, strum), first is null ? null
                    : new(Hear(first, leak with { Late = leak.Late + Reopened }, strum), ukulele.Lowest, ukulele.End,
                        first.Frames)));

            float[] Hear(PlayedSong song, Leak leak, double strum)
            {
                var sound = Noise.Pink(song.Seconds, 0.0005, 1);
                sound.Add(song.Heard.WithClockDrift(leak.Drift), leak.Late, leak.Level);
                if (strum > 0)
                    sound.Add(Play(song, ukulele, strum, isRight: true, isOnce: false), 0.1);
                return leak.HasGain ? CheapMicrophone.Record(sound) : sound;
            }
        }
    }

    /// <summary>How a microphone hears the song.</summary>
    /// <param name="Late">In seconds.</param>
    /// <param name="Drift">How much slower its clock is than that of the loudspeaker, in millionths.</param>
    private sealed record Leak(double Level, double Late = 0.1, int Drift = 0, bool HasGain = false)
    {
        public override string ToString() =>
            $"{Level:0.000} {Late:0.00} s {(Drift == 0 ? "" : $"{Drift} ppm")}{(HasGain ? "gain" : "")}";
    }

    /// <summary>The part of the chords that count.</summary>
    private static double Count(PlayedSong song, Ukulele ukulele, float[] heard, ChordJudge? before = null)
    {
        ChordJudge judge = new(heard, ukulele.Lowest, ukulele.End, song.Frames, before);
        return song.Chords.Average(chord => judge.FindAcceptance(ukulele.Notes(chord.Name), chord.At) < chord.End ? 1.0 : 0);
    }

    /// <summary>One strum on each beat, or only one for each chord, and none quite like the others.</summary>
    private static float[] Play(PlayedSong song, Ukulele ukulele, double level, bool isRight, bool isOnce)
    {
        var wrong = Others.First(other => song.Chords.All(chord => chord.Name != other));
        var strings = new NylonStrings(song.Chords.Length);
        var random = new Random(1);
        var sound = Sound.Silence(song.Seconds);
        double[] beats = isOnce ? [.. song.Chords.Select(static chord => chord.At), song.Chords[^1].End] : song.Beats;
        foreach (var (beat, next) in beats.Zip(beats.Skip(1)))
        {
            var wanted = song.Chords.LastOrDefault(chord => chord.At < beat + 0.01).Name;
            if (wanted is null || next > song.Seconds)
                continue;
            var strum = Strum.Play(ukulele.Notes(isRight ? wanted : wrong), strings.Play, next - beat, random.Next());
            var late = 0.03 * (random.NextDouble() - 0.3);
            sound.Add(strum.WithStruckLevel(level * (0.7 + 0.6 * random.NextDouble())), beat + late);
        }

        return sound;
    }
}
