namespace Tirro.UI;

/// <summary>Builds the common parts of pages: backgrounds, title bars and scrolling columns.</summary>
internal static class PageFrame
{
    public const float TitleHeight = 60;
    public const float Margin = 20;

    /// <summary>The margin of wide pages.</summary>
    public const float WideMargin = 32;

    /// <summary>The maximum width of lists. On wider pages the margins grow.</summary>
    public const float MaxListWidth = 1400;

    /// <summary>The height of <see cref="BottomFade"/>.</summary>
    public const float BottomFadeHeight = 16;

    /// <summary>The height of the tab bar, at the bottom in portrait.</summary>
    public const float BarHeight = 76;

    /// <summary>The width of the tab bar, at the left in landscape.</summary>
    public const float RailWidth = 96;

    private const float MinWidePageWidth = 800;
    private const float TopGradientHeight = 240;

    /// <summary>Returns the space that lists of cards, and the heads of their pages, leave on each side in addition to
    /// <see cref="Margin"/>. It is 0 on narrow pages.</summary>
    public static float GetSideMargin(float pageWidth) =>
        pageWidth < MinWidePageWidth ? 0 : Math.Max(WideMargin, (pageWidth - MaxListWidth) / 2) - Margin;

    public static SceneObject Background() => new("Ground")
    {
        RectNode.Fill(), new RoundedImage { Colour = Theme.Colour("surface-page") },
    };

    /// <summary>Builds the gradient at the top of pages that are about the learner.</summary>
    public static SceneObject TopGradient() => new("Sky")
    {
        Anchored.Top(TopGradientHeight), new RoundedImage { Gradient = Theme.Gradient("sunrise") },
    };

    /// <summary>The colour of <see cref="TopGradient"/> at a distance from the top.</summary>
    public static Colour GetTopGradientColour(float y) =>
        BlendWithBackground(Theme.Gradient("sunrise").ColourAt(y / TopGradientHeight));

    /// <summary>Blends a translucent colour with the background of pages.</summary>
    public static Colour BlendWithBackground(Colour colour) =>
        Colour.Lerp(Theme.Colour("surface-page"), colour.WithAlpha(1), colour.A);

    /// <summary>Builds a title bar. Without <paramref name="back"/> it has no back button.</summary>
    public static SceneObject TitleBar(string title, Action? back = null) => new SceneObject("Title bar")
    {
        Anchored.Top(TitleHeight),
        Parts.Text(title, "Title 1", RectNode.Fill(), null, HorizontalAlignment.Center, VerticalAlignment.Middle),
    }.With(back is null ? [] :
    [
        Buttons.Back(back, Anchored.Left(8, Buttons.IconSize, Buttons.IconSize)),
    ]);

    /// <summary>Builds a scrolling column, which isn't wider than is good to read.</summary>
    public static SceneObject Column(float top, float bottom, float spacing, params IEnumerable<SceneObject> content) =>
        Column(new ReadingWidth { Bottom = bottom }, top, spacing, content);

    public static SceneObject Column(
        ReadingWidth width, float top, float spacing, params IEnumerable<SceneObject> content)
    {
        var column = Anchored.Top(0);
        ScrollView view = new() { Content = column };
        var scroll = new SceneObject("Scroll")
        {
            Anchored.Inside(0, top, 0, 0), new Mask(), view,
            new SceneObject("Column")
            {
                column, new SizeToContent { Vertical = Fit.Preferred }, width,
                new VerticalGroup { Spacing = spacing, ForceExpand = (true, false) },
            }.With(content),
        };
        return top > 0 ? scroll.With(ScrollFade.Build(view, Theme.Colour("surface-page"))) : scroll;
    }

    /// <summary>Builds a gradient above the controls at the lower edge, where scrolling content fades out.</summary>
    public static SceneObject BottomFade()
    {
        var page = Theme.Colour("surface-page");
        return new("Fade")
        {
            Anchored.Top(BottomFadeHeight, -BottomFadeHeight), new LayoutElement { Ignored = true },
            new RoundedImage { Gradient = new(page.WithAlpha(0), page), IsHitTestVisible = false },
        };
    }
}
