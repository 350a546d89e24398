/*
 * Tests a scrolling tab bar coupled to a pager, through clicks, swipes and direct calls. The
 * controller connects the two: a selected tab moves the pages, and a pan over the pages moves the
 * indicator. Selection events go to one list whose order matters, with the tab that is left
 * reported before the tab that is entered. The constructor lays out eight tabs of width 100 in a
 * bar of 400, which is where the expected positions come from.
 */
using Orvo.UI.Visual;

namespace Spare.Tests;

public sealed class TabBarTests : StageTest
{
    private readonly RectNode _strip = new() { AnchorMin = Vector2.Zero, AnchorMax = new(0, 1), Pivot = new(0, 0.5f) };
    private readonly RectNode _indicator = new() { Anchor = Vector2.Zero, SizeDelta = new(20, 4) };
    private readonly ScrollableTabBarController _tabs;
    private readonly PageScroll _pager;
    private readonly List<string> _events = [];

    /// <summary>Builds eight tabs, of which four fit.</summary>
    public TabBarTests()
    {
        var bar = At(0, 0, 400, 50);
        var pages = RectNode.Fill();
        _pager = new() { PaginationRect = pages };
        _tabs = new()
        {
            Container = bar, PageScroll = _pager,
            TabBar = new()
            {
                ItemContainer = _strip, Indicator = _indicator, Items = [.. Enumerable.Range(0, 8).Select(Tab)],
                TabBarScroll = new() { Content = _strip, Horizontal = true, Vertical = false },
            },
            TabViews =
                [.. Enumerable.Range(0, 8).Select(static i => new SceneObject($"View {i}") { RectNode.Fill() }.Rect)],
            OnTabItemSelected = { tab => _events.Add($"in {tab.Index}") },
            OnTabItemExited = { tab => _events.Add($"out {tab.Index}") },
        };
        PageScrollGestureMapper mapper = new() { PageScroll = _pager };
        Show(
            new SceneObject("Bar")
            {
                bar, _tabs.TabBar.TabBarScroll!, _tabs.TabBar, _tabs,
                new SceneObject("Strip")
                {
                    _strip, new HorizontalGroup { ForceExpand = (false, true) },
                    new SizeToContent { Horizontal = Fit.Preferred },
                    new SceneObject("Mark") { _indicator, new LayoutElement { Ignored = true } },
                },
            },
            new SceneObject("Pages")
            {
                At(0, 50, 400, 600), new Touchable(), _pager, mapper,
                new GestureArea { Panned = { _tabs.OnPan, mapper.HorizontalPan } }, new SceneObject("Strip") { pages },
            });
        // The layout needs a frame before tabs can be clicked or measured.
        Host.Step();

        static TabBarItem Tab(int number)
        {
            // The item needs a scene object of its own: Host.Click finds it by that name, and its
            // layout element gives it the width of 100.
            TabBarItem tab = new();
            _ = new SceneObject($"Tab {number}")
            {
                new LayoutElement { Preferred = new(100, 50) }, new Touchable(), tab,
            };
            return tab;
        }
    }

    /// <summary>
    /// Joins the indices of all selected tabs, so two selected at once would show as "0 1" and fail
    /// the comparison.
    /// </summary>
    private string Selected =>
        string.Join(' ', _tabs.TabBar.Items.Where(static t => t.IsSelected).Select(static t => t.Index));

    [Fact]
    public void ClickingATabSelectsAndCentresIt()
    {
        Assert.Equal("0", Selected);
        Host.Click("Tab 3");
        Host.Step(120);
        // Tab 3 has its centre at 350. Bringing that to the middle of the bar at 200 takes a strip
        // position of -150.
        Assert.Equal(("3", 3, -150, 350), (Selected, _pager.ActivePosition, _strip.Position.X, _indicator.Position.X));
        _tabs.SetTabImmediate(7);
        // Centring tab 7 would need 200 - 750 = -550, but the strip ends at 400 - 800 = -400. Tab
        // 6 is limited in the same way.
        Assert.Equal((-400, 7), (_strip.Position.X, _pager.ActivePosition));
        Host.Click("Tab 6");
        Host.Step(120);
        Assert.Equal(("6", -400), (Selected, _strip.Position.X));
        // The initial selection of tab 0 is not reported, so the list starts with leaving it.
        Assert.Equal(["out 0", "in 3", "out 3", "in 7", "out 7", "in 6"], _events);
    }

    [Fact]
    public void ASwipeSelectsATabOnce()
    {
        Host.Press(new(320, 400));
        Host.MoveTo(new(300, 400));
        Host.MoveTo(new(200, 400));
        Host.Step(10);
        // The travel counts from 300, where the pan began, so 100 of the page width of 400 moves
        // the indicator a quarter of the way from 50 to 150. The selection waits for the release.
        Assert.Equal((75, "0"), (_indicator.Position.X, Selected));
        Host.MoveTo(new(160, 400));
        // Released 140 units, or 35 percent, along the way, the pager goes on to the next page and
        // reports the change once.
        Host.Release(new(160, 400));
        Host.Step(60);
        Assert.Equal((150, "1"), (_indicator.Position.X, Selected));
        Assert.Equal(["out 0", "in 1"], _events);
    }

    [Fact]
    public void TheIndicatorFollowsItsTab()
    {
        Host.Click("Tab 1");
        Host.Step(120);
        foreach (var tab in _tabs.TabBar.Items)
            tab.Object.GetOrAdd<LayoutElement>().Preferred = new(140, 50);
        Host.Step(2);
        // Tab 1 now spans 140 to 280, so its centre is at 210. The indicator must follow without a
        // new selection.
        Assert.Equal(210, _indicator.Position.X);
    }

    [Fact]
    public void NeedsAViewForEachTab()
    {
        Assert.Throws<ArgumentOutOfRangeException>(() => _tabs.SetTab(8));
        _tabs.TabViews = [.. _tabs.TabViews.Take(7)];
        // Seven views for eight tabs break the rule of one view per tab, which Render asserts.
        Assert.Throws<Contract.AssertionException>(_tabs.Render);
    }
}
