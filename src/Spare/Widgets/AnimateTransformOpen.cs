namespace Spare;

/// <summary>A list that opens to the height of its items, as far as there is space.</summary>
public sealed class AnimateTransformOpen : Behaviour
{
    public float StartHeight { get; init; }

    public float EndHeight { get; set; }

    /// <summary>The duration in seconds.</summary>
    public float OpenDuration { get; init; }

    public float MaxHeight { get; init; } = 200;

    public float ItemHeight { get; init; } = 22;

    /// <summary>Sets the final height for this number of items. The first one isn't counted, since it is above the part
    /// that opens.</summary>
    public void SetHeight(int itemAmount) =>
        EndHeight = Math.Min(MaxHeight, ItemHeight * (itemAmount - 1)) is var height and not 0 ? height : ItemHeight;

    protected override void EnableStep() => StartRoutine(Open());

    private IEnumerator<Wait> Open()
    {
        Rect.Height = StartHeight;
        for (var time = 0f; time < OpenDuration; time += Stage.Running.Clock.Delta)
        {
            Rect.Height = EndHeight * time / OpenDuration;
            yield return Wait.NextFrame;
        }

        Rect.Height = EndHeight;
    }
}
