namespace Tirro.Shell;

/// <summary>Scales a page up with the window, so that it can be read from farther away.</summary>
internal sealed class ScaleWithWindow : BasicUIComponentModifier, ISizeListener, IPermanentScale
{
    public float PermanentScale { get; set; } = 1;

    public void SizeChanged()
    {
        // "Any" means that the layout isn't known yet.
        if (LayoutManager.CurrentLayoutType != LayoutType.Any)
            Refresh();
    }

    public override void Refresh()
    {
        if (Object.GetAbove<Canvas>() is not { } canvas || Object.Parent?.Get<RectNode>() is not { } parent)
            return;
        var scale = CalculateScale(canvas.Rect.Size, LayoutManager.CurrentConfig);
        Rect.Scale = new(scale);
        Rect.SizeDelta = parent.Size / scale - parent.Size;
        this.ChangeScale(scale);
    }

    /// <summary>A window larger than the layout enlarges the page. A smaller one shrinks it only once it is below the
    /// page's minimum size.</summary>
    private static float CalculateScale(Vector2 window, LayoutConfig config)
    {
        var scale = MinOf(window / config.ReferenceResolution);
        return scale > 1 ? scale : Math.Min(1, MinOf(window / config.MinGrownSize));
    }

    private static float MinOf(Vector2 sides) => Math.Min(sides.X, sides.Y);
}
