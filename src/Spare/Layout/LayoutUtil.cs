namespace Orvo.UI;

/// <summary>Shows the grid of columns, for whoever lays out a page.</summary>
public sealed class LayoutUtil : BasicUIComponentModifier
{
    /// <summary>Holds more columns than any screen has, in a row.</summary>
    public required SceneObject ColumnsContainer { get; init; }

    /// <summary>For whoever draws lines between the columns; the columns themselves don't follow it.</summary>
    public bool ShowGrid { get; set => Change(out field, value); } = true;

    public bool ShowColumns { get; set => Change(out field, value); } = true;

    public override void Refresh()
    {
        ColumnsContainer.Active = ShowColumns;
        if (!ShowColumns || LayoutManager.Instance is null)
            return;
        if (ColumnsContainer.Get<HorizontalGroup>() is { } row)
        {
            row.Padding = new(MathF.Round(LayoutManager.PaddingWidth), 0);
            row.Spacing = LayoutManager.GutterWidth;
        }
        foreach (var (index, column) in ColumnsContainer.Children.Index())
            column.Active = index < LayoutManager.ColumnsCount;
    }

    private void Change(out bool field, bool value)
    {
        field = value;
        Refresh();
    }
}
