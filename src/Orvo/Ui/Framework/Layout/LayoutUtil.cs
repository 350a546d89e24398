namespace Orvo.UI;

/// Shows the grid of columns, for whoever lays out a page.
public sealed class LayoutUtil : BasicUIComponentModifier
{
    private bool _showColumns = true;

    /// Holds more columns than any screen has, in a row.
    public required SceneObject ColumnsContainer { get; init; }

    public bool ShowColumns
    {
        get => _showColumns;
        set
        {
            _showColumns = value;
            Refresh();
        }
    }

    public override void Refresh()
    {
        ColumnsContainer.Active = _showColumns;
        if (!_showColumns || LayoutManager.Instance is null)
            return;
        if (ColumnsContainer.Get<HorizontalGroup>() is { } row)
            (row.Padding, row.Spacing) = (new(MathF.Round(LayoutManager.PaddingWidth), 0), LayoutManager.GutterWidth);
        foreach (var (index, column) in ColumnsContainer.Children.Index())
            column.Active = index < LayoutManager.ColumnsCount;
    }
}
