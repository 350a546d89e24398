/*
 * Connects a strip of tabs, a row of pages and a line of dots, so that they stay in step. The
 * PageScroll is what they share: the tab controller, the gesture mapper and the dots all refer to
 * it. A horizontal pan goes to both the controller and the mapper, so the indicator can move along
 * with the pages. Tabs and pages are both made from the list of genres, in the same order, which
 * is what matches a tab to its page.
 */
using Orvo.UI.Visual;
using static Tirro.UI.Parts;

namespace Gallery;

/// <summary>Tabs that don't fit on the screen. A swipe changes the page, and the strip, its indicator and the dots
/// follow.</summary>
public static class TabsScene
{
    private const float Height = 48;

    /// <summary>
    /// Enough names to make the strip wider than the screen. Tabs, pages and dots follow from this
    /// list, so a new genre needs no other change.
    /// </summary>
    private static readonly string[] Genres =
        ["Pop", "Folk", "Rock 'n' roll", "Reggae", "Hawaiian", "Jazz", "Lullabies"];

    public static SceneObject Build()
    {
        // Used twice: the pager moves this rectangle, and it is also the layout of the strip
        // object that holds the pages.
        RectNode pages = RectNode.Fill();
        PageScroll pager = new() { PaginationRect = pages };
        var (bar, controller) = Bar(pager);
        PageScrollGestureMapper mapper = new() { PageScroll = pager };
        // Set only now, since the controller comes from Bar. The order has to be that of the tabs.
        controller.TabViews = [.. Genres.Select(Page)];
        // The pages begin 16 below the tabs and leave 80 free at the bottom for the dots. Vertical
        // pans are left alone by the gesture area.
        return new SceneObject("Tabs")
        {
            new Canvas { ReferenceSize = new(412, 892) }, PageFrame.Background(), PageFrame.TitleBar("Genres"), bar,
            new SceneObject("Pages")
            {
                Anchored.Inside(0, PageFrame.TitleHeight + Height + 16, 0, 80), new Mask(), new Touchable(), pager, mapper,
                new GestureArea { Vertical = false, Panned = { controller.OnPan, mapper.HorizontalPan } },
                new SceneObject("Strip") { pages },
            },
            new SceneObject("Dots")
            {
                Anchored.Bottom(10, 34), new HorizontalGroup { Alignment = new(0.5f, 0.5f) },
                new PageIndicator { PageSource = pager, Dot = Dot, Spacing = 10 },
            },
        };
    }

    /// <summary>
    /// Returns the controller along with the object, because Build still has to give it the pages
    /// and connect it to the gestures.
    /// </summary>
    private static (SceneObject, ScrollableTabBarController) Bar(PageScroll pager)
    {
        RectNode view = Anchored.Top(Height, PageFrame.TitleHeight);
        // Tied to the left edge with its pivot there, so the strip grows to the right when its
        // content sets its width. The mask of the bar cuts off what goes beyond the view.
        RectNode strip = new() { AnchorMin = Vector2.Zero, AnchorMax = new(0, 1), Pivot = new(0, 0.5f) };
        // The pivot is in the middle of the lower edge, so the horizontal position of the mark is
        // the centre of a tab. In the strip it is ignored by the layout, or it would take up room
        // like one more tab.
        RectNode mark = new() { Anchor = Vector2.Zero, Pivot = new(0.5f, 0), SizeDelta = new(28, 4) };
        ScrollView scroll = new() { Content = strip, Horizontal = true, Vertical = false };
        TabBar bar =
            new() { ItemContainer = strip, TabBarScroll = scroll, Indicator = mark, Items = [.. Genres.Select(Tab)] };
        ScrollableTabBarController controller = new() { TabBar = bar, PageScroll = pager, Container = view };
        SceneObject made = new("Bar")
        {
            view, new Mask(), scroll, bar, controller,
            new SceneObject("Strip")
            {
                strip, new HorizontalGroup { Padding = new(12, 0), ForceExpand = (false, true) },
                new SizeToContent { Horizontal = Fit.Preferred },
                new SceneObject("Mark")
                {
                    mark, new LayoutElement { Ignored = true },
                    new RoundedImage { Radius = CornerRadius.Capsule, Colour = Theme.Colour("accent1") },
                },
            },
        };
        return (made, controller);
    }

    /// <summary>
    /// The label's colour is the only thing that changes with the selection; the mark is moved
    /// elsewhere. The tab is as wide as its title and 14 on either side.
    /// </summary>
    private static TabBarItem Tab(string genre)
    {
        var label = Label(genre, "Button 2", "text-secondary", HorizontalAlignment.Center, VerticalAlignment.Middle);
        TabBarItem tab = new()
        {
            TitleLabel = label,
            OnSelectionChanged = { on => label.Colour = Theme.Colour(on ? "text-primary" : "text-secondary") },
        };
        // The object isn't returned, but stays reachable through the tab that is attached to it.
        _ = new SceneObject(genre)
        {
            tab, new Touchable(), new FocusRing { Distance = -6, Radius = 12 },
            new HorizontalGroup { Padding = new(14, 0), Alignment = new(0, 0.5f) },
            new SceneObject("Title") { label },
        };
        return tab;
    }

    /// <summary>
    /// Returns only the rectangle, which is what the controller takes as a view. The hue grows by
    /// 0.13 a page, up to 0.78 for the seventh, so no colour comes twice.
    /// </summary>
    private static RectNode Page(string genre, int index)
    {
        var place = RectNode.Fill();
        _ = new SceneObject($"{genre} page")
        {
            place,
            new SceneObject("Card")
            {
                RectNode.Fill(20),
                new RoundedImage
                {
                    Radius = 24, Colour = Colour.FromHsv(index * 0.13f, 0.25f, 1), Shadow = Theme.Elevation("1"),
                },
                Text(genre, "Heading 1", RectNode.Fill(), null, HorizontalAlignment.Center, VerticalAlignment.Middle),
            },
        };
        return place;
    }

    /// <summary>
    /// Handed to the indicator as a function, so that it can make as many dots as it needs. The
    /// first image is for the accented state, the second for the plain one.
    /// </summary>
    private static SceneObject Dot() => PageIndicatorDot.Build(
        8, 8, new RoundedImage { Radius = CornerRadius.Capsule, Colour = Theme.Colour("accent1") },
        new RoundedImage { Radius = CornerRadius.Capsule, Colour = Theme.Colour("border-default") });
}
