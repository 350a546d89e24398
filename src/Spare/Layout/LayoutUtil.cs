namespace Orvo.UI;

/// <summary>Shows the column grid, for developers who design a page.</summary>
public sealed class LayoutUtil : BasicUIComponentModifier
{
    /// <summary>The container of the columns, of which there are more than any screen has.</summary>
    public required SceneObject ColumnsContainer { get; init; }

    /// <summary>Whether lines between the columns are shown. Has no effect.</summary>
    public bool ShowGrid { get; set => SetAndRefresh(out field, value); } = true;

    public bool ShowColumns { get; set => SetAndRefresh(out field, value); } = true;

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

    private void SetAndRefresh(out bool field, bool value)
    {
        field = value;
        Refresh();
    }
}
