namespace Tirro.PlayAlong;

/// <summary>One version of a song's sound, as the learner can choose it.</summary>
public sealed record ToggleItem(SongStreamVersion State, string Info)
{
    /// <summary>The looks of the chosen one and of the others, which change places.</summary>
    public required Group Active { get; init; }
    public required Group InActive { get; init; }

    public required RectNode RectTransform { get; init; }
}
