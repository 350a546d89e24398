namespace Tirro.PlayAlong;

/// One version of a song's sound, as the learner can choose it.
public sealed record ToggleItem(SongStreamVersion State, string Info)
{
    /// The looks of the chosen one and of the others, which change places.
    public required Group Active { get; init; }
    public required Group InActive { get; init; }

    public required RectNode RectTransform { get; init; }
}
