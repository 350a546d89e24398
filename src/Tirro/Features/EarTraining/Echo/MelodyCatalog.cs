namespace Tirro.EarTraining;

/// <summary>A short tune: its notes as MIDI numbers, and its sound.</summary>
internal sealed record MelodyClip(string MelodyId, int[] Notes, SoundClip? Clip);

/// <summary>Finds tunes by their index or id.</summary>
internal interface IMelodyCatalog
{
    MelodyClip GetMelody(int index);

    MelodyClip GetMelody(string melodyId);
}

/// <summary>The tunes that the application comes with.</summary>
internal sealed class MelodyCatalog(params IReadOnlyList<MelodyClip> melodies) : IMelodyCatalog
{
    /// <summary>The tunes, from two notes to a whole line. All can be played on the first four frets.</summary>
    private static readonly (string Id, int[] Notes)[] Tunes =
    [
        ("Two steps up", [60, 62, 64]), ("And down again", [64, 62, 60]), ("A doorbell", [67, 64]),
        ("A question", [64, 65, 67]), ("Its answer", [67, 65, 64, 60]), ("A hop", [60, 64, 62, 65]),
        ("Over the hill", [60, 64, 67, 64, 60]), ("The way home", [69, 67, 65, 64, 62, 60]),
    ];

    private readonly Dictionary<string, MelodyClip> _melodyDictionary =
        melodies.ToDictionary(static melody => melody.MelodyId);

    public static IEnumerable<string> Ids => Tunes.Select(static tune => tune.Id);

    /// <summary>Renders the tunes with the ear training's instrument, whose recording has to be registered.</summary>
    public static async Task<MelodyCatalog> Render() => new(await Task.WhenAll(Tunes.Select(static async tune =>
        new MelodyClip(tune.Id, tune.Notes, await AsyncAudioProcessor.Render([new(SliceSampler.Get("melody"),
            // The recording of each note is cut into pieces of equal length. A note of the tune has the first two.
            [.. tune.Notes.SelectMany(static note => new[] { $"note_{note}_0", $"note_{note}_1" })])])))));

    public MelodyClip GetMelody(int index) => melodies[index];

    public MelodyClip GetMelody(string melodyId) => _melodyDictionary[melodyId];
}
