/*
 * Checks that a switch controller settles on one interactive view even when a second switch
 * follows the first after two frames. The constructor puts four filling views on the page, and the
 * test gives the controller the shared transition parts and steps the host.
 */
namespace Orvo.Tests.Ui;

public sealed class NavigationTests : StageTest
{
    private readonly TransitionController _transitions = new();
    private readonly TimedTransitionDriver _driver = new();
    private readonly View[] _views = [.. Enumerable.Range(0, 4).Select(static _ => new View())];
    private readonly SlideTransition _slide;

    public NavigationTests()
    {
        _slide = new() { ConfiguredDriver = _driver };
        foreach (var view in _views)
            Page.Add(new SceneObject("View") { RectNode.Fill(), new Group(), view });
    }

    private IEnumerable<int> InteractiveViews() =>
        Enumerable.Range(0, _views.Length).Where(i => _views[i] is { Active: true, Visible: true, Interactive: true });

    [Fact]
    public void ASwitchControllerShowsOneView()
    {
        SwitchNavigationController tabs = new()
        {
            TransitionController = _transitions, DefaultTransition = _slide, InitialView = _views[0],
        };
        Show(new SceneObject("Tabs") { _transitions, _driver, _slide, tabs });
        tabs.SwitchViewAnimated(_views[1]);
        Host.Step(2);
        tabs.SwitchViewAnimated(_views[2]);
        // The repeated request must not disturb the running switch: after 30 more frames just
        // index 2 passes the three-flag filter.
        tabs.SwitchViewAnimated(_views[2]);
        Host.Step(30);
        Assert.Equal([2], InteractiveViews());
        Assert.Equal(_views[2], tabs.CurrentView);
    }
}
