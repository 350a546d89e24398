using Orvo.Remoting.Analytics;
using Orvo.UI;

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

    private string Live() => string.Join(' ', _pager.Views
        .Where(static view => view is { Active: true, Visible: true, Interactive: true })
        .Select(static view => view.Object.Name));

    [Fact]
    public void HoweverQuicklyTabsChangeOneIsLiveInTheEnd()
    {
        Assert.Equal("home", Live());
        Random dice = new(3);
        for (var round = 0; round < 300; round++)
        {
            _pager.SelectTab(dice.Next(3), dice.Next(2) == 0);
            Host.Step(dice.Next(6));
            if (dice.Next(8) == 0)
                (_pager.Enabled, _pager.Enabled) = (false, true);
            if (dice.Next(4) > 0)
                continue;
            Host.Step(40);
            Assert.Equal(_pager.Views[_pager.CurrentTabIndex].Object.Name, Live());
            Assert.Equal(_pager.CurrentTabIndex, _pager.TransitionState);
        }
    }

    [Fact]
    public void ATabIsFoundByItsName()
    {
        List<int> selected = [];
        _pager.OnTabSelected.AddListener(selected.Add);
        _pager.SelectTab("play");
        Host.Step(10);
        Assert.InRange(_pager.TransitionState, 0.1f, 1.9f);
        Host.Step(40);
        Assert.Equal("play", Live());
        _pager.SelectTab("nowhere");
        _pager.SelectTabImmediate("play");
        _pager.SelectTab(-1);
        Host.Step(60);
        Assert.Equal([2, 2, -1], selected);
        Assert.Equal("", Live());
    }
}
