/*
 * Checks tabs whose pages are child objects of the pager, numbered in the order they are added:
 * home 0, learn 1, play 2. Random and named selections are made, frames are stepped, and the names
 * of the usable pages are compared with the current tab.
 */
namespace Spare.Tests;

public sealed class PageNavigationTests : StageTest
{
    private readonly PageNavigation _pager = new() { TransitionDuration = 0.3f };

    public PageNavigationTests()
    {
        SceneObject pager = new("Pager") { RectNode.Fill(), _pager };
        foreach (var name in new[] { "home", "learn", "play" })
            pager.Add(new SceneObject(name) { RectNode.Fill(), new Group(), new View() });
        Show(pager);
    }

    private string ActivePages() => string.Join(' ', _pager.Views
        .Where(static view => view is { Active: true, Visible: true, Interactive: true })
        .Select(static view => view.Object.Name));

    [Fact]
    public void QuickTabChangesLeaveOneActivePage()
    {
        Assert.Equal("home", ActivePages());
        Random random = new(3);
        for (var round = 0; round < 300; round++)
        {
            _pager.SelectTab(random.Next(3), random.Next(2) == 0);
            Host.Step(random.Next(6));
            // The assignments run from left to right, so the pager is switched off and on again,
            // possibly in the middle of a change.
            if (random.Next(8) == 0)
                (_pager.Enabled, _pager.Enabled) = (false, true);
            if (random.Next(4) > 0)
                continue;
            Host.Step(40);
            Assert.Equal(_pager.Views[_pager.CurrentTabIndex].Object.Name, ActivePages());
            // This is a position between tabs, which equals the index only at rest. On the way
            // from 0 to 2 it has values in between.
            Assert.Equal(_pager.CurrentTabIndex, _pager.TransitionState);
        }
    }

    [Fact]
    public void SelectsATabByName()
    {
        List<int> selected = [];
        _pager.OnTabSelected.AddListener(selected.Add);
        _pager.SelectTab("play");
        Host.Step(10);
        Assert.InRange(_pager.TransitionState, 0.1f, 1.9f);
        Host.Step(40);
        Assert.Equal("play", ActivePages());
        // An unknown name raises no event, selecting the same tab again does, and -1 leaves no
        // page active.
        _pager.SelectTab("nowhere");
        _pager.SelectTabImmediate("play");
        _pager.SelectTab(-1);
        Host.Step(60);
        Assert.Equal([2, 2, -1], selected);
        Assert.Equal("", ActivePages());
    }
}
