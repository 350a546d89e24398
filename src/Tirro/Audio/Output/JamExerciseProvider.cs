namespace Modules.Audio;

public sealed record JamClip(string JamClipId, SoundClip Clip);

public sealed record JamExerciseDefinition(string? ExerciseId, IReadOnlyList<JamClip> ExerciseClips);

/// The clips to jam along with.
public sealed class JamExerciseProvider
{
    public IReadOnlyList<JamExerciseDefinition> Exercises { get; init; } = [];

    /// The first one whose id is a part of the wanted one.
    public JamExerciseDefinition GetExercise(string exerciseId) =>
        Exercises.FirstOrDefault(e => e.ExerciseId is { } id && exerciseId.Contains(id, StringComparison.Ordinal))
            ?? new(null, []);
}
