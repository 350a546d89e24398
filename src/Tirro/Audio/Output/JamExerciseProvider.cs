namespace Modules.Audio;

/// <summary>A track to jam along with. It is large, and read when it is wanted.</summary>
public sealed record JamClip(string JamClipId, Func<Task<SoundClip>> Read)
{
    public string Name => JamClipId.Split('\n')[0];

    /// <summary>Of a bar each, again and again. They are the second line of the id.</summary>
    public IReadOnlyList<string> Chords { get; } = JamClipId.Split('\n') is [_, var chords] ? chords.Split(' ') : [];

    /// <summary>Of a bar.</summary>
    public int Beats { get; init; } = 4;

    /// <summary>In beats a minute.</summary>
    public double Tempo { get; init; } = 60;
}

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
                        track["jamClipId"].AsText, () => PackagedSounds.ReadLoopAsync(track["jamClip"].AsText))
                    {
                        Beats = track["beats"].AsInt, Tempo = track["tempo"].AsDouble,
                    }),
                ])),
        ],
    };

    /// <summary>The first one whose id is a part of the wanted one.</summary>
    public JamExerciseDefinition GetExercise(string exerciseId) =>
        Exercises.FirstOrDefault(e => e.ExerciseId is { } id && exerciseId.Contains(id, StringComparison.Ordinal))
            ?? new(null, []);
}
