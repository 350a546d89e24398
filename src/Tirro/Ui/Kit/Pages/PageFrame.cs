namespace Tirro.UI;

/// <summary>A page below its title, with content that scrolls where it is too long.</summary>
internal static class PageFrame
{
    public const float TitleHeight = 60;
    public const float Margin = 20;

    /// <summary>Of wide pages.</summary>
    public const float WideMargin = 32;

    /// <summary>A wider page has more room beside it.</summary>
    public const float MaxListWidth = 1400;

    private const float MinWidePage = 800;
    private const float SkyHeight = 240;

    /// <summary>The way to the first pages, at the bottom of an upright screen and on the left of a wide one.</summary>
    public const float BarHeight = 76;
    public const float RailWidth = 96;

    /// <summary>What a list of cards leaves free on each side beyond the margin of a narrow page, and whatever stands
    /// above it, too: there it stands in the middle.</summary>
    public static float SideMargin(float pageWidth) =>
        pageWidth < MinWidePage ? 0 : Math.Max(WideMargin, (pageWidth - MaxListWidth) / 2) - Margin;

    /// <summary>Whether what is as wide as a list stands beside such margins.</summary>
    public static bool HasSideMargin(float listWidth) => listWidth >= MinWidePage - 2 * WideMargin;

    public static SceneObject Background() => new("Ground")
    {
        RectNode.Fill(), new RoundedImage { Colour = Theme.Colour("surface-page") },
    };

    /// <summary>Behind the head of pages that are about the learner.</summary>
    public static SceneObject Sky() => new("Sky")
    {
        Anchored.Top(SkyHeight), new RoundedImage { Gradient = Theme.Gradient("sunrise") },
    };

    /// <summary>Its colour so far down.</summary>
    public static Colour SkyAt(float y) => OverBackground(Theme.Gradient("sunrise").ColourAt(y / SkyHeight));

    /// <summary>What is seen of a colour that lets the ground through.</summary>
    public static Colour OverBackground(Colour colour) =>
        Colour.Lerp(Theme.Colour("surface-page"), colour.WithAlpha(1), colour.A);

    /// <summary>Without a way back it is one of the first pages.</summary>
    public static SceneObject TitleBar(string title, Action? back = null) => new SceneObject("Title bar")
    {
        Anchored.Top(TitleHeight),
        Parts.Text(title, "Title 1", RectNode.Fill(), null, HorizontalAlignment.Center, VerticalAlignment.Middle),
    }.With(back is null ? [] :
    [
        Buttons.Back(back, Anchored.Left(8, Buttons.IconSize, Buttons.IconSize)),
    ]);

    /// <summary>One below the other, in a column that stays readable on a wide screen.</summary>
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
        return top > 0 ? scroll.With(ScrollEdge.Build(view, Theme.Colour("surface-page"))) : scroll;
    }

    /// <summary>On the upper edge of what stands over the end of a page: what scrolls fades out there.</summary>
    public static SceneObject FadeOut()
    {
        var page = Theme.Colour("surface-page");
        return new("Fade")
        {
            Anchored.Top(16, -16), new LayoutElement { Ignored = true },
            new RoundedImage { Gradient = new(page.WithAlpha(0), page), IsHitTestVisible = false },
        };
    }
}
