namespace Tirro.Shell;

/// <summary>Stretches the cells of its object's grid to fill the width or the height.</summary>
public sealed class AdjustGridLayoutCellSize : LifecycleBehaviour, ISizeChanged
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

    public Axis Expand { get; init; }

    public RatioMode Ratio { get; init; }

    /// <summary>The other side of a cell, relative to the stretched one.</summary>
    public float CellRatio { get; init; } = 1;

    public void SizeChanged() => UpdateCellSize();

    public void UpdateCellSize()
    {
        if (Object.Get<GridGroup>() is not { } grid)
            return;
        var axis = (int)Expand;
        var count = Math.Max(1, Math.Max(grid.Columns, grid.Rows));
        var stretched = (Rect.Size[axis] - grid.Padding.Total(axis) - grid.Spacing[axis] * (count - 1)) / count;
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

    /// <summary>Waits until the layout has changed, since other components may change the grid's columns.</summary>
    protected override void StartStep() => SubscribeUntilDestroy(
        LayoutManager.Instance?.Orientation, _ => CoroutineHost.StartCoroutine(UpdateAfterLayout()));

    private IEnumerator<Wait> UpdateAfterLayout()
    {
        yield return Wait.EndOfFrame;
        if (Exists)
            UpdateCellSize();
    }
}
