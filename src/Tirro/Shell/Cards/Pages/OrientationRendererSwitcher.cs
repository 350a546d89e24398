/*
 * Picks between a single-column and a multi-column renderer whenever the component is enabled or
 * its size changes. It keeps just the chosen one enabled, and has the ContentBrowserMixin render
 * again only if the outcome differs from what is shown.
 */
using Tirro.UI;

namespace Tirro.Shell;

/// <summary>Renders a page in as many columns as there is room for.</summary>
public sealed class OrientationRendererSwitcher : Component, ISizeListener
{
    public const float DefaultColumnWidth = 340;

    /// <summary>The minimum width of a column.</summary>
    public float ColumnWidth { get; init; } = DefaultColumnWidth;

    public required ContentBrowserMixin Mixin { get; init; }

    /// <summary>The renderer for a single column.</summary>
    public required CardListRenderer DefaultRenderer { get; init; }

    public required ContentColumnBrowserRenderer LandscapeRenderer { get; init; }

    public void SizeChanged() => ChooseRenderer();

    protected override void EnableStep() => ChooseRenderer();

    private void ChooseRenderer()
    {
        // Side margins don't count as room: a width of 1000 with margins of 100 leaves 800, and
        // 800 / 340 gives 2 columns. A result of 0 or 1 means the default renderer.
        var columns = (int)((Rect.Width - 2 * PageFrame.GetSideMargin(Rect.Width)) / ColumnWidth);
        var (chosen, other) = columns > 1
            ? ((CardListRenderer)LandscapeRenderer, DefaultRenderer) : (DefaultRenderer, LandscapeRenderer);
        chosen.Enabled = true;
        other.Enabled = false;
        var isWide = PageFrame.GetSideMargin(Rect.Width) > 0;
        if (Mixin.ContentItemRenderer == chosen && (chosen == DefaultRenderer
            || (LandscapeRenderer.Columns, LandscapeRenderer.IsPageWide) == (columns, isWide)))
        {
            return;
        }

        // Both values must be set before RenderWith, which renders with them.
        LandscapeRenderer.Columns = columns;
        LandscapeRenderer.IsPageWide = isWide;
        Mixin.RenderWith(chosen);
    }
}
