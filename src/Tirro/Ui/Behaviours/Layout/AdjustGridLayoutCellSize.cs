namespace Tirro.UI;

/// <summary>Stretches the cells of its object's grid to fill the width or the height.</summary>
public sealed class AdjustGridLayoutCellSize : LifecycleBehaviour, ISizeListener
{
    public enum Axis
    {
        X,
        Y,
    }

    public enum RatioMode
    {
        Free,
        Fixed,
    }

    /// <summary>The side of the object that the cells fill.</summary>
    public Axis Expand { get; init; }

    /// <summary>Whether the other side of a cell follows <see cref="CellRatio"/>, or keeps its length.</summary>
    public RatioMode Ratio { get; init; }

    /// <summary>The other side of a cell, relative to the stretched one.</summary>
    public float CellRatio { get; init; } = 1;

    public void SizeChanged() => UpdateCellSize();

    public void UpdateCellSize()
    {
        if (Object.Get<GridGroup>() is not { } grid)
            return;
        var axis = (int)Expand;
        // A grid fixes its columns or its rows. The other number is 0.
        var count = Math.Max(1, Math.Max(grid.Columns, grid.Rows));
        var stretched = (Rect.Size[axis] - grid.Padding.Total(axis) - grid.Spacing[axis] * (count - 1)) / count;
        // No cell is wider than the window.
        if (Expand == Axis.X)
            stretched = Math.Clamp(stretched, 0, Stage.Running.Surface.Width / Rect.ToWorld.M11);
        var other = Ratio == RatioMode.Fixed ? stretched * CellRatio : grid.CellSize[1 - axis];
        grid.CellSize = Expand == Axis.X ? new(stretched, other) : new(other, stretched);
    }

    protected override void EnableStep()
    {
        base.EnableStep();
        UpdateCellSize();
    }

    /// <summary>Updates the cells after each change of the orientation. It waits for the end of the frame, since other
    /// components may change the grid's columns.</summary>
    protected override void StartStep() => SubscribeUntilDestroy(
        LayoutManager.Instance?.Orientation, _ => CoroutineHost.StartCoroutine(UpdateAfterLayout()));

    private IEnumerator<Wait> UpdateAfterLayout()
    {
        yield return Wait.EndOfFrame;
        if (Exists)
            UpdateCellSize();
    }
}
