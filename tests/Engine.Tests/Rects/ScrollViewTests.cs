/*
 * Drives ScrollView with simulated pointers and wheels and reads the position of its content. In
 * most tests, ShowView puts _content, 2000 high, into a view of 400 by 500, which leaves 1500 to
 * scroll. Position.Y grows from 0 at the top to 1500 at the end, while NormalisedPosition.Y falls
 * from 1 to 0. Other tests nest a horizontal view and a vertical one to see which of them takes
 * the input.
 */
namespace Engine.Tests;

public sealed class ScrollViewTests : StageTest
{
    /// <summary>
    /// The test class is created anew for each test, so every test gets its own node in its initial
    /// state.
    /// </summary>
    private readonly RectNode _content = LongContent(2000);

    private ScrollView ShowView(params IEnumerable<SceneObject> rows)
    {
        var content = new SceneObject("Content") { _content, new RoundedImage() };
        foreach (var row in rows)
            content.Add(row);
        var view = new ScrollView { Content = _content };
        Show(new SceneObject("View") { At(0, 0, 400, 500), new Mask(), view, content });
        return view;
    }

    [Fact]
    public void FollowsADragThenSlowsDown()
    {
        var view = ShowView();
        Assert.Equal(1, view.NormalisedPosition.Y);
        Host.Press(FromTopLeft(200, 400));
        Host.MoveTo(FromTopLeft(200, 380));
        Host.MoveTo(FromTopLeft(200, 300));
        // The drag begins with the move to 380, and the content follows from there: 380 - 300 =
        // 80, not the 100 since the press.
        Assert.Equal(80, _content.Position.Y, 0.5f);
        // Small, even moves up to the release give the view a speed to coast with.
        for (var y = 290; y > 200; y -= 10)
            Host.MoveTo(FromTopLeft(200, y));
        Host.Release(FromTopLeft(200, 200));
        var released = _content.Position.Y;
        Host.Step(10);
        Assert.True(_content.Position.Y > released + 20);
        Host.Step(400);
        Assert.Equal(Vector2.Zero, view.Velocity);
    }

    [Fact]
    public void BouncesBackAfterOverscrolling()
    {
        var view = ShowView();
        Host.Press(FromTopLeft(200, 100));
        Host.MoveTo(FromTopLeft(200, 120));
        Host.MoveTo(FromTopLeft(200, 420));
        // The pointer went 300 past the start of the drag, but the content lags behind it once it
        // is beyond its edge.
        Assert.InRange(_content.Position.Y, -290, -50);
        Host.Release(FromTopLeft(200, 420));
        Host.Step(60);
        Assert.Equal((0f, 1f), (_content.Position.Y, view.NormalisedPosition.Y));
    }

    [Fact]
    public void SettingThePositionRaisesAnEvent()
    {
        var view = ShowView();
        List<float> positions = [];
        view.Moved.AddListener(p => positions.Add(p.Y));
        view.NormalisedPosition = new(0, 0.25f);
        Host.Step();
        // A quarter from the end means (1 - 0.25) * 1500 = 1125.
        Assert.Equal(1125, _content.Position.Y, 0.01f);
        // Checked before the wheel turns, since scrolling would raise the event again.
        Assert.Equal([0.25f], positions);
        Host.TurnWheel(FromTopLeft(200, 250), -1);
        Host.Step(60);
        Assert.True(_content.Position.Y > 1180);
    }

    [Fact]
    public void TheContentCanBeMovedDuringADrag()
    {
        var view = ShowView();
        PointerEvent? last = null;
        view.Object.Add(new Listening { Heard = e => last = e });
        Host.Press(FromTopLeft(200, 400));
        for (var y = 390; y >= 200; y -= 10)
            Host.MoveTo(FromTopLeft(200, y));
        // The drag began at 390, so the content has moved by 390 - 200 = 190.
        Assert.Equal(190, _content.Position.Y, 0.1f);
        _content.Position += new Vector2(0, 500);
        Host.MoveTo(FromTopLeft(200, 190));
        // The drag goes on from the shifted position: 190 + 500, plus 10 for this move. A view
        // that remembered its starting position would jump back.
        Assert.Equal(700, _content.Position.Y, 0.1f);

        // A new drag starts at the current position.
        view.NormalisedPosition = new(0, 0.5f);
        view.DragBegin(last!);
        Host.MoveTo(FromTopLeft(200, 180));
        // Half of 1500 is 750, and the pointer has moved 10 since the drag began again at 190.
        Assert.Equal(760, _content.Position.Y, 0.1f);

        Host.Release(FromTopLeft(200, 180));
        // Both are read before the content is shifted, as the checks below compare with the state
        // at the release.
        var (before, speed) = (_content.Position.Y, view.Velocity.Y);
        _content.Position -= new Vector2(0, 300);
        Host.Step();
        // The shift of 300 must persist and must not count as movement: one frame adds at most a
        // sixtieth of the speed, and the speed falls by no more than a tenth.
        Assert.InRange(_content.Position.Y, before - 300, before - 300 + speed / 60);
        Assert.InRange(view.Velocity.Y, speed * 0.9f, speed);
    }

    [Fact]
    public void TheWheelScrollsTheNearestScrollableView()
    {
        var strip = WideContent(1000);
        ShowView(new SceneObject("Across")
        {
            At(0, 0, 400, 200), new ScrollView { Content = strip, Horizontal = true, Vertical = false },
            new SceneObject("Strip") { strip, new Touchable() },
        });
        Host.TurnWheel(FromTopLeft(200, 100), -1);
        Host.Step(60);
        // The pointer is over the horizontal view, which has no use for a vertical wheel while the
        // outer view can scroll, so the outer one moves.
        Assert.Equal((0, 100), Moved());
        // The strip is 200 high and has scrolled up by 100, so the pointer has to be within the
        // top 100 to hit it.
        Host.Stage.Pointers.Post(new(PointerPhase.Scrolled, FromTopLeft(200, 50), Wheel: new(1, 0)));
        Host.Step(60);
        Assert.Equal((-100, 100), Moved());

        // A content of 300 fits into the 500 of the view. The outer view returns to 0 and cannot
        // scroll, so the next vertical turn moves the strip sideways instead.
        _content.SizeDelta = new(0, 300);
        Host.Step(60);
        Host.TurnWheel(FromTopLeft(200, 100), -1);
        Host.Step(60);
        Assert.Equal((-200, 0), Moved());

        (float, float) Moved() => (MathF.Round(strip.Position.X), MathF.Round(_content.Position.Y));
    }

    private sealed class Listening : Component, IDrag
    {
        public required Action<PointerEvent> Heard { get; init; }

        public void Drag(PointerEvent pointer) => Heard(pointer);
    }

    [Fact]
    public void AHorizontalDragScrollsTheHorizontalView()
    {
        var strip = WideContent(1000);
        var across = new ScrollView { Content = strip, Horizontal = true, Vertical = false };
        var down = new ScrollView { Content = _content };
        Show(new SceneObject("Across")
        {
            At(0, 0, 400, 500), across,
            new SceneObject("Strip")
            {
                strip,
                new SceneObject("Down") { At(0, 0, 400, 500), down, new SceneObject("Content") { _content } },
            },
        });
        // Mostly sideways, 100 against 5, so the outer horizontal view takes the drag although the
        // pointer is over the inner one.
        Host.Drag(FromTopLeft(300, 200), FromTopLeft(200, 205));
        Assert.True(strip.Position.X < -50);
        Assert.Equal(0, _content.Position.Y);
        // Speed left over from the first drag would carry the strip away from the position set
        // next.
        across.StopMoving();
        strip.Position = Vector2.Zero;
        Host.Step();
        Host.Drag(FromTopLeft(100, 300), FromTopLeft(105, 200));
        Assert.True(_content.Position.Y > 50);
    }

    [Fact]
    public void AScrolledRowCanBeClickedButNotByADrag()
    {
        var clicks = 0;
        var view = ShowView(new SceneObject("Row")
        {
            At(0, 1000, 400, 50), new RoundedImage(), new Button { Clicked = { () => clicks++ } },
        });
        // Scrolls down by 900, so the row at 1000 appears 100 below the top of the view and covers
        // 100 to 150, where the click at 120 hits it.
        view.NormalisedPosition = new(0, 1 - 900f / 1500);
        Host.Step();
        Host.Click(FromTopLeft(200, 120));
        Assert.Equal(1, clicks);
        Host.Drag(FromTopLeft(200, 120), FromTopLeft(200, 90));
        Assert.Equal(1, clicks);
        // This point is below the view, which ends at 500.
        Host.Click(FromTopLeft(200, 600));
        Assert.Equal(1, clicks);
    }
}
