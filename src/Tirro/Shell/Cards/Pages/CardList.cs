using Tirro.UI;

namespace Tirro.Shell;

/// <summary>Builds the scrolling list of a page: one column on an upright phone, more where there is room for
/// them.</summary>
internal static class CardList
{
    /// <summary>The seconds in which the cards of a new page fade in.</summary>
    public const float FadeInSeconds = 0.2f;

    private const float Gap = 10;

    /// <param name="background">The colour of the page behind the top of the list.</param>
    public static SceneObject Build(
        IReadOnlyList<ContentItemTemplate> templates, RectNode rect, out ContentBrowserMixin browser, float gap = Gap,
        float columnWidth = OrientationRendererSwitcher.DefaultColumnWidth, SceneObject? placeholder = null,
        Vector2? wideGap = null, Colour? background = null)
    {
        var contentRect = Anchored.Top(0);
        SceneObject cards = new("Cards") { contentRect, new Group() };
        SceneObject fadeInObject = new("Arrival");
        ScrollView view = new() { Content = contentRect };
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
        placeholder ??= LoadingPlaceholder.Build();
        var backgroundObject = BrowserPageBackground.Build(view, out var pageBackground);
        BrowserScroller scroller = new() { ScrollRect = view };
        browser = new()
        {
            ContentItemRenderer = narrow, ScrollToTopOnReload = view, Background = pageBackground, Scroller = scroller,
            Placeholder = placeholder, BrowserAnimator = new() { AppearInAnimator = FadeIn(fadeInObject, cards) },
        };
        return new("List")
        {
            rect, new Mask(), view, narrow, wide, browser, scroller, new ScrollFromUrlParameter(),
            new OrientationRendererSwitcher
            {
                Mixin = browser, DefaultRenderer = narrow, LandscapeRenderer = wide, ColumnWidth = columnWidth,
            },
            backgroundObject, cards, ScrollFade.Build(view, background ?? Theme.Colour("surface-page")), placeholder,
            fadeInObject,
        };
    }

    /// <summary>Creates the animator that fades in the cards of a new page. It needs an object of its own, since the
    /// cards stay active during the animation.</summary>
    private static SimpleAnimator FadeIn(SceneObject fadeInObject, SceneObject cards)
    {
        SimpleAnimator animator = new() { AssetAnimationContainers = [fadeInObject] };
        fadeInObject.Add(animator);
        fadeInObject.Add(new AssetAnimationConfiguration
        {
            Asset = cards, Props = [new(PropertyType.Opacity) { AppearDuration = FadeInSeconds }],
        });
        return animator;
    }
}
