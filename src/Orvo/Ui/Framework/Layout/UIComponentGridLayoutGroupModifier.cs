namespace Orvo.UI;

/// <summary>The settings of a grid for one layout type.</summary>
public sealed record UIComponentGridLayoutGroupConfig(LayoutType LayoutType, GridGroup GridLayoutGroup);

/// <summary>Applies the settings for the current layout type to the grid on its object.</summary>
public sealed class UIComponentGridLayoutGroupModifier : BasicUIComponentModifier
{
    public required IReadOnlyList<UIComponentGridLayoutGroupConfig> LayoutElementConfigs { get; init; }

    public override void Refresh()
    {
        var from = GetRequired(LayoutElementConfigs, static c => c.LayoutType).GridLayoutGroup;
        if (Object.Get<GridGroup>() is not { } grid)
            return;
        grid.Columns = from.Columns;
        grid.Rows = from.Rows;
        grid.Spacing = from.Spacing;
        grid.CellSize = from.CellSize;
        grid.FillsColumnsFirst = from.FillsColumnsFirst;
        grid.StartCorner = from.StartCorner;
        grid.Padding = from.Padding;
        grid.Alignment = from.Alignment;
    }
}
