/*
 * Drives stacks and panels with four plain views and a slide that runs on time. The main check is
 * that, once things have settled, the interactive views are just those the controller claims to
 * show, however quickly the changes followed one another. The views are added to the page in the
 * constructor, and a test then shows its controller together with the shared transition parts,
 * which must be in the scene to work.
 */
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

    private StackNavigationController CreateStack()
    {
        StackNavigationController stack = new()
        {
            TransitionController = _transitions, DefaultTransition = _slide, InitialView = _views[0],
        };
        Show(new SceneObject("Stack") { _transitions, _driver, _slide, stack });
        return stack;
    }

    private IEnumerable<int> InteractiveViews() =>
        Enumerable.Range(0, _views.Length).Where(i => _views[i] is { Active: true, Visible: true, Interactive: true });

    [Fact]
    public void QuickNavigationLeavesOneActiveView()
    {
        var stack = CreateStack();
        Assert.Equal([0], InteractiveViews());
        var random = new Random(7);
        for (var round = 0; round < 300; round++)
        {
            // Null once the stack holds all four views; the round can then only pop. The root is
            // never popped, as at least two children are required.
            var unused = _views.FirstOrDefault(view => !stack.Children.Contains(view));
            if (random.Next(2) == 0 && unused is not null)
                stack.PushView(unused, random.Next(3) > 0);
            else if (stack.Children.Count > 1)
                stack.PopView(random.Next(3) > 0);
            Host.Step(random.Next(20));
            if (random.Next(4) > 0)
                continue;
            // 30 frames are enough to finish what is still running, so the state must be None.
            Host.Step(30);
            Assert.Equal([Array.IndexOf(_views, stack.CurrentView)], InteractiveViews());
            Assert.Equal(TransitionState.None, stack.State);
        }

        stack.PopToRoot();
        // No frames are stepped here: the root must be usable at once.
        Assert.Equal([0], InteractiveViews());
        Assert.True(stack.IsRootView(_views[0]));
    }

    [Fact]
    public void ASlowTransitionIsCancelledButCompletes()
    {
        var stack = CreateStack();
        List<string> events = [];
        stack.OnCancelTransition.AddListener(_ => events.Add("late"));
        stack.OnEndTransition.AddListener(_ => events.Add("there"));
        // With this duration 40 frames are too few. The controller reports the cancellation but
        // keeps the old current view, and the transition still ends within the next 40.
        _driver.Duration = 1;
        stack.PushViewAnimated(_views[1]);
        Host.Step(40);
        Assert.Equal(["late"], events);
        Assert.Equal(_views[0], stack.CurrentView);
        Host.Step(40);
        Assert.Equal(["late", "there"], events);
        Assert.Equal(_views[1], stack.CurrentView);
        // Holds for one call, so the following swap is immediate despite its name and the children
        // can be compared without stepping.
        stack.SetOverrideAnimatedOnce("false");
        stack.SwapViewAnimated(_views[2]);
        Assert.Equal([_views[0], _views[2]], stack.Children);
        // Removal works by index and by view: [0, 2] becomes [2], then [2, 3], then [3].
        stack.RemoveChild(0);
        stack.AddChild(_views[3]);
        stack.RemoveChild(_views[2]);
        Assert.Equal(_views[3], Assert.Single(stack.Children));
    }

    [Fact]
    public void PresentsAndDismissesPanels()
    {
        PresentNavigationController panels = new() { TransitionController = _transitions, DefaultTransition = _slide };
        Show(new SceneObject("Panels") { _transitions, _driver, _slide, panels });
        panels.PresentViewImmediate(_views[1]);
        panels.PresentViewAnimated(_views[2]);
        Host.Step(30);
        // Unlike a stack, the lower panel stays interactive. It can also be dismissed from beneath
        // the upper one.
        Assert.Equal([1, 2], InteractiveViews());
        panels.DismissViewAnimated(_views[1]);
        Host.Step(30);
        Assert.Equal([2], InteractiveViews());
    }
}
