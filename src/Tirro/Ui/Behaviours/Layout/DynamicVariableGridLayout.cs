/*
 * Breaks the children into rows by their preferred widths, and derives both the measured size and
 * the positions from these rows. GetRows computes them afresh for each call and keeps nothing. It
 * depends on the object's current width, so the width has to be set before heights are measured or
 * children are placed.
 */
namespace Tirro.UI;

/// <summary>Lays out children of different widths in rows, like words in a text. Children of a row are as high as the
/// highest.</summary>
public sealed class DynamicVariableGridLayout : LayoutGroup
{
    private float _spacingX = 8;
    private float _spacingY = 8;

    public float SpacingX { get => _spacingX; set => Set(ref _spacingX, value); }

    public float SpacingY { get => _spacingY; set => Set(ref _spacingY, value); }

    /// <summary>Whether to fit the object's height to the rows. It has no effect inside another group, which sets the
    /// height itself.</summary>
    public bool AutoAdjustHeight { get; init; } = true;

    protected override LayoutSize MeasureContent(int axis)
    {
        if (axis == 1)
        {
            // Rows of 20 and 30 with a spacing of 8 need 58 plus padding. Without children only
            // the padding remains.
            return GetRows().Select(static row => row.Height).ToArray() is { Length: > 0 } heights
                ? Size(heights.Sum() + SpacingY * (heights.Length - 1) + Padding.Total(1)) : Size(Padding.Total(1));
        }

        float[] widths = [.. ArrangedChildren.Select(static child => Layout.Measure(child, 0).Preferred)];
        // The first value fits the widest child alone, the second all children in one row: 50, 70
        // and 40 give 70 and 176, plus padding.
        return new(
            widths.DefaultIfEmpty().Max() + Padding.Total(0),
            widths.Sum() + SpacingX * Math.Max(0, widths.Length - 1) + Padding.Total(0));

        static LayoutSize Size(float height) => new(height, height);
    }

    public override void Arrange(int axis)
    {
        var y = Padding.Top;
        foreach (var (children, height) in GetRows())
        {
            var x = Padding.Left;
            foreach (var (child, width) in children)
            {
                if (axis == 0)
                    PlaceChild(child, 0, x, width);
                else
                    PlaceChild(child, 1, y, height);
                x += width + SpacingX;
            }

            y += height + SpacingY;
        }

        // Changing the height here can't move a child to another row, since rows depend on the
        // width only.
        if (axis == 1 && AutoAdjustHeight && Object.Parent?.Get<LayoutGroup>() is null)
            Rect.Height = Measure(1).Preferred;
    }

    private IEnumerable<(IReadOnlyList<(SceneObject Child, float Width)> Children, float Height)> GetRows()
    {
        List<(SceneObject, float)> row = [];
        var end = Rect.Width - Padding.Right;
        var x = Padding.Left;
        var height = 0f;
        foreach (var child in ArrangedChildren)
        {
            var width = Layout.Measure(child, 0).Preferred;
            // A child wider than the object still gets a row, as the first one is never wrapped.
            // With a width of 200 and no padding, 90 and 90 share a row (98 + 90 = 188), and a
            // further 50 wraps (196 + 50 = 246).
            if (row.Count > 0 && x + width > end)
            {
                yield return (row, height);
                // A new list, because the caller may still hold the one just returned.
                row = [];
                x = Padding.Left;
                height = 0;
            }

            row.Add((child, width));
            x += width + SpacingX;
            height = Math.Max(height, Layout.Measure(child, 1).Preferred);
        }

        if (row.Count > 0)
            yield return (row, height);
    }
}
