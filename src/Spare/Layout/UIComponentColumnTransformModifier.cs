namespace Orvo.UI;

/// <summary>Positions its object in the column grid.</summary>
public sealed class UIComponentColumnTransformModifier : BasicUIComponentModifier
{
    public required IReadOnlyList<UIComponentColumnTransformConfig> TransformConfigs { get; init; }

    public override void Refresh()
    {
        if (RectTransform is not { } rect
            || Best(TransformConfigs, static c => c.LayoutType) is not { Enabled: true } config)
        {
            return;
        }

        var (inset, size) = CalculateColumnSpan(config);
        rect.AnchorMin = new(0, rect.AnchorMin.Y);
        rect.AnchorMax = new(0, rect.AnchorMax.Y);
        rect.SizeDelta = new(size, rect.SizeDelta.Y);
        rect.Position = new(inset + size * rect.Pivot.X, rect.Position.Y);
    }

    private static (float Inset, float Size) CalculateColumnSpan(UIComponentColumnTransformConfig config)
    {
        var padding = LayoutManager.PaddingWidth;
        var gutter = LayoutManager.GutterWidth;
        var column = LayoutManager.ColumnWidth;
        var count = LayoutManager.ColumnsCount;
        var span = config.SpanColumns;
        var onPage = config.ColumnIndex + (config.IsWrapped ? config.WrapperColumn : 0);
        var leftGap = onPage != 0 ? gutter : padding;
        var inset = (config.IsWrapped ? 0 : padding) + (column + gutter) * config.ColumnIndex;
        // An object that spans no column and extends to the right is only the gap after its column.
        if (config.BleedToRight && span == 0)
            return (inset + column, onPage == count - 1 ? padding : gutter);

        var size = span >= 1 ? column * span + gutter * (span - 1) : 0;
        if (config.BleedToLeft)
        {
            inset = inset - leftGap;
            size = size + leftGap;
        }
        if (config.BleedToRight)
            size += span + onPage == count ? padding : gutter;
        if (config.WrapperBleedToLeft)
            inset += leftGap;
        return (inset, size);
    }
}
