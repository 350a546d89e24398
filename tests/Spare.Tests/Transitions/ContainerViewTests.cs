using Orvo.Remoting.Analytics;
using Orvo.UI;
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
        var inner = Ways();
        _stack = new()
        {
            TransitionController = inner.Get<TransitionController>()!,
            DefaultTransition = inner.Get<FadeTransition>()!, InitialView = _list,
        };
        inner.Add(_stack);
        _section = new()
        {
            Navigation = _stack, NavigationBar = _bar,
            OnDismissContained = { _stack.PopViewAnimated },
            OnDismissContainer = { () => _pages!.SwitchViewAnimated(_other) },
        };
        _stack.OnBeginTransition.AddListener(_section.UpdateNavigationBar);
        var outer = Ways();
        _pages = new()
        {
            TransitionController = outer.Get<TransitionController>()!,
            DefaultTransition = outer.Get<FadeTransition>()!, InitialView = _section,
        };
        outer.Add(_pages);
        SceneObject bar = new("Bar") { _bar, _bar.Title };
        Show(outer, Place(_other), Place(_section).With(bar, Place(_list), Place(_song), inner));
        Host.Step(30);
    }

    private static SceneObject Ways()
    {
        TimedTransitionDriver driver = new();
        return new("Ways") { new TransitionController(), driver, new FadeTransition { ConfiguredDriver = driver } };
    }

    private static SceneObject Place(View view) => new("View") { RectNode.Fill(), new Group(), view };

    private View[] Live() =>
    [
        .. new[] { _list, _song, _other }
            .Where(static v => v is { Visible: true, Interactive: true, Object.ActiveInTree: true }),
    ];

    [Fact]
    public void BackLeadsOutOfTheFirstScreenOnly()
    {
        Assert.Equal([_list], Live());
        _stack.PushViewAnimated(_song);
        Host.Step(30);
        Assert.Equal((_song, "Paper Boats"), (Live().Single(), _bar.TitleText));
        _bar.OnLeftButtonTap();
        Host.Step(30);
        Assert.Equal((_list, "Songs"), (Live().Single(), _bar.TitleText));
        _bar.OnLeftButtonTap();
        Host.Step(30);
        Assert.Equal([_other], Live());
    }

    [Fact]
    public void TheSectionComesBackWithTheScreenThatWasOpen()
    {
        _stack.PushViewImmediate(_song);
        List<string> heard = [];
        _song.OnWillDisappear.AddListener(() => heard.Add("leaving"));
        _song.OnDidDisappear.AddListener(() => heard.Add("left"));
        _song.OnDidAppear.AddListener(() => heard.Add("there"));
        _pages.SwitchViewAnimated(_other);
        Host.Step(3);
        _pages.SwitchViewAnimated(_section);
        Host.Step(30);
        Assert.Equal(["leaving", "left", "there"], heard);
        Assert.Equal([_song], Live());
    }
}
