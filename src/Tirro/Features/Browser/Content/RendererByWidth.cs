/*
 * Chooses between two card lists by width, Wide from 680 up and Narrow below, whenever it is
 * enabled or resized.
 */
namespace Tirro.Browser;

/// Lets a page stand in columns where there is room for them.
public sealed class RendererByWidth : Component, ISizeChanged
{
    private const float LeastWidth = 680;

    public required ContentBrowserMixin Mixin { get; init; }

    public required CardListRenderer Narrow { get; init; }

    public required CardListRenderer Wide { get; init; }

    public void SizeChanged() => Choose();

    protected override void EnableStep() => Choose();

    private void Choose()
    {
        var (chosen, other) = Rect.Width >= LeastWidth ? (Wide, Narrow) : (Narrow, Wide);
        (chosen.Enabled, other.Enabled) = (true, false);
        // A resize that stays on the same side of the limit ends here, without rendering the cards
        // again.
        if (Mixin.ContentItemRenderer == chosen)
            return;
        Mixin.ContentItemRenderer = chosen;
        other.Clear();
        Mixin.RenderAgain();
    }
}
