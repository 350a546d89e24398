namespace Engine;

/// <summary>A component that arranges the children of its object, or fits the object to them. The horizontal pass (axis
/// 0) ends for a whole tree before the vertical one (axis 1) begins, so that heights can depend on widths.</summary>
public interface IArranger
{
    void Arrange(int axis);
}

/// <summary>Arranges the children of its object. Inactive and ignored ones take no space.</summary>
public abstract class LayoutGroup : Component, IArranger, ILayoutElement
{
    private readonly (int Pass, LayoutSize Size)[] _measured = new (int, LayoutSize)[2];
    private Padding _padding;
    private Vector2 _alignment = new(0, 1);

    public Padding Padding { get => _padding; set => Set(ref _padding, value); }

    /// <summary>Where the children are if there is space left: (0, 1) is the upper left corner, (1, 0) the lower right
    /// one.</summary>
    public Vector2 Alignment { get => _alignment; set => Set(ref _alignment, value); }

    public abstract void Arrange(int axis);

    public LayoutSize Measure(int axis)
    {
        if (Layout.Pass == 0)
            return MeasureContent(axis);
        if (_measured[axis].Pass != Layout.Pass)
            _measured[axis] = (Layout.Pass, MeasureContent(axis));
        return _measured[axis].Size;
    }

    protected abstract LayoutSize MeasureContent(int axis);

    /// <summary>Whether the group sets the size of its children along this axis.</summary>
    protected internal virtual bool SetsSize(int axis) => true;

    protected internal override void EnableStep() => Stage.Running.Layout.InvalidateSize(Object);

    protected internal override void DisableStep() => Stage.Running.Layout.InvalidateSize(Object);

    /// <summary>The children that are arranged, in order.</summary>
    protected IEnumerable<SceneObject> ArrangedChildren => Object.Children.Where(IsInLayout);

    protected internal static bool IsInLayout(SceneObject child) =>
        child.ActiveInTree && child.Get<LayoutElement>() is not { Ignored: true, Enabled: true };

    /// <summary>Sets the position and the size of a child, from the left (axis 0) or from the top (axis 1).</summary>
    protected static void PlaceChild(SceneObject child, int axis, float offset, float size) =>
        child.Rect.SetInset(axis == 0 ? Edge.Left : Edge.Top, offset, size);

    /// <summary>Returns where content of this size begins, from the left or from the top.</summary>
    protected float FindContentStart(int axis, float available, float size) =>
        (available - size) * (axis == 0 ? _alignment.X : 1 - _alignment.Y);

    protected void Set<T>(ref T field, T value) where T : IEquatable<T>
    {
        if (field.Equals(value))
            return;
        field = value;
        Stage.Current?.Layout.InvalidateSize(ObjectOrNull);
    }
}
