/*
 * Plays mouse and finger input into a stage and checks how it becomes clicks, drags, hovering and
 * gestures. Host.Press, MoveTo, Release and Drag cover plain input; where a test needs a repeat
 * flag, a cancelled press or several events in one frame, it posts to Host.Stage.Pointers itself
 * and then calls Host.Step. Results are read from _events, which the handlers fill, from the
 * scroll position of _content, or from the state of a control. xUnit creates a new instance for
 * each test, so both fields start afresh.
 */
namespace Engine.Tests;

public sealed class PointerTests : StageTest
{
    private readonly List<string> _events = [];
    private readonly RectNode _content = LongContent(2000);

    /// <summary>Handles all pointer events, and passes them to the objects around it.</summary>
    private sealed class DragForwarder(List<string> events) : Component, IPointerUp, IDragBegin, IDrag, IDragEnd
    {
        /// <summary>
        /// A cancelled press arrives here as well, with Handled set; the two strings let a test
        /// tell it from a normal release.
        /// </summary>
        public void PointerUp(PointerEvent pointer) => events.Add(pointer.Handled ? "cut short" : "up");

        public void DragBegin(PointerEvent pointer) =>
            PointerInput.Bubble<IDragBegin>(Object, pointer, static (h, e) => h.DragBegin(e));

        public void Drag(PointerEvent pointer) =>
            PointerInput.Bubble<IDrag>(Object, pointer, static (h, e) => h.Drag(e));

        public void DragEnd(PointerEvent pointer) =>
            PointerInput.Bubble<IDragEnd>(Object, pointer, static (h, e) => h.DragEnd(e));
    }

    /// <summary>
    /// Shows a list of 400 by 500 at the top left whose content is 2000 high. The rows go into the
    /// content and scroll with it; without rows, the list itself takes the drags.
    /// </summary>
    private void ShowList(params IEnumerable<SceneObject> rows)
    {
        SceneObject content = new("Content") { _content };
        foreach (var row in rows)
            content.Add(row);
        ScrollView view = new() { Content = _content };
        Show(new SceneObject("List") { At(0, 0, 400, 500), new Mask(), view, content });
    }

    [Fact]
    public void ADragHandlerCanForwardDragsToItsList()
    {
        ShowList(new SceneObject("Row") { At(0, 300, 400, 50), new Touchable(), new DragForwarder(_events) });
        Host.Drag(FromTopLeft(200, 320), FromTopLeft(204, 220));
        // The pointer moves up by 100. The range leaves room for the stretch that passes before
        // the drag begins.
        Assert.InRange(_content.Position.Y, 80, 100);
        Assert.Equal(["up"], _events);
    }

    [Fact]
    public void ASecondFingerDoesNotAffectADrag()
    {
        ShowList();
        Host.Press(FromTopLeft(100, 400), id: 1);
        Host.MoveTo(FromTopLeft(100, 380), id: 1);
        Host.MoveTo(FromTopLeft(100, 300), id: 1);
        Host.Press(FromTopLeft(300, 100), id: 2);
        Host.MoveTo(FromTopLeft(300, 400), id: 2);
        Host.Release(FromTopLeft(300, 400), id: 2);
        Host.MoveTo(FromTopLeft(100, 290), id: 1);
        // The drag begins with the move to 380, and scrolling counts from there: 380 - 290 = 90.
        // The 300 that the second finger moves add nothing.
        Assert.Equal(90, _content.Position.Y, 0.1f);
    }

    /// <summary>The first click can open a page or a popup, or rebuild a list.</summary>
    [Fact]
    public void IgnoresRepeatedClicksOnANewlyRevealedControl()
    {
        // Declared before it is assigned because its own click handler refers to it.
        SceneObject first = null!;
        first = Row("first", () => first.Active = false);
        Show(Row("second", static () => { }));
        // Shown last, so it lies above "second" at the same place until its click hides it.
        Show(first);
        // The first click hides "first". The three repeats then land on "second" and are dropped;
        // only the last press, which is not a repeat, clicks it.
        foreach (var isRepeated in new[] { false, true, true, true, false })
        {
            Host.Stage.Pointers.Post(new(PointerPhase.Pressed, FromTopLeft(10, 10)) { IsRepeated = isRepeated });
            Host.Step();
            Host.Release(FromTopLeft(10, 10));
        }

        // After a pause, the second click counts.
        Assert.Equal(["first", "second"], _events);
    }

    [Theory]
    [InlineData(false, 4)]
    [InlineData(true, 2)]
    public void ADoubleClickCanCountOnce(bool isOnce, int expected)
    {
        var count = 0;
        Show(new SceneObject("Next")
        {
            At(0, 0, 400, 50), new Touchable(),
            new Button { Clicked = { () => count++ }, CountsDoubleClickOnce = isOnce },
        });
        // Two double clicks make four clicks. With CountsDoubleClickOnce the two repeats are
        // dropped, which leaves 2.
        foreach (var isRepeated in new[] { false, true, false, true })
        {
            Host.Stage.Pointers.Post(new(PointerPhase.Pressed, FromTopLeft(10, 10)) { IsRepeated = isRepeated });
            Host.Step();
            Host.Release(FromTopLeft(10, 10));
        }

        Assert.Equal(expected, count);
    }

    /// <summary>Successive taps can come from different fingers.</summary>
    [Fact]
    public void IgnoresQuickTapsOnANewlyRevealedControl()
    {
        SceneObject first = null!;
        first = Row("first", () => first.Active = false);
        Show(Row("second", static () => { }));
        Show(first);
        // Finger 1 clicks "first". Fingers 2 and 3 follow after 5 frames each and are ignored on
        // the revealed control; finger 4 comes 40 frames after the third and counts. No repeat
        // flag is passed, so the time between taps has to decide.
        for (var finger = 1; finger < 5; finger++)
        {
            Host.Press(FromTopLeft(10 + finger, 10), finger);
            Host.Release(FromTopLeft(10 + finger, 10), finger);
            Host.Step(finger == 3 ? 40 : 5);
        }

        Assert.Equal(["first", "second"], _events);
    }

    [Theory]
    [InlineData(0, 65, "one", "other")]
    [InlineData(1, 65, "one", "other")]
    [InlineData(0, 15, "one")]
    public void AcceptsAQuickClickOnTheControlBeside(int id, float from, params string[] clicked)
    {
        // "one" spans x 20 to 70 and "other" 70 to 120. Clicks at 65 and 75 hit one each. With 15,
        // the first click misses both and the repeat at 25 hits "one". The repeats count since
        // neither control was newly revealed.
        Show(Row("one", static () => { }, 20), Row("other", static () => { }, 70));
        foreach (var (x, isRepeated) in new[] { (from, false), (from + 10, true) })
        {
            Host.Stage.Pointers.Post(new(PointerPhase.Pressed, FromTopLeft(x, 10), id) { IsRepeated = isRepeated });
            Host.Step();
            Host.Release(FromTopLeft(x, 10), id);
        }

        Assert.Equal(clicked, _events);
    }

    /// <summary>Each flick begins on another row, and the system reports them as double clicks.</summary>
    [Fact]
    public void ATapThatStopsAMovingListClicksNothing()
    {
        ShowList(Enumerable.Range(0, 40).Select(i => new SceneObject($"{i}")
        {
            At(0, 50 * i, 400, 50), new Touchable(), new Button { Clicked = { () => _events.Add("row") } },
        }));
        var list = _content.Object.Parent!.Get<ScrollView>()!;
        foreach (var isRepeated in new[] { false, true, true })
        {
            Host.Stage.Pointers.Post(new(PointerPhase.Pressed, FromTopLeft(200, 400)) { IsRepeated = isRepeated });
            Host.Step();
            Host.MoveTo(FromTopLeft(200, 360));
            Host.MoveTo(FromTopLeft(200, 300));
            // A press flagged as repeated must still be able to drag the list.
            Assert.True(list.IsDragging);
            Host.Release(FromTopLeft(200, 300));
            // Short enough that the list is still moving when the next press comes.
            Host.Step(5);
        }

        // Lands on a row while the list moves, so it only stops the list; the same click on the
        // resting list below counts.
        Host.Click(FromTopLeft(200, 300));
        Assert.Equal((Vector2.Zero, 0), (list.Velocity, _events.Count));
        Host.Click(FromTopLeft(200, 300));
        Assert.Equal(["row"], _events);
    }

    /// <summary>
    /// Makes a button of 50 by 50 at the top. Rows with the same x cover each other, the one shown
    /// last on top. The name is recorded before clicked runs.
    /// </summary>
    private SceneObject Row(string name, Action clicked, float x = 0) => new(name)
    {
        At(x, 0, 50, 50), new Touchable(), new Button { Clicked = { () => _events.Add(name), clicked } },
    };

    [Fact]
    public void ACancelledPressIsNotAClick()
    {
        Show(new SceneObject("A")
        {
            At(0, 0, 50, 50), new Touchable(), new Button { Clicked = { () => _events.Add("click") } },
            new DragForwarder(_events),
        });
        Host.Press(FromTopLeft(10, 10));
        Host.Stage.Pointers.Post(new(PointerPhase.Cancelled, FromTopLeft(10, 10)));
        Host.Step();
        // The press still ends with PointerUp, so a component can clean up, but with Handled set
        // and without a click.
        Assert.Equal(["cut short"], _events);
    }

    [Fact]
    public void APressThatMovedAwayAndBackIsNotAClick()
    {
        Toggle toggle = new();
        Show(new SceneObject("Heart") { At(100, 100, 200, 44), new Touchable(), toggle });
        // The control spans x 100 to 300, so the pointer stays on it both times and only the
        // distance matters. The detour of 30 still clicks and turns the toggle on; the one of 80
        // must not, or the toggle would be off again.
        foreach (var distance in new[] { 30, 80 })
        {
            Host.Press(FromTopLeft(120, 120));
            Host.MoveTo(FromTopLeft(120 + distance, 120));
            Host.Step();
            Host.MoveTo(FromTopLeft(120, 120));
            Host.Release(FromTopLeft(120, 120));
            Host.Step();
            Assert.True(toggle.IsOn);
        }
    }

    [Fact]
    public void AControlThatMovesBelowTheMouseIsHovered()
    {
        Button button = new();
        Show(new SceneObject("A") { At(100, 100, 50, 50), new RoundedImage(), button });
        Host.MoveTo(FromTopLeft(20, 20));
        Assert.Equal(ControlState.Normal, button.State);
        // Moves the control below the resting mouse. No pointer event follows, so the stage has to
        // look again by itself at what is hovered.
        button.Rect.Position = new(0, 0);
        Host.Step(2);
        Assert.Equal(ControlState.Hovered, button.State);
    }

    [Fact]
    public void ControlsAreNotHoveredDuringADrag()
    {
        Button button = new();
        Show(
            new SceneObject("Slider") { At(0, 0, 50, 50), new Touchable(), new Slider() },
            new SceneObject("A") { At(100, 0, 50, 50), new Touchable(), button });
        Host.Press(FromTopLeft(10, 10));
        Host.MoveTo(FromTopLeft(60, 10));
        Host.MoveTo(FromTopLeft(120, 10));
        // The pointer is over the button, but the slider still holds the press; hovering resumes
        // with the release.
        Assert.Equal(ControlState.Normal, button.State);
        Host.Release(FromTopLeft(120, 10));
        Assert.Equal(ControlState.Hovered, button.State);
    }

    [Fact]
    public void ReportsTheTouchesOfAFrame()
    {
        Show();
        Host.MoveTo(FromTopLeft(5, 5));
        // A mouse that moves without a press is not a touch.
        Assert.Empty(Host.Stage.Pointers.Touches);
        // All four events fall into one frame. The two moves merge into the later one, at 30,
        // while the press and the release are kept.
        Host.Stage.Pointers.Post(new(PointerPhase.Pressed, FromTopLeft(10, 10)));
        Host.Stage.Pointers.Post(new(PointerPhase.Moved, FromTopLeft(20, 10)));
        Host.Stage.Pointers.Post(new(PointerPhase.Moved, FromTopLeft(30, 10)));
        Host.Stage.Pointers.Post(new(PointerPhase.Released, FromTopLeft(40, 10)));
        Host.Step();
        Assert.Equal(
            [(PointerPhase.Pressed, 10), (PointerPhase.Moved, 30), (PointerPhase.Released, 40)],
            Host.Stage.Pointers.Touches.Select(t => (t.Phase, (int)t.Position.X)));
        // Touches last for one frame, so a step without input empties the list.
        Host.Step();
        Assert.Empty(Host.Stage.Pointers.Touches);
    }

    /// <summary>
    /// The name of a swipe is the direction of movement: 200 to 100 is Left. Starting at x = 5,
    /// near the edge, raises the edge event as well. The same way in 60 frames instead of 4 is too
    /// slow and fails, with a distance 8 short of the 100 moved.
    /// </summary>
    [Theory]
    [InlineData(200, 100, 4, "Swiped Left")]
    [InlineData(200, 300, 4, "Swiped Right")]
    [InlineData(5, 120, 4, "Swiped Right, From Left")]
    [InlineData(200, 100, 60, "Failed -92")]
    [InlineData(200, 200, 1, "Tapped")]
    [InlineData(5, 5, 1, "Tapped, At Left")]
    public void DistinguishesGestures(float from, float to, int frames, string expected)
    {
        List<GestureState> phases = [];
        Show(new SceneObject("Area")
        {
            RectNode.Fill(), new Touchable(),
            new GestureArea
            {
                Vertical = false, Panned = { g => phases.Add(g.State) },
                Swiped = { (edge, _) => _events.Add($"Swiped {edge}") },
                EdgeSwiped = { (edge, _) => _events.Add($"From {edge}") },
                SwipeFailed = { g => _events.Add($"Failed {g.Distance.X:0}") },
                Tapped = { () => _events.Add("Tapped") }, EdgeTapped = { edge => _events.Add($"At {edge}") },
            },
        });
        // Drifts down by 3, which must not matter for a horizontal area.
        Host.Drag(FromTopLeft(from, 300), FromTopLeft(to, 303), frames);
        Assert.Equal(expected, string.Join(", ", _events));
        // A tap does not move, so it is left out here. A movement has to report one Begin at the
        // start and one End at the end, with nothing but updates between them, even if the swipe
        // fails.
        if (from != to)
        {
            Assert.Equal(
                (GestureState.Begin, GestureState.End, 2),
                (phases[0], phases[^1], phases.Count(p => p != GestureState.Update)));
        }
    }
}
