namespace Tirro.UI;

/// <summary>Keeps what stands above a list of cards as wide as the list.</summary>
internal sealed class ListWidth : Component, ISizeChanged
{
    public void SizeChanged()
    {
        if (Object.Parent?.Get<RectNode>() is { } page)
            Rect.SizeDelta = Rect.SizeDelta with { X = -2 * PageFrame.Aside(page.Width) };
    }

    protected override void EnableStep() => SizeChanged();
}
