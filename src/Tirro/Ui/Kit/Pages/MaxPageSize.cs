namespace Tirro.UI;

/// <summary>Limits the size of a page in a large landscape window, and centres it. Pages in portrait fill their
/// windows.</summary>
internal sealed class MaxPageSize : Component, ISizeListener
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
