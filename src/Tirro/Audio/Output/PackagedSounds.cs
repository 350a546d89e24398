using System.Collections.Concurrent;
using Modules.Audio.Tuner;

namespace Modules.Audio;

/// <summary>The packaged sounds. Most are read once, when they are first needed.</summary>
internal static class PackagedSounds
{
    private static readonly string[] EffectNames =
    [
        "ShortCompletion", "QuizCorrect1", "QuizWrong2", "UkeFanfare_PitchUp", "UnitComplete", "DiplomaClaimed",
        "ModuleComplete", "Stamp", .. Enumerable.Range(1, 16).Select(static star => $"Starpluck_{star}"),
    ];

    private static readonly int[] OpenStringNotes = [50, 55, 59, 60, 62, 64, 66, 67, 69, 71];

    private static readonly string[] StrokeNames = ["down", "up", "muted"];

    private static readonly ConcurrentDictionary<string, Lazy<SoundClip>> Clips = new();

    private static readonly ConcurrentDictionary<string, WeakReference<SoundClip>> Loops = new();

    private static IEnumerable<string> RecordedChords =>
        Directory.EnumerateFiles(Path.Combine(Folders.Packaged, "sounds", "strums"), "*-down.wav")
            .Select(static file => Path.GetFileName(file)[..^"-down.wav".Length]);

    /// <summary>The sound effects, which are played by name.</summary>
    public static IReadOnlyList<Sound> SoundEffects =>
        [.. EffectNames.Select(static name => new Sound(name, GetLazy("effects/" + name)))];

    /// <summary>The reference tones for the open strings of all tunings.</summary>
    public static IReadOnlyList<TunerPlayer.Note> ReferenceTones =>
        [.. OpenStringNotes.Select(static pitch => new TunerPlayer.Note(pitch, GetLazy($"tones/{pitch}")))];

    public static SoundClip InTune => Get("in-tune");

    /// <summary>Reads a sound by its path in the folder of sounds, without the extension.</summary>
    public static SoundClip Get(string name) => GetLazy(name).Value;

    /// <summary>Reads a sound without caching it.</summary>
    public static SoundClip Read(string name) =>
        SoundClip.Decode(File.ReadAllBytes(Path.Combine(Folders.Packaged, "sounds", name + ".wav")), name);

    public static bool HasStrokes(string chord) => RecordedChords.Contains(chord);

    /// <summary>The strokes of a chord: down, up and muted.</summary>
    public static IReadOnlyList<SoundClip> GetStrokes(string chord) =>
        [.. StrokeNames.Select(stroke => Get($"strums/{chord}-{stroke}"))];

    /// <summary>The clicks of the metronome, in the order that <see cref="Strumming.Strumminator"/> expects.</summary>
    public static IReadOnlyList<SoundClip> Clicks =>
        [Get("clicks/accent"), Get("clicks/second-accent"), Get("clicks/plain")];

    /// <summary>Reads a loop by its path in the content. Loops are large, so only a weak reference is cached.</summary>
    public static Task<SoundClip> ReadLoopAsync(string path) => Task.Run(() =>
    {
        if (Loops.TryGetValue(path, out var cachedLoop) && cachedLoop.TryGetTarget(out var loop))
            return loop;
        loop = SoundClip.Decode(File.ReadAllBytes(Path.Combine(Folders.Packaged, path)), path);
        Loops[path] = new(loop);
        return loop;
    });

    /// <summary>Registers the strokes of all chords as assets: down, up and muted.</summary>
    public static void RegisterStrokes(Assets assets)
    {
        foreach (var chord in RecordedChords.Select(static name => "strums/" + name))
        {
            if (assets.FindKeys(chord).Count > 0)
                continue;
            foreach (var stroke in StrokeNames)
                assets.Add($"{chord}-{stroke}", () => Read($"{chord}-{stroke}"), chord);
        }
    }

    private static Lazy<SoundClip> GetLazy(string name) => Clips.GetOrAdd(name, static name => new(() => Read(name)));
}
