namespace Tirro.UI;

/// <summary>Keeps what fills its parent together in the middle, where a large window would pull it apart. Upright pages
/// fill their windows.</summary>
internal sealed class MaxPageSize : Component, ISizeChanged
{
    public required Vector2 MaxSize { get; init; }

    public void SizeChanged()
    {
        if (Object.Parent?.Get<RectNode>() is { } page)
        {
            Rect.SizeDelta = page.Width > page.Height || LayoutManager.IsLandscape
                ? Vector2.Min(Vector2.Zero, MaxSize - page.Size) : Vector2.Zero;
        }
    }

    protected override void EnableStep() => SizeChanged();
}
