using System.Collections.Concurrent;
using Modules.Audio.Tuner;

namespace Modules.Audio;

/// The sounds that come with the application. Each is read once, when it is first wanted.
internal static class PackagedSounds
{
    private static readonly string[] Effects =
    [
        "ShortCompletion", "QuizCorrect1", "QuizWrong2", "UkeFanfare_PitchUp", "UnitComplete", "DiplomaClaimed",
        "ModuleComplete", "Stamp", .. Enumerable.Range(1, 16).Select(static star => $"Starpluck_{star}"),
    ];

    private static readonly int[] OpenStrings = [50, 55, 59, 60, 62, 64, 66, 67, 69, 71];

    private static readonly string[] Strokes = ["down", "up", "muted"];

    private static readonly ConcurrentDictionary<string, Lazy<SoundClip>> Clips = new();

    private static readonly ConcurrentDictionary<string, WeakReference<SoundClip>> Loops = new();

    private static IEnumerable<string> RecordedChords =>
        Directory.EnumerateFiles(Path.Combine(Folders.Packaged, "sounds", "strums"), "*-down.wav")
            .Select(static file => Path.GetFileName(file)[..^"-down.wav".Length]);

    /// What is played by its name.
    public static IReadOnlyList<Sound> Library =>
        [.. Effects.Select(static name => new Sound(name, Find("effects/" + name)))];

    /// How the open strings of every tuning have to sound.
    public static IReadOnlyList<TunerPlayer.Note> Tones =>
        [.. OpenStrings.Select(static pitch => new TunerPlayer.Note(pitch, Find($"tones/{pitch}")))];

    public static SoundClip InTune => Get("in-tune");

    /// A sound by its place in the folder of sounds, without the ending.
    public static SoundClip Get(string name) => Find(name).Value;

    /// Every chord that was recorded, stroked down.
    public static IReadOnlyList<Sound> Chords =>
        [.. RecordedChords.Select(static chord => new Sound(chord, Find($"strums/{chord}-down")))];

    public static bool HasStrums(string chord) => RecordedChords.Contains(chord);

    /// Down, up, and muted.
    public static IReadOnlyList<SoundClip> StrumsOf(string chord) =>
        [.. Strokes.Select(stroke => Get($"strums/{chord}-{stroke}"))];

    /// Accents and beats of a metronome, in the order that a <see cref="Strumming.Strumminator"/> wants them.
    public static IReadOnlyList<SoundClip> Clicks =>
        [Get("clicks/accent"), Get("clicks/second-accent"), Get("clicks/plain")];

    /// Music that goes round, by its path below the content. It is large, so whoever wants it keeps it. Who comes back
    /// to it soon finds it unpacked.
    public static Task<SoundClip> ReadLoopAsync(string path) => Task.Run(() =>
    {
        if (Loops.TryGetValue(path, out var known) && known.TryGetTarget(out var loop))
            return loop;
        loop = SoundClip.Decode(File.ReadAllBytes(Path.Combine(Folders.Packaged, path)), path);
        Loops[path] = new(loop);
        return loop;
    });

    /// Lets others load the strokes of a chord by its name: down, up, and muted.
    public static void OfferStrums(Assets assets)
    {
        foreach (var chord in RecordedChords.Select(static name => "strums/" + name))
        {
            if (assets.Locate(chord).Count > 0)
                continue;
            foreach (var stroke in Strokes)
                assets.Add($"{chord}-{stroke}", () => Read($"{chord}-{stroke}"), chord);
        }
    }

    private static Lazy<SoundClip> Find(string name) => Clips.GetOrAdd(name, static name => new(() => Read(name)));

    private static SoundClip Read(string name) =>
        SoundClip.Decode(File.ReadAllBytes(Path.Combine(Folders.Packaged, "sounds", name + ".wav")), name);
}
