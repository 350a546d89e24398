namespace Tirro.PlayAlong;

/// <summary>A version of a song's sound that the learner can choose, and its button.</summary>
public sealed record ToggleItem(SongStreamVersion State, string Info)
{
    /// <summary>Shown while the version is chosen, in place of <see cref="Inactive"/>.</summary>
    public required Group Active { get; init; }
    public required Group Inactive { get; init; }

    public required RectNode RectTransform { get; init; }
}
