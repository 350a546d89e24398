namespace Orvo.UI;

/// <summary>The settings of a grid on one kind of screen.</summary>
public sealed record UIComponentGridLayoutGroupConfig(LayoutType LayoutType, GridGroup GridLayoutGroup);

/// <summary>Gives the grid on its object other cells on each kind of screen.</summary>
public sealed class UIComponentGridLayoutGroupModifier : BasicUIComponentModifier
{
    public required IReadOnlyList<UIComponentGridLayoutGroupConfig> LayoutElementConfigs { get; init; }

    public override void Refresh()
    {
        var from = Required(LayoutElementConfigs, static c => c.LayoutType).GridLayoutGroup;
        if (Object.Get<GridGroup>() is not { } grid)
            return;
        (grid.Columns, grid.Rows) = (from.Columns, from.Rows);
        (grid.Spacing, grid.CellSize) = (from.Spacing, from.CellSize);
        (grid.FillsColumnsFirst, grid.StartCorner) = (from.FillsColumnsFirst, from.StartCorner);
        (grid.Padding, grid.Alignment) = (from.Padding, from.Alignment);
    }
}
