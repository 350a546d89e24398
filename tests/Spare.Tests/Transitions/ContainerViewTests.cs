/*
 * Nests one navigation in another: a stack with the song list and a song lives inside a section,
 * and the section is itself one of two pages of a switch. The title bar belongs to the section and
 * is refreshed when the stack begins a transition. Its left button pops the stack while there is
 * something to pop, and otherwise leaves the section for the other page. The constructor builds
 * this from the inside out and runs 30 frames, so that tests start at rest on the list.
 */
using Orvo.UI.Visual;
using Tirro.UI;

namespace Spare.Tests;

/// <summary>A container with two screens and a common title bar, beside another page.</summary>
public sealed class ContainerViewTests : StageTest
{
    private readonly NavigationBar _bar = new() { LeftButton = new("Left"), RightButton = new("Right"), Title = new() };
    private readonly View _list = new() { NavigationConfiguration = new() { Title = "Songs" } };
    private readonly View _song = new() { NavigationConfiguration = new() { Title = "Paper Boats" } };
    private readonly View _other = new();
    private readonly ContainerNavigationView _section;
    private readonly StackNavigationController _stack;
    private readonly SwitchNavigationController _pages;

    public ContainerViewTests()
    {
        // Stack and pages get their own controller, driver and fade, so a change of page doesn't
        // share them with a change inside the section.
        var inner = CreateTransitions();
        _stack = new()
        {
            TransitionController = inner.Get<TransitionController>()!,
            DefaultTransition = inner.Get<FadeTransition>()!, InitialView = _list,
        };
        inner.Add(_stack);
        // _stack must exist here because the method group binds to it at once. _pages is created
        // later, which works since the lambda reads the field only on a tap.
        _section = new()
        {
            Navigation = _stack, NavigationBar = _bar,
            OnDismissContained = { _stack.PopViewAnimated },
            OnDismissContainer = { () => _pages!.SwitchViewAnimated(_other) },
        };
        _stack.OnBeginTransition.AddListener(_section.UpdateNavigationBar);
        var outer = CreateTransitions();
        _pages = new()
        {
            TransitionController = outer.Get<TransitionController>()!,
            DefaultTransition = outer.Get<FadeTransition>()!, InitialView = _section,
        };
        outer.Add(_pages);
        SceneObject bar = new("Bar") { _bar, _bar.Title };
        Show(outer, Wrap(_other), Wrap(_section).With(bar, Wrap(_list), Wrap(_song), inner));
        Host.Step(30);
    }

    /// <summary>
    /// The driver added to the scene has to be the very one the fade uses, or the fade would wait
    /// for a driver that isn't there.
    /// </summary>
    private static SceneObject CreateTransitions()
    {
        TimedTransitionDriver driver = new();
        return new("Ways") { new TransitionController(), driver, new FadeTransition { ConfiguredDriver = driver } };
    }

    private static SceneObject Wrap(View view) => new("View") { RectNode.Fill(), new Group(), view };

    /// <summary>
    /// ActiveInTree matters because the list and the song may keep their own flags while the
    /// section around them is hidden.
    /// </summary>
    private View[] InteractiveViews() =>
    [
        .. new[] { _list, _song, _other }
            .Where(static v => v is { Visible: true, Interactive: true, Object.ActiveInTree: true }),
    ];

    [Fact]
    public void BackLeavesTheSectionFromItsFirstView()
    {
        Assert.Equal([_list], InteractiveViews());
        _stack.PushViewAnimated(_song);
        Host.Step(30);
        Assert.Equal((_song, "Paper Boats"), (InteractiveViews().Single(), _bar.TitleText));
        // The first tap pops the song. The second finds only the root left and switches the page.
        _bar.OnLeftButtonTap();
        Host.Step(30);
        Assert.Equal((_list, "Songs"), (InteractiveViews().Single(), _bar.TitleText));
        _bar.OnLeftButtonTap();
        Host.Step(30);
        Assert.Equal([_other], InteractiveViews());
    }

    [Fact]
    public void ReturningToASectionRestoresItsView()
    {
        _stack.PushViewImmediate(_song);
        List<string> events = [];
        _song.OnWillDisappear.AddListener(() => events.Add("leaving"));
        _song.OnDidDisappear.AddListener(() => events.Add("left"));
        _song.OnDidAppear.AddListener(() => events.Add("there"));
        _pages.SwitchViewAnimated(_other);
        // Three frames are too few to finish, so the way back interrupts the leaving. The song
        // must still hear that it has left, once, before it appears again.
        Host.Step(3);
        _pages.SwitchViewAnimated(_section);
        Host.Step(30);
        Assert.Equal(["leaving", "left", "there"], events);
        Assert.Equal([_song], InteractiveViews());
    }
}
