/*
 * Lays children out one after another along a main axis and side by side within the other, with a
 * subclass only choosing which axis is which. Measuring adds up the children's sizes along the
 * main axis and takes the largest across it. Arranging first gets that total, then divides the
 * object's actual size into one cell per child and places each child in its cell. Both steps
 * refill the same child list for a single axis, so its sizes are valid only for the axis collected
 * last.
 */
namespace Engine;

/// <summary>Arranges the children in a row or a column.</summary>
public abstract class LinearGroup : LayoutGroup
{
    private readonly List<(SceneObject Child, LayoutSize Size)> _children = [];
    private float _spacing;
    private bool _isReversed;
    private (bool X, bool Y) _controlsSize = (true, true);
    private (bool X, bool Y) _forcesExpansion;
    private (bool X, bool Y) _usesScale;

    public float Spacing { get => _spacing; set => Set(ref _spacing, value); }

    public bool Reverse { get => _isReversed; set => Set(ref _isReversed, value); }

    /// <summary>Whether the group sets the width and the height of the children.</summary>
    public (bool X, bool Y) ControlSize { get => _controlsSize; set => Set(ref _controlsSize, value); }

    /// <summary>Whether the children share all remaining space, even if they don't ask for it.</summary>
    public (bool X, bool Y) ForceExpand { get => _forcesExpansion; set => Set(ref _forcesExpansion, value); }

    /// <summary>Whether the space of a child depends on its scale.</summary>
    public (bool X, bool Y) UseScale { get => _usesScale; set => Set(ref _usesScale, value); }

    /// <summary>0 for a row, 1 for a column.</summary>
    protected abstract int MainAxis { get; }

    protected internal override bool SetsSize(int axis) => IsSet(_controlsSize, axis);

    protected override LayoutSize MeasureContent(int axis)
    {
        CollectChildren(axis);
        var min = 0f;
        var preferred = 0f;
        var flexible = 0f;
        foreach (var (_, size) in _children)
        {
            if (axis == MainAxis)
            {
                min = min + size.Min;
                preferred = preferred + size.Preferred;
                flexible = flexible + size.Flexible;
            }
            else
            {
                (min, preferred, flexible) =
                    (Math.Max(min, size.Min), Math.Max(preferred, size.Preferred), Math.Max(flexible, size.Flexible));
            }
        }

        // Spacing lies only between children, so three of them add two gaps and an empty group
        // adds none. The flexible part is a weight, not a length, and gets no extra.
        var extra = Padding.Total(axis) + (axis == MainAxis ? _spacing * Math.Max(0, _children.Count - 1) : 0);
        return new(min + extra, preferred + extra, flexible);
    }

    public override void Arrange(int axis)
    {
        var requested = Measure(axis);
        // Measure may return a result cached in this pass without touching the list, which can
        // then still hold the other axis.
        CollectChildren(axis);
        if (axis == MainAxis)
            ArrangeMainAxis(axis, requested);
        else
            ArrangeCrossAxis(axis);
    }

    private void ArrangeMainAxis(int axis, LayoutSize requested)
    {
        var available = Object.Rect.Size[axis];
        // Both values include padding and spacing, so they can be compared directly.
        var surplus = available - requested.Preferred;
        var offset = Padding.Leading(axis);
        var share = 0f;
        if (surplus > 0)
        {
            // With a surplus of 100 and flexible parts of 1 and 3, the children gain 25 and 75.
            // Without flexible parts, the alignment shifts the whole row instead.
            if (requested.Flexible > 0)
                share = surplus / requested.Flexible;
            else
                offset += FindContentStart(axis, surplus, 0);
        }

        // With too little space, all children shrink by the same part of the difference to their minimum.
        var growth = requested.Preferred > requested.Min
            ? Math.Clamp((available - requested.Min) / (requested.Preferred - requested.Min), 0, 1) : 1;
        foreach (var (child, size) in _children)
        {
            var cell = size.Min + (size.Preferred - size.Min) * growth + size.Flexible * share;
            PlaceInCell(child, axis, offset, cell);
            offset += cell + _spacing;
        }
    }

    private void ArrangeCrossAxis(int axis)
    {
        var available = Object.Rect.Size[axis] - Padding.Total(axis);
        foreach (var (child, size) in _children)
        {
            // The minimum wins even if the cell then overflows: a minimum of 50 in 40 available
            // stays 50.
            var cell = Math.Max(size.Min, size.Flexible > 0 ? available : Math.Min(available, size.Preferred));
            PlaceInCell(child, axis, Padding.Leading(axis) + FindContentStart(axis, available, cell), cell);
        }
    }

    private void PlaceInCell(SceneObject child, int axis, float offset, float cell)
    {
        var scale = IsSet(_usesScale, axis) ? child.Rect.Scale[axis] : 1;
        // Dividing by the scale makes the visible size fill the cell. A scale of 0 would divide by
        // zero, so the cell size is used as it is.
        var size = IsSet(_controlsSize, axis) ? (scale == 0 ? cell : cell / scale) : child.Rect.Size[axis];
        // A child is scaled about its pivot, but its visible edge has to be at the start of the cell.
        var pivot = axis == 0 ? child.Rect.Pivot.X : 1 - child.Rect.Pivot.Y;
        // At scale 0.5, a cell of 100 gives a size of 200. With a centred pivot the rectangle
        // starts 50 before the cell, and its visible part covers exactly 0 to 100.
        PlaceChild(child, axis, offset + FindContentStart(axis, cell, size * scale) - size * (1 - scale) * pivot, size);
    }

    private void CollectChildren(int axis)
    {
        _children.Clear();
        foreach (var child in Object.ChildList)
        {
            if (IsInLayout(child))
                _children.Add((child, MeasureChild(child, axis)));
        }

        if (_isReversed)
            _children.Reverse();
    }

    private LayoutSize MeasureChild(SceneObject child, int axis)
    {
        var currentSize = child.Rect.Size[axis];
        // A child that keeps its own size asks for it as both minimum and preferred, so it never
        // shrinks.
        var size = IsSet(_controlsSize, axis) ? Layout.Measure(child, axis) : new(currentSize, currentSize);
        if (IsSet(_forcesExpansion, axis))
            size = size with { Flexible = Math.Max(1, size.Flexible) };
        // Flexible stays unscaled because it is a share of the surplus.
        if (IsSet(_usesScale, axis))
            size = new(size.Min * child.Rect.Scale[axis], size.Preferred * child.Rect.Scale[axis], size.Flexible);
        return size;
    }

    private static bool IsSet((bool X, bool Y) flags, int axis) => axis == 0 ? flags.X : flags.Y;
}

public sealed class HorizontalGroup : LinearGroup
{
    protected override int MainAxis => 0;
}

public sealed class VerticalGroup : LinearGroup
{
    protected override int MainAxis => 1;
}
