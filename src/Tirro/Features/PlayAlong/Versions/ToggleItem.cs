namespace Tirro.PlayAlong;

/// <summary>A version of a song that the learner can choose.</summary>
public sealed record ToggleItem(SongStreamVersion State, string Info)
{
    /// <summary>The look of the chosen version, which replaces `Inactive`.</summary>
    public required Group Active { get; init; }
    public required Group Inactive { get; init; }

    public required RectNode RectTransform { get; init; }
}
