/*
 * Picks the config that fits the layout type, turns its columns into a left inset and a width, and
 * writes both to the rectangle. Only horizontal values change, and without an enabled config
 * nothing does.
 */
namespace Orvo.UI;

/// <summary>Positions its object in the column grid.</summary>
public sealed class UIComponentColumnTransformModifier : BasicUIComponentModifier
{
    public required IReadOnlyList<UIComponentColumnTransformConfig> TransformConfigs { get; init; }

    public override void Refresh()
    {
        if (RectTransform is not { } rect
            || FindBest(TransformConfigs, static c => c.LayoutType) is not { Enabled: true } config)
        {
            return;
        }

        var (inset, size) = CalculateColumnSpan(config);
        // With both anchors on the parent's left edge, the horizontal size delta is the width
        // itself.
        rect.AnchorMin = new(0, rect.AnchorMin.Y);
        rect.AnchorMax = new(0, rect.AnchorMax.Y);
        rect.SizeDelta = new(size, rect.SizeDelta.Y);
        // The position is that of the pivot: inset 100, width 200 and pivot 0.5 give 200.
        rect.Position = new(inset + size * rect.Pivot.X, rect.Position.Y);
    }

    private static (float Inset, float Size) CalculateColumnSpan(UIComponentColumnTransformConfig config)
    {
        var padding = LayoutManager.PaddingWidth;
        var gutter = LayoutManager.GutterWidth;
        var columnWidth = LayoutManager.ColumnWidth;
        var columnCount = LayoutManager.ColumnsCount;
        var span = config.SpanColumns;
        var columnOnPage = config.ColumnIndex + (config.IsWrapped ? config.WrapperColumn : 0);
        var leftGap = columnOnPage != 0 ? gutter : padding;
        // A wrapped object counts from its wrapper, so the page margin is left out. With padding
        // 16, gutter 8 and columns of 50, index 2 gives 16 + 58 * 2 = 132 unwrapped.
        var inset = (config.IsWrapped ? 0 : padding) + (columnWidth + gutter) * config.ColumnIndex;
        // An object that spans no column and extends to the right is only the gap after its column.
        if (config.BleedToRight && span == 0)
            return (inset + columnWidth, columnOnPage == columnCount - 1 ? padding : gutter);

        var size = span >= 1 ? columnWidth * span + gutter * (span - 1) : 0;
        if (config.BleedToLeft)
        {
            inset = inset - leftGap;
            size = size + leftGap;
        }
        // An object that ends with the last column has the page margin to its right, not a gutter.
        if (config.BleedToRight)
            size += span + columnOnPage == columnCount ? padding : gutter;
        if (config.WrapperBleedToLeft)
            inset += leftGap;
        return (inset, size);
    }
}
