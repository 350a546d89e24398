namespace Modules.Audio;

/// <summary>A jam: a backing track to which the learner plays freely.</summary>
/// <param name="JamClipId">The jam's name. A second line may contain its chords.</param>
/// <param name="Read">Reads the sound, which is large.</param>
public sealed record JamClip(string JamClipId, Func<Task<SoundClip>> Read)
{
    public string Name => JamClipId.Split('\n')[0];

    /// <summary>The chords, one for each bar. Empty if the id has no second line.</summary>
    public IReadOnlyList<string> Chords { get; } = JamClipId.Split('\n') is [_, var chords] ? chords.Split(' ') : [];

    /// <summary>The number of beats in a bar.</summary>
    public int Beats { get; init; } = 4;

    /// <summary>The tempo, in beats a minute.</summary>
    public double Tempo { get; init; } = 60;
}

/// <summary>An exercise with the jams to choose from.</summary>
public sealed record JamExerciseDefinition(string? ExerciseId, IReadOnlyList<JamClip> ExerciseClips);

/// <summary>Provides the jams of each exercise.</summary>
public sealed class JamExerciseProvider
{
    public IReadOnlyList<JamExerciseDefinition> Exercises { get; init; } = [];

    /// <summary>Reads the packaged exercises, with the jams of each.</summary>
    public static JamExerciseProvider ReadPackaged() => new()
    {
        Exercises =
        [
            .. JsonNode.Parse(File.ReadAllText(Path.Combine(Folders.Packaged, "loops", "jams.json"))).Items.Select(
                static exercise => new JamExerciseDefinition(exercise["exerciseId"].AsText,
                [
                    .. exercise["exerciseClips"].Items.Select(static track => new JamClip(
                        track["jamClipId"].AsText, () => PackagedSounds.ReadLoopAsync(track["jamClip"].AsText))
                    {
                        Beats = track["beats"].AsInt, Tempo = track["tempo"].AsDouble,
                    }),
                ])),
        ],
    };

    /// <summary>Finds the first exercise whose id is contained in a text. If there is none, the result has no
    /// jams.</summary>
    public JamExerciseDefinition GetExercise(string exerciseId) =>
        Exercises.FirstOrDefault(e => e.ExerciseId is { } id && exerciseId.Contains(id, StringComparison.Ordinal))
            ?? new(null, []);
}
