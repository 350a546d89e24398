namespace Engine;

/// <summary>Sets the space that an object asks for. Values below 0 are left to its other components.</summary>
public sealed class LayoutElement : Component, ILayoutElement
{
    private Vector2 _min = new(-1);
    private Vector2 _preferred = new(-1);
    private Vector2 _flexible = new(-1);
    private bool _isIgnored;
    private int _priority = 1;

    public Vector2 Min { get => _min; set => Set(ref _min, value); }
    public Vector2 Preferred { get => _preferred; set => Set(ref _preferred, value); }
    public Vector2 Flexible { get => _flexible; set => Set(ref _flexible, value); }

    /// <summary>Whether groups ignore the object, which then keeps its position and takes no space.</summary>
    public bool Ignored { get => _isIgnored; set => Set(ref _isIgnored, value); }

    /// <summary>Other components of the object, such as texts and groups, have priority 0.</summary>
    public int LayoutPriority { get => _priority; set => Set(ref _priority, value); }

    public LayoutSize Measure(int axis) => new(_min[axis], _preferred[axis], _flexible[axis]);

    protected internal override void EnableStep() => Stage.Running.Layout.InvalidateSize(Object);

    protected internal override void DisableStep() => Stage.Running.Layout.InvalidateSize(Object);

    private void Set<T>(ref T field, T value) where T : IEquatable<T>
    {
        if (field.Equals(value))
            return;
        field = value;
        Stage.Current?.Layout.InvalidateSize(ObjectOrNull);
    }
}
