namespace Tirro.UI;

/// <summary>Keeps its object as wide as the list of cards below it.</summary>
internal sealed class MatchListWidth : Component, ISizeListener
{
    public void SizeChanged()
    {
        if (Object.Parent?.Get<RectNode>() is { } page)
            Rect.SizeDelta = Rect.SizeDelta with { X = -2 * PageFrame.GetSideMargin(page.Width) };
    }

    protected override void EnableStep() => SizeChanged();
}
