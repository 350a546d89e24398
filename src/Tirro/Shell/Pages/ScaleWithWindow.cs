namespace Tirro.Shell;

/// <summary>Draws its page as large as the window allows: with the units that it was drawn for, and larger ones where
/// there is more room.</summary>
internal sealed class ScaleWithWindow : BasicUIComponentModifier, ISizeChanged, IPermanentScale
{
    public float PermanentScale { get; set; } = 1;

    public void SizeChanged()
    {
        // Before the kind of window is known nothing has its place yet.
        if (LayoutManager.CurrentLayoutType != LayoutType.Any)
            Refresh();
    }

    public override void Refresh()
    {
        if (Object.GetAbove<Canvas>() is not { } canvas || Object.Parent?.Get<RectNode>() is not { } room)
            return;
        var scale = ScaleFor(canvas.Rect.Size, LayoutManager.CurrentConfig);
        Rect.Scale = new(scale);
        Rect.SizeDelta = room.Size / scale - room.Size;
        this.ChangeScale(scale);
    }

    private static float ScaleFor(Vector2 window, LayoutConfig config)
    {
        var grown = MinOf(window / config.ReferenceResolution);
        return grown > 1 ? grown : Math.Min(1, MinOf(window / config.MinGrownSize));
    }

    private static float MinOf(Vector2 sides) => Math.Min(sides.X, sides.Y);
}
