/*
 * Drives the switch, carousel and modal page controllers over the same three pages and checks page
 * order, movement and visibility. A RecordingView in each page writes its lifecycle calls to the
 * shared event list, and the first page can be held back by an unresolved promise. Open puts a
 * controller, its status delegate and the pages into one holder and shows it; after that the tests
 * select pages and step the host.
 */
namespace Spare.Tests;

public sealed class PageControllerTests : StageTest
{
    private readonly List<string> _events = [];
    private readonly SceneObject[] _pages;
    /// <summary>
    /// RecordingView reads this field when page 0 is about to appear, so a test can replace the
    /// promise after the pages are built, but must do so before selecting page 0.
    /// </summary>
    private Promise _firstIsReady = Promise.Resolved();

    public PageControllerTests() =>
        _pages =
        [
            .. Enumerable.Range(0, 3).Select(
                i => new SceneObject($"Page {i}") { RectNode.Fill(), new RecordingView(this, i) }),
        ];

    private sealed class RecordingView(PageControllerTests test, int index) : Component, IViewLifecycle
    {
        public Promise WillAppear()
        {
            test._events.Add($"will {index}");
            return index == 0 ? test._firstIsReady : Promise.Resolved();
        }

        public void DidAppear() => test._events.Add($"did {index}");

        public Promise WillDisappear()
        {
            test._events.Add($"leaving {index}");
            return Promise.Resolved();
        }

        public void DidDisappear() => test._events.Add($"left {index}");
    }

    /// <summary>
    /// Creates a new delegate on each access. Code that needs the one a controller uses must read
    /// it back from SubviewStatusDelegate, as Open does.
    /// </summary>
    private static ViewStatusController Status => new() { ControlActiveStatus = true };

    private T Open<T>(T controller) where T : MultiPageController
    {
        SceneObject holder = new("Pages") { RectNode.Fill(), controller };
        // The delegate joins the same holder as the controller, before the pages and before Show
        // brings the whole tree to the stage.
        if (controller.SubviewStatusDelegate is { } status)
            holder.Add(status);
        foreach (var page in _pages)
            holder.Add(page);
        Show(holder);
        return controller;
    }

    private IEnumerable<int> ActivePages() => Enumerable.Range(0, _pages.Length).Where(i => _pages[i].Active);

    [Fact]
    public void QueuesSelectionsAndSkipsInvalidOnes()
    {
        var pages = Open(new SwitchController { Pages = _pages, SubviewStatusDelegate = Status });
        // While this promise is open, page 0 stays in its appearing phase and the later selections
        // have to wait.
        _firstIsReady = new();
        pages.SelectPageImmediate(0);
        pages.SelectPageImmediate("Page 1");
        // There are three pages, so index 7 is out of range. It leaves no event and doesn't block
        // the selections behind it; the repeated 2 adds no events either.
        pages.SelectPageImmediate(7);
        pages.SelectPageImmediate(2);
        pages.SelectPageImmediate(2);
        Assert.Equal(["will 0"], _events);
        _firstIsReady.Resolve();
        // A change interleaves both pages: the new one is told first that it will appear, then the
        // old one that it is leaving, and the old one is told last that it has left. Page 0 has no
        // predecessor, so it gets its two events alone.
        Assert.Equal(
            ["will 0", "did 0", "will 1", "leaving 0", "did 1", "left 0", "will 2", "leaving 1", "did 2", "left 1"],
            _events);
        Assert.Equal([2], ActivePages());
    }

    [Fact]
    public void ReactivationRestoresTheSelectedPage()
    {
        var pages = Open(new SwitchController
        {
            Pages = _pages, SubviewStatusDelegate = Status, SelectedPageIndex = 2,
        });
        Assert.Equal([2], ActivePages());
        pages.SelectPageImmediate(1);
        // Switching the controller off and on must bring back page 1, the latest selection, and
        // not the initial index 2.
        pages.Object.Active = false;
        pages.Object.Active = true;
        Assert.Equal([1], ActivePages());
        Assert.Equal(1, pages.SelectedPageIndex);
    }

    /// <summary>
    /// The vector is where the new page starts relative to the old one, one page size away: 412
    /// across or 892 down the stage. Its sign comes from the direction.
    /// </summary>
    [Theory]
    [InlineData(CarouselController.AnimationDirection.LeftToRight, 412, 0)]
    [InlineData(CarouselController.AnimationDirection.RightToLeft, -412, 0)]
    [InlineData(CarouselController.AnimationDirection.TopToBottom, 0, -892)]
    public void ACarouselSlidesTheOldPageOut(CarouselController.AnimationDirection way, float x, float y)
    {
        var pages = Open(new CarouselController { Pages = _pages, SubviewStatusDelegate = Status, Transition = way });
        pages.SelectPageImmediate(0);
        pages.SelectPageAnimated(2);
        Assert.Equal(new Vector2(x, y), _pages[2].Rect.Position);
        Host.Step(15);
        // Both pages move together, so their distance is unchanged midway. It would be zero if the
        // transition had already ended, so 15 steps must fall inside it and 35 beyond it.
        Assert.Equal(new Vector2(x, y), _pages[2].Rect.Position - _pages[0].Rect.Position);
        Host.Step(20);
        Assert.Equal([2], ActivePages());
        // The old page is inactive by now, but its position must be reset too, or it would be
        // displaced when next shown.
        Assert.Equal((Vector2.Zero, Vector2.Zero), (_pages[0].Rect.Position, _pages[2].Rect.Position));
    }

    [Fact]
    public void AModalPageHidesAndRestoresThePageBelow()
    {
        SceneObject below = new("Below");
        Show(below);
        ModalTransitionController modal = new()
        {
            Pages = _pages, SubviewStatusDelegate = Status, OccludedViews = [below],
        };
        CameraBackgroundSwap background = new() { Bright = Colour.White, Dark = Colour.Black };
        _pages[1].Add(new DarkBackgroundOnAppear { BackgroundSwap = background });
        // The holder is built here and not by Open because it also carries the animator and the
        // background swap.
        SceneObject holder = new("Modal") { new SimpleAnimator(), modal, modal.SubviewStatusDelegate, background };
        foreach (var page in _pages)
            holder.Add(page);
        Page.Add(holder);
        RouterSingleton.SetHistory(["practice/", "home/"], false);
        modal.SelectPageAnimated(1);
        Host.Step(3);
        // Page 1 hides the occluded view and, through DarkBackgroundOnAppear, turns the surface
        // black. Hide has to undo both and leave no page active.
        Assert.Equal((false, 1, Colour.Black), (below.Active, ActivePages().Single(), Host.Stage.Surface.Background));
        modal.Hide();
        Host.Step(3);
        Assert.Equal((true, Colour.White), (below.Active, Host.Stage.Surface.Background));
        Assert.Empty(ActivePages());
    }
}
