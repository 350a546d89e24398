using Support.Measures;
using Support.Sounds;

namespace Figures;

/// <summary>Measures how many chords are accepted while the microphone records the song from a loudspeaker: for
/// learners who play the right chord, always another one, or nothing.</summary>
internal static class LoudspeakerLeakage
{
    private const double FirmStrumLevel = 0.07, SoftStrumLevel = 0.02;

    /// <summary>The change of latency when the devices are opened again.</summary>
    private const double ReopeningSeconds = 0.01;

    /// <summary>Firm strums are 11 dB louder than a song at 0.02.</summary>
    private static readonly LeakageCase[] Cases =
    [
        new("headphones", 0, 0.1),
        new("soft song", 0.007, 0.1),
        new("song", 0.02, 0.03),
        new("song, 100 ms later", 0.02, 0.1),
        new("song, 250 ms later", 0.02, 0.25),
        new("loud song", 0.05, 0.1),
        new("song, automatic gain", 0.02, 0.1, HasGain: true),
        new("song, dropouts", 0.02, 0.1, HasDropouts: true),
        new("loud song, dropouts", 0.05, 0.1, HasDropouts: true),
    ];

    private static readonly int[] Songs = [101, 108, 118, 120];

    /// <summary>Chords that don't occur in the song, because the previous or next chord could be accepted for a
    /// moment.</summary>
    private static readonly string[] WrongChords = ["F", "Em", "Dm", "D", "Am"];

    public static void Print()
    {
        Ukulele standard = new("standard");
        var songs = Songs.AsParallel().Select(static id => new PlayedSong(id)).ToArray();
        Console.WriteLine(
            "\nSong out of a loudspeaker   firm: right  wrong     soft: right  wrong     once a chord     silent");
        foreach (var (name, level, delay, hasGain, hasDropouts) in Cases)
        {
            Console.WriteLine($"{name,-26}{Counted(FirmStrumLevel, true),14:P0}{Counted(FirmStrumLevel, false),7:P0}"
                + $"{Counted(SoftStrumLevel, true),16:P0}{Counted(SoftStrumLevel, false),7:P0}"
                + $"{Counted(FirmStrumLevel, true, isOnce: true),17:P0}{Counted(0, true),11:P0}");

            double Counted(double strum, bool isRight, bool isOnce = false) =>
                songs.AsParallel().WithDegreeOfParallelism(4).Average(song =>
                {
                    var dropouts = hasDropouts ? new Dropouts(song.FromLoudspeaker.Length, song.Chords.Length) : null;
                    var sound = Noise.Pink(song.Seconds, 0.0005, 1);
                    sound.Add(dropouts?.Apply(song.FromLoudspeaker) ?? song.FromLoudspeaker, delay, level);
                    if (strum > 0)
                        sound.Add(Play(song, standard, strum, isRight, isOnce, dropouts), delay);
                    if (hasGain)
                        sound = CheapMicrophone.Record(sound);
                    return MeasureAcceptance(song, standard, sound, dropouts: dropouts);
                });
        }
    }

    /// <summary>Measures whole songs that leak from headphones or a loudspeaker. All chords of a soft player should be
    /// accepted, and hardly any in silence.</summary>
    /// <param name="first">What was played right before each of them.</param>
    public static void PrintWholeSongs(PlayedSong? first = null)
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
            Console.WriteLine($"{tuning,-14}{leak,-25}{Counted(SoftStrumLevel),12:P1}{Counted(0),10:P1}");

            double Counted(double strum) => songs.AsParallel().WithDegreeOfParallelism(4).Average(song =>
                MeasureAcceptance(song, ukulele, Hear(song, leak, strum), first is null ? null
                    : new(Hear(first, leak with { Late = leak.Late + ReopeningSeconds }, strum), ukulele.LowestNote, ukulele.EndNote,
                        first.Frames)));

            float[] Hear(PlayedSong song, Leak leak, double strum)
            {
                var sound = Noise.Pink(song.Seconds, 0.0005, 1);
                sound.Add(song.FromLoudspeaker.WithClockDrift(leak.Drift), leak.Late, leak.Level);
                if (strum > 0)
                    sound.Add(Play(song, ukulele, strum, isRight: true, isOnce: false), 0.1);
                return leak.HasGain ? CheapMicrophone.Record(sound) : sound;
            }
        }
    }

    /// <summary>A loudspeaker at some distance.</summary>
    /// <param name="Delay">In seconds.</param>
    /// <param name="HasGain">Whether the microphone has automatic gain.</param>
    /// <param name="HasDropouts">Whether the computer is too busy to mix all of the song in time.</param>
    private sealed record LeakageCase(
        string Name, double Level, double Delay, bool HasGain = false, bool HasDropouts = false);

    /// <summary>How the song reaches the microphone.</summary>
    /// <param name="Late">In seconds.</param>
    /// <param name="Drift">How much slower its clock is than that of the loudspeaker, in millionths.</param>
    private sealed record Leak(double Level, double Late = 0.1, int Drift = 0, bool HasGain = false)
    {
        public override string ToString() =>
            $"{Level:0.000} {Late:0.00} s {(Drift == 0 ? "" : $"{Drift} ppm")}{(HasGain ? "gain" : "")}";
    }

    /// <summary>Returns the share of accepted chords.</summary>
    private static double MeasureAcceptance(
        PlayedSong song, Ukulele ukulele, float[] heard, ChordJudge? before = null, Dropouts? dropouts = null)
    {
        ChordJudge judge = new(heard, ukulele.LowestNote, ukulele.EndNote, song.Frames, before, dropouts);
        return song.Chords.Average(chord =>
            judge.FindAcceptance(ukulele.Notes(chord.Name), HeardAt(chord.At)) < HeardAt(chord.End) ? 1.0 : 0);

        double HeardAt(double seconds) => dropouts?.HeardAt(seconds) ?? seconds;
    }

    /// <summary>Plays slightly varying strums, one per beat or one per chord.</summary>
    private static float[] Play(
        PlayedSong song, Ukulele ukulele, double level, bool isRight, bool isOnce, Dropouts? dropouts = null)
    {
        var wrong = WrongChords.First(other => song.Chords.All(chord => chord.Name != other));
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
            var start = (dropouts?.HeardAt(beat) ?? beat) + 0.03 * (random.NextDouble() - 0.3);
            sound.Add(strum.WithStruckLevel(level * (0.7 + 0.6 * random.NextDouble())), start);
        }

        return sound;
    }
}
