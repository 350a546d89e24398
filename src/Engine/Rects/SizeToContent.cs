namespace Engine;

/// <summary>The size to which a rectangle is fitted: none, or the minimum or preferred size of its content.</summary>
public enum Fit
{
    None,
    Min,
    Preferred,
}

/// <summary>Resizes the rectangle to the size that its content asks for, unless a group sets its size.</summary>
public sealed class SizeToContent : Component, IArranger
{
    private Fit _horizontal;
    private Fit _vertical;

    public Fit Horizontal { get => _horizontal; set => Set(ref _horizontal, value); }
    public Fit Vertical { get => _vertical; set => Set(ref _vertical, value); }

    public void Arrange(int axis)
    {
        var fit = axis == 0 ? Horizontal : Vertical;
        if (fit == Fit.None || (Object.Parent?.Get<LayoutGroup>() is { Enabled: true } group && group.SetsSize(axis) &&
            LayoutGroup.IsInLayout(Object)))
        {
            return;
        }

        var requested = Layout.Measure(Object, axis);
        var size = fit == Fit.Min ? requested.Min : requested.Preferred;
        if (axis == 0)
            Rect.Width = size;
        else
            Rect.Height = size;
    }

    protected internal override void EnableStep() => Stage.Running.Layout.InvalidateSize(Object);

    protected internal override void DisableStep() => Stage.Running.Layout.InvalidateSize(Object);

    private void Set(ref Fit field, Fit value)
    {
        if (field == value)
            return;
        field = value;
        Stage.Current?.Layout.InvalidateSize(ObjectOrNull);
    }
}
