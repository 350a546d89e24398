namespace Tirro.Browser;

/// <summary>Lets a page stand in as many columns as there is room for.</summary>
public sealed class RendererByWidth : Component, ISizeChanged
{
    public const float UsualColumn = 340;

    /// <summary>So much room makes another column.</summary>
    public float ColumnWidth { get; init; } = UsualColumn;

    public required ContentBrowserMixin Mixin { get; init; }

    /// <summary>For a single column.</summary>
    public required CardListRenderer Narrow { get; init; }

    public required ContentColumnBrowserRenderer Wide { get; init; }

    public void SizeChanged() => Choose();

    protected override void EnableStep() => Choose();

    private void Choose()
    {
        var columns = (int)(Rect.Width / ColumnWidth);
        var (chosen, other) = columns > 1 ? ((CardListRenderer)Wide, Narrow) : (Narrow, Wide);
        (chosen.Enabled, other.Enabled) = (true, false);
        if (Mixin.ContentItemRenderer == chosen && (chosen == Narrow || Wide.Columns == columns))
            return;
        Wide.Columns = columns;
        Mixin.RenderWith(chosen);
    }
}
