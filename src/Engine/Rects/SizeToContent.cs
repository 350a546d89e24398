namespace Engine;

public enum Fit
{
    None,
    Min,
    Preferred,
}

/// Makes the rectangle as large as its content wishes.
public sealed class SizeToContent : Component, IArranger
{
    public Fit Horizontal { get; set; }
    public Fit Vertical { get; set; }

    public void Arrange(int axis)
    {
        var fit = axis == 0 ? Horizontal : Vertical;
        if (fit == Fit.None)
            return;
        var wish = Layout.Measure(Object, axis);
        var size = fit == Fit.Min ? wish.Min : wish.Preferred;
        if (axis == 0)
            Rect.Width = size;
        else
            Rect.Height = size;
    }

    protected internal override void EnableStep() => Stage.Running.Layout.MarkContent(Object);
}
