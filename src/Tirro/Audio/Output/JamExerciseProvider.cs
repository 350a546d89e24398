namespace Modules.Audio;

/// <summary>A track to jam along with. It is large, and read when it is wanted.</summary>
public sealed record JamClip(string JamClipId, Func<Task<SoundClip>> Read);

public sealed record JamExerciseDefinition(string? ExerciseId, IReadOnlyList<JamClip> ExerciseClips);

/// <summary>The clips to jam along with.</summary>
public sealed class JamExerciseProvider
{
    public IReadOnlyList<JamExerciseDefinition> Exercises { get; init; } = [];

    /// <summary>Those that come with the application.</summary>
    public static JamExerciseProvider ReadPackaged() => new()
    {
        Exercises =
        [
            .. JsonNode.Parse(File.ReadAllText(Path.Combine(Folders.Packaged, "loops", "jams.json"))).Items.Select(
                static jam => new JamExerciseDefinition(jam["exerciseId"].AsText,
                [
                    .. jam["exerciseClips"].Items.Select(static track => new JamClip(
                        track["jamClipId"].AsText, () => PackagedSounds.ReadLoopAsync(track["jamClip"].AsText))),
                ])),
        ],
    };

    /// <summary>The first one whose id is a part of the wanted one.</summary>
    public JamExerciseDefinition GetExercise(string exerciseId) =>
        Exercises.FirstOrDefault(e => e.ExerciseId is { } id && exerciseId.Contains(id, StringComparison.Ordinal))
            ?? new(null, []);
}
