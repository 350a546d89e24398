namespace Modules.Audio;

/// <summary>A track to jam along with. It is read when it is needed, since it is large.</summary>
public sealed record JamClip(string JamClipId, Func<Task<SoundClip>> Read)
{
    public string Name => JamClipId.Split('\n')[0];

    /// <summary>The chords, one for each bar, from the second line of the id.</summary>
    public IReadOnlyList<string> Chords { get; } = JamClipId.Split('\n') is [_, var chords] ? chords.Split(' ') : [];

    /// <summary>The number of beats in a bar.</summary>
    public int Beats { get; init; } = 4;

    /// <summary>The tempo, in beats a minute.</summary>
    public double Tempo { get; init; } = 60;
}

/// <summary>An exercise with the tracks to choose from.</summary>
public sealed record JamExerciseDefinition(string? ExerciseId, IReadOnlyList<JamClip> ExerciseClips);

/// <summary>Provides the tracks to jam along with.</summary>
public sealed class JamExerciseProvider
{
    public IReadOnlyList<JamExerciseDefinition> Exercises { get; init; } = [];

    /// <summary>Reads the packaged jams.</summary>
    public static JamExerciseProvider ReadPackaged() => new()
    {
        Exercises =
        [
            .. JsonNode.Parse(File.ReadAllText(Path.Combine(Folders.Packaged, "loops", "jams.json"))).Items.Select(
                static jam => new JamExerciseDefinition(jam["exerciseId"].AsText,
                [
                    .. jam["exerciseClips"].Items.Select(static track => new JamClip(
                        track["jamClipId"].AsText, () => PackagedSounds.ReadLoopAsync(track["jamClip"].AsText))
                    {
                        Beats = track["beats"].AsInt, Tempo = track["tempo"].AsDouble,
                    }),
                ])),
        ],
    };

    /// <summary>Finds the first jam whose id is contained in a text.</summary>
    public JamExerciseDefinition GetExercise(string exerciseId) =>
        Exercises.FirstOrDefault(e => e.ExerciseId is { } id && exerciseId.Contains(id, StringComparison.Ordinal))
            ?? new(null, []);
}
