using Orvo.Remoting.Analytics;
using Orvo.UI;

namespace Spare.Tests;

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

    private StackNavigationController Stack()
    {
        StackNavigationController stack = new()
        {
            TransitionController = _transitions, DefaultTransition = _slide, InitialView = _views[0],
        };
        Show(new SceneObject("Stack") { _transitions, _driver, _slide, stack });
        return stack;
    }

    private IEnumerable<int> Live() =>
        Enumerable.Range(0, _views.Length).Where(i => _views[i] is { Active: true, Visible: true, Interactive: true });

    [Fact]
    public void HoweverQuicklyOneGoesOneScreenIsLiveInTheEnd()
    {
        var stack = Stack();
        Assert.Equal([0], Live());
        var dice = new Random(7);
        for (var round = 0; round < 300; round++)
        {
            var unused = _views.FirstOrDefault(view => !stack.Children.Contains(view));
            if (dice.Next(2) == 0 && unused is not null)
                stack.PushView(unused, dice.Next(3) > 0);
            else if (stack.Children.Count > 1)
                stack.PopView(dice.Next(3) > 0);
            Host.Step(dice.Next(20));
            if (dice.Next(4) > 0)
                continue;
            Host.Step(30);
            Assert.Equal([Array.IndexOf(_views, stack.CurrentView)], Live());
            Assert.Equal(TransitionState.None, stack.State);
        }

        stack.PopToRoot();
        Assert.Equal([0], Live());
        Assert.True(stack.IsRootView(_views[0]));
    }

    [Fact]
    public void ASlowNavigationIsGivenUpAndStillArrives()
    {
        var stack = Stack();
        List<string> heard = [];
        stack.OnCancelTransition.AddListener(_ => heard.Add("late"));
        stack.OnEndTransition.AddListener(_ => heard.Add("there"));
        _driver.Duration = 1;
        stack.PushViewAnimated(_views[1]);
        Host.Step(40);
        Assert.Equal(["late"], heard);
        Assert.Equal(_views[0], stack.CurrentView);
        Host.Step(40);
        Assert.Equal(["late", "there"], heard);
        Assert.Equal(_views[1], stack.CurrentView);
        stack.SetOverrideAnimatedOnce("false");
        stack.SwapViewAnimated(_views[2]);
        Assert.Equal([_views[0], _views[2]], stack.Children);
        stack.RemoveChild(0);
        stack.AddChild(_views[3]);
        stack.RemoveChild(_views[2]);
        Assert.Equal(_views[3], Assert.Single(stack.Children));
    }

    [Fact]
    public void PanelsComeAndGoOnTheirOwn()
    {
        PresentNavigationController panels = new() { TransitionController = _transitions, DefaultTransition = _slide };
        Show(new SceneObject("Panels") { _transitions, _driver, _slide, panels });
        panels.PresentViewImmediate(_views[1]);
        panels.PresentViewAnimated(_views[2]);
        Host.Step(30);
        Assert.Equal([1, 2], Live());
        panels.DismissViewAnimated(_views[1]);
        Host.Step(30);
        Assert.Equal([2], Live());
    }
}
