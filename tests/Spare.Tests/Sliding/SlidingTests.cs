/*
 * Tests components that move a panel between places, plus swipe detection and nested scrolling.
 * Calls such as Appear start an animation that Host.Step advances by frames, while the SetTo
 * methods take effect at once. Tests interrupt or repeat calls on purpose and then check both the
 * final rectangle and the number of events, because a cancelled slide must not report completion.
 */
namespace Spare.Tests;

public sealed class SlidingTests : StageTest
{
    private readonly List<string> _events = [];
    private readonly SceneObject _panel = new("Panel") { At(50, 100, 300, 200) };

    [Fact]
    public void SlidesInByTheSizeOfThePanel()
    {
        SlideFromDirection slide = new()
        {
            SlideFrom = SlideFromDirection.Direction.Left, OnAppear = { () => _events.Add("there") },
        };
        _panel.Add(slide);
        Show(_panel);
        slide.Appear();
        Host.Step(30);
        // The panel has already appeared, so this call must neither shift it by another 300 nor
        // raise the event again; Single would throw on a second entry. The target is 50 + 300 =
        // 350.
        slide.Appear();
        Host.Step(30);
        Assert.Equal((350, "there"), (_panel.Rect.Position.X, _events.Single()));
        slide.Disappear();
        Host.Step(30);
        Assert.Equal(50, _panel.Rect.Position.X);
    }

    [Fact]
    public void RepeatedCallsKeepThePositionOfThePanel()
    {
        SlideFromRight slide = new();
        _panel.Add(slide);
        Show(_panel);
        // Five frames leave each slide unfinished, so the next call starts from a place in
        // between. If that place were taken as the resting position, the panel would end away from
        // 50.
        foreach (var step in new[] { slide.Appear, slide.Disappear, slide.Appear, slide.Appear })
        {
            step();
            Host.Step(5);
        }

        Host.Step(30);
        Assert.Equal((50, true), (_panel.Rect.Position.X, _panel.Active));
        slide.Disappear();
        Host.Step(30);
        Assert.Equal((50, false), (_panel.Rect.Position.X, _panel.Active));
    }

    [Fact]
    public void AnimatesFromAStateSetDirectly()
    {
        RectNode shown = At(20, 30, 40, 50), hidden = At(400, 30, 10, 50);
        SlideFromRectToRect slide = new()
        {
            AppearTarget = shown, HideTarget = hidden, OnAppear = { () => _events.Add("there") },
        };
        _panel.Add(slide);
        Show(_panel, new("Shown") { shown }, new("Hidden") { hidden });
        slide.Appear();
        Host.Step(5);
        // Setting the state cancels the running slide: 30 frames later the panel is still at the
        // hidden place and OnAppear has not been raised.
        slide.SetToHideState();
        Host.Step(30);
        // At counts down from the top edge, while positions grow upwards, so 30 becomes -30.
        Assert.Equal(new Vector2(400, -30), _panel.Rect.Position);
        slide.Appear();
        Host.Step(30);
        Assert.Equal((new(20, -30), new Vector2(40, 50)), (_panel.Rect.Position, _panel.Rect.Size));
        Assert.Single(_events);
    }

    [Fact]
    public void MovesAlongAChainOfRectangles()
    {
        RectNode[] places = [At(0, 0, 10, 10), At(20, 30, 40, 50), RectNode.Fill()];
        SlideWithRectChain chain = new() { TargetChain = places, OnMoveEnd = { () => _events.Add("moved") } };
        _panel.Add(chain);
        Show([_panel, .. places.Select(static place => new SceneObject("Place") { place })]);
        chain.Previous();
        // No frame passes between the two calls, and together they end in a single OnMoveEnd.
        chain.Next();
        Host.Step(30);
        Assert.Equal((0, 1), (chain.StartIndex, _events.Count));
        chain.Next();
        // The pair again advances by one place: the panel ends at the second rectangle and not at
        // the third.
        chain.Next();
        Host.Step(30);
        Assert.Equal((new Vector2(20, -30), new Vector2(40, 50)), (_panel.Rect.Position, _panel.Rect.Size));
        // Takes effect without a frame. The third rectangle fills its parent, so the panel gets
        // the size of the stage.
        chain.SetToState(2);
        Assert.Equal(new Vector2(412, 892), _panel.Rect.Size);
    }

    /// <summary>
    /// Only a long swipe to the left is released: 390 units suffice, 340 do not, and 390 to the
    /// right do not count.
    /// </summary>
    [Theory]
    [InlineData(400, 10, "released 1")]
    [InlineData(400, 60, "")]
    [InlineData(10, 400, "")]
    public void DetectsALongSwipe(float from, float to, string expected)
    {
        SlideSwipeDetector detector = new()
        {
            Target = _panel, SwipeReleased = { way => _events.Add($"released {way}") },
        };
        _panel.Add(detector);
        Show(_panel);
        Host.Drag(new(from, 700), new(to, 700));
        Host.Step();
        Assert.Equal(expected, string.Join(", ", _events));
        // Whatever the outcome, the progress has to run back to zero afterwards.
        Host.Step(300);
        Assert.Equal(0, detector.Progress);
    }

    [Fact]
    public void ForwardsDragsToTheOuterView()
    {
        LeakyScrollRect row = new() { Horizontal = true, Vertical = false, OnBeginDrag = { _ => _events.Add("row") } };
        ScrollView page = new();
        SceneObject rowContent = new("Row content") { WideContent(900) };
        SceneObject content = new("Content") { LongContent(2000) };
        content.Add(new SceneObject("Row") { At(0, 100, 412, 200), row, rowContent });
        row.Content = rowContent.Rect;
        Show(new SceneObject("Page") { RectNode.Fill(), page, content });
        page.Content = content.Rect;
        // This drag goes 100 across and 10 down the other axis, so the row takes it and the page
        // stays at 0.
        Host.Drag(FromTopLeft(300, 250), FromTopLeft(200, 240));
        Host.Step();
        Assert.Equal(("row", true, 0), (_events.Single(), rowContent.Rect.Position.X < -50, content.Rect.Position.Y));
        // Mostly vertical now: the row passes the drag on to the page and does not raise
        // OnBeginDrag a second time.
        Host.Drag(FromTopLeft(200, 250), FromTopLeft(210, 150));
        Host.Step();
        Assert.Equal(("row", true), (_events.Single(), content.Rect.Position.Y > 50));
    }
}
