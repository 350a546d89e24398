namespace Engine;

/// <summary>Arranges the children in cells of one size.</summary>
public sealed class GridGroup : LayoutGroup
{
    private Vector2 _cell = new(100);
    private Vector2 _spacing;
    private int _columns;
    private int _rows;
    private bool _fillsColumnsFirst;
    private Vector2 _startCorner = new(0, 1);

    public Vector2 CellSize { get => _cell; set => Set(ref _cell, value); }
    public Vector2 Spacing { get => _spacing; set => Set(ref _spacing, value); }

    /// <summary>The number of columns. With 0, as many as fit.</summary>
    public int Columns { get => _columns; set => Set(ref _columns, value); }

    /// <summary>The number of rows. With 0, as many as are needed.</summary>
    public int Rows { get => _rows; set => Set(ref _rows, value); }

    /// <summary>Whether each column is filled before the next one.</summary>
    public bool FillsColumnsFirst { get => _fillsColumnsFirst; set => Set(ref _fillsColumnsFirst, value); }

    /// <summary>The corner of the first child: (0, 1) is the upper left one.</summary>
    public Vector2 StartCorner { get => _startCorner; set => Set(ref _startCorner, value); }

    protected override LayoutSize MeasureContent(int axis)
    {
        var count = ArrangedChildren.Count();
        if (axis == 1)
            return Size(CalculateGridSize(count).Rows, CalculateGridSize(count).Rows);
        if (_columns > 0)
            return Size(_columns, _columns);
        if (_rows > 0)
            return Size(DivideRoundingUp(count, _rows), DivideRoundingUp(count, _rows));
        // Without a given number, the grid would like as many columns as rows.
        return Size(1, (int)MathF.Ceiling(MathF.Sqrt(count)));

        LayoutSize Size(int min, int preferred) => new(Extent(axis, min), Extent(axis, preferred));
    }

    public override void Arrange(int axis)
    {
        List<SceneObject> children = [.. ArrangedChildren];
        if (axis == 0)
        {
            // Sets only the widths. The positions follow in the vertical pass, when the grid's height is known, too.
            foreach (var child in children)
                child.Rect.SetInset(Edge.Left, child.Rect.Position.X, _cell.X);
            return;
        }

        var (columns, rows) = CalculateGridSize(children.Count);
        var used = new Vector2(
            Extent(0, _fillsColumnsFirst ? DivideRoundingUp(children.Count, rows) : Math.Min(columns, children.Count)),
            Extent(1, _fillsColumnsFirst ? Math.Min(rows, children.Count) : DivideRoundingUp(children.Count, columns)));
        var available = Object.Rect.Size;
        for (var i = 0; i < children.Count; i++)
        {
            var (column, row) = _fillsColumnsFirst ? (i / rows, i % rows) : (i % columns, i / columns);
            if (_startCorner.X > 0)
                column = columns - 1 - column;
            if (_startCorner.Y < 1)
                row = rows - 1 - row;
            var left = Padding.Left + FindContentStart(0, available.X, used.X) + column * (_cell.X + _spacing.X);
            var top = Padding.Top + FindContentStart(1, available.Y, used.Y) + row * (_cell.Y + _spacing.Y);
            PlaceChild(children[i], 0, left, _cell.X);
            PlaceChild(children[i], 1, top, _cell.Y);
        }
    }

    private (int Columns, int Rows) CalculateGridSize(int count)
    {
        if (_columns > 0)
            return (_columns, Math.Max(1, DivideRoundingUp(count, _columns)));
        if (_rows > 0)
            return (Math.Max(1, DivideRoundingUp(count, _rows)), _rows);
        // The small addition keeps rounding errors from costing a column.
        var available = Object.Rect.Size - new Vector2(Padding.Total(0), Padding.Total(1)) + _spacing
            + new Vector2(0.001f);
        var fitting = Vector2.Max(Vector2.One, available / Vector2.Max(new(0.001f), _cell + _spacing));
        return _fillsColumnsFirst
            ? (Math.Max(1, DivideRoundingUp(count, (int)fitting.Y)), (int)fitting.Y)
            : ((int)fitting.X, Math.Max(1, DivideRoundingUp(count, (int)fitting.X)));
    }

    private float Extent(int axis, int cells) =>
        Padding.Total(axis) + Math.Max(0, cells * (_cell[axis] + _spacing[axis]) - _spacing[axis]);

    private static int DivideRoundingUp(int count, int divisor) => (count + divisor - 1) / divisor;
}
