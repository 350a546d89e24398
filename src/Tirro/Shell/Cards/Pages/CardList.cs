using Tirro.UI;

namespace Tirro.Browser;

/// <summary>Builds the scrolling list of a page: one column on an upright phone, more where there is room for
/// them.</summary>
internal static class CardList
{
    /// <summary>The seconds in which the cards of a new page fade in.</summary>
    public const float AppearTime = 0.2f;

    private const float Gap = 10;

    /// <param name="ground">The colour of the page behind the top of the list.</param>
    public static SceneObject Build(
        IReadOnlyList<ContentItemTemplate> templates, RectNode place, out ContentBrowserMixin browser,
        float gap = Gap, float columnWidth = OrientationRendererSwitcher.UsualColumn, SceneObject? whenMissing = null,
        Vector2? wideGap = null, Colour? ground = null)
    {
        var column = Anchored.Top(0);
        SceneObject cards = new("Cards") { column, new Group() };
        SceneObject arrival = new("Arrival");
        ScrollView view = new() { Content = column };
        Padding padding = new(PageFrame.Margin, 4, PageFrame.Margin, PageFrame.BarHeight + 20);
        ContentBrowserRenderer narrow = new()
        {
            Content = cards, VirtualizeScrollRect = view, Templates = templates, Spacing = gap, Padding = padding,
            FillsPage = true,
        };
        ContentColumnBrowserRenderer wide = new()
        {
            Content = cards, VirtualizeScrollRect = view, Templates = templates,
            Spacing = new(wideGap?.X ?? Gap, gap), WideSpacing = wideGap ?? new(16, 12), FillsPage = true,
            Padding = padding,
        };
        whenMissing ??= MissingCards.Build();
        var picture = BrowserPageBackground.Build(view, out var background);
        BrowserScroller scroller = new() { ScrollRect = view };
        browser = new()
        {
            ContentItemRenderer = narrow, ScrollToTopOnReload = view, Background = background, Scroller = scroller,
            Placeholder = whenMissing, BrowserAnimator = new() { AppearInAnimator = FadeIn(arrival, cards) },
        };
        return new("List")
        {
            place, new Mask(), view, narrow, wide, browser, scroller, new ScrollFromUrlParameter(),
            new OrientationRendererSwitcher
            {
                Mixin = browser, DefaultRenderer = narrow, LandscapeRenderer = wide, ColumnWidth = columnWidth,
            },
            picture, cards, ScrollEdge.Build(view, ground ?? Theme.Colour("surface-page")), whenMissing, arrival,
        };
    }

    /// <summary>Made on an object of its own, for the cards stay active during the animation.</summary>
    private static SimpleAnimator FadeIn(SceneObject arrival, SceneObject cards)
    {
        SimpleAnimator animator = new() { AssetAnimationContainers = [arrival] };
        arrival.Add(animator);
        arrival.Add(new AssetAnimationConfiguration
        {
            Asset = cards, Props = [new(PropertyType.Opacity) { AppearDuration = AppearTime }],
        });
        return animator;
    }
}
