/*
 * Drives single controls on a test stage and checks what they show and how often they call back. A
 * test builds the control with the nodes it refers to, hands the tree to Show, and then alternates
 * input or property changes with Host.Step, which advances the frames that animations and delays
 * need. Where an assertion follows a change without a step, the effect has to be immediate. The
 * With extension at the end adds generated children inside such an expression.
 */
using Orvo.UI.Visual;

namespace Orvo.Tests.Ui;

public sealed class ControlTests : StageTest
{
    private static SceneObject Segment(Group group) => new("Segment") { group };

    [Fact]
    public void AMeterLightsTheSegmentsUpToItsValue()
    {
        Group[] segments = [.. Enumerable.Range(0, 10).Select(_ => new Group())];
        DiscreteMeter meter = new() { ActiveMeterSegments = segments, InitialValue = 2 };
        Show(new SceneObject("Meter") { meter }.With(segments.Select(Segment)));
        // In the initial display mode the value 2 lights index 2 alone, not the segments below it.
        Assert.Equal([0, 0, 1, 0], segments[..4].Select(s => s.Alpha));
        meter.CurrentValue = 8;
        Host.Step(36);
        Assert.Equal(1, segments[5].Alpha, 1.5);
        Assert.Equal(0, segments[8].Alpha);
        Host.Step(60);
        Assert.Equal(1, segments[8].Alpha);
        meter.DisplayMode = DiscreteMeterMode.MinToActive;
        meter.Enabled = false;
        // No frame passes before the check, so switching the meter off and on must apply the new
        // mode at once: value 8 lights indices 0 to 8 and leaves 9 dark.
        meter.Enabled = true;
        Assert.Equal([1, 1, 1, 1, 1, 1, 1, 1, 1, 0], segments.Select(s => s.Alpha));
    }

    [Fact]
    public void ADisabledButtonIsGreyAndCannotBeClicked()
    {
        var clicks = 0;
        RoundedImage look = new();
        SimpleButton button = new() { GraphicElements = [look], OnClick = { () => clicks++ }, Disabled = true };
        Show(new SceneObject("Go") { At(100, 100, 100, 50), look, button });
        Host.Click("Go");
        Assert.Equal((0, button.DisabledColor), (clicks, look.Colour));
        button.Disabled = false;
        // The colour is given 20 frames to return, and the check below compares both colours as
        // Colour32, so differences too small for that type don't count.
        Host.Step(20);
        Host.Click("Go");
        Assert.Equal((1, (Colour32)button.EnabledColor), (clicks, (Colour32)look.Colour));
    }

    [Theory]
    [InlineData(60)]
    [InlineData(300)]
    public void APressThatMovedAwayAndBackIsNotAClick(float width)
    {
        var clicks = 0;
        Show(new SceneObject("Go")
        {
            At(0, 100, width, 50), new RoundedImage(), new SimpleButton { OnClick = { () => clicks++ } },
        });
        // A move of 30 ends at x = 50, inside both widths, and still counts as a click. A move of
        // 90 ends at x = 110, which is outside the button of 60 but inside the one of 300, so
        // distance alone must also cancel the press. One click in total is therefore expected for
        // both widths.
        foreach (var distance in new[] { 30, 90 })
        {
            Host.Press(FromTopLeft(20, 120));
            Host.MoveTo(FromTopLeft(20 + distance, 120));
            Host.Step();
            Host.MoveTo(FromTopLeft(25, 120));
            Host.Release(FromTopLeft(25, 120));
        }

        Assert.Equal(1, clicks);
    }

    [Fact]
    public void AnOverlayIsConfirmedOnce()
    {
        var confirmed = 0;
        Button confirm = new();
        Overlay overlay = new()
        {
            BodyTextField = new(), ConfirmText = new(), ConfirmButton = confirm, CloseButton = new(), Animator = new(),
        };
        Show(new SceneObject("Message")
        {
            RectNode.Fill(), overlay, overlay.Animator, new SceneObject("Words") { overlay.BodyTextField },
            new SceneObject("Sure") { At(0, 0, 100, 50), new Touchable(), confirm },
            new SceneObject("Word") { overlay.ConfirmText }, new SceneObject("Close") { overlay.CloseButton },
        });
        overlay.Show("Go on?", "Yes", () => confirmed++);
        confirm.Press();
        // The second press comes in the same frame, before the overlay has had a step in which to
        // close.
        confirm.Press();
        Assert.Equal(1, confirmed);
    }

    [Fact]
    public void ASwitchSlidesAndReportsOneChange()
    {
        List<bool> states = [];
        // Hands back the group for the toggle's part and, through the out parameter, the object
        // that must be added to the scene for that group to be placed and drawn.
        Group Part(float x, out SceneObject made)
        {
            Group group = new();
            made = new SceneObject("Part") { new RectNode { Position = new(x, 0), SizeDelta = new(20) }, group };
            return group;
        }

        ToggleButton toggle = new()
        {
            CircleOn = new(Part(10, out var a)), CircleOff = new(Part(-10, out var b)),
            BackgroundOn = new(Part(0, out var c)),
            BackgroundOff = new(Part(0, out var d)), OnStateChanged = { states.Add },
        };
        Show(new SceneObject("Switch") { At(100, 100, 60, 30), new Touchable(), toggle }.With([a, b, c, d]));
        Host.Click("Switch");
        Host.Step(10);
        // Ten frames after the click the state is already true, so setting it again reports
        // nothing. The silent call then turns the switch back, and after 40 frames both circles
        // must rest at the off position of -10, with only the off circle visible.
        toggle.State = true;
        toggle.SetStateWithoutInvoke(false, false);
        Host.Step(40);
        Assert.Equal([true], states);
        Assert.Equal(
            (-10, -10, 0, 1),
            (a.Rect.Position.X, b.Rect.Position.X, toggle.CircleOn.Group.Alpha, toggle.CircleOff.Group.Alpha));
    }

    [Fact]
    public void ASlideChangesASwitchOnceAndOnlyToThatSide()
    {
        List<bool> changes = [];
        Show(Tirro.UI.Switches.Build(null, changes.Add, At(100, 100, 52, 32)));
        // The switch spans x = 100 to 152 with its middle at 126, so this drag runs from the left
        // half to the right. Repeating it asks for the side already reached and must not report
        // again.
        Host.Drag(FromTopLeft(113, 116), FromTopLeft(139, 116));
        Host.Drag(FromTopLeft(113, 116), FromTopLeft(139, 116));
        Assert.Equal([true], changes);
        // The drag ends at x = 60, beyond the left edge, and still turns the switch off. The press
        // after it crosses to the right and returns before release, which must leave the state
        // alone.
        Host.Drag(FromTopLeft(139, 116), FromTopLeft(60, 116));
        Host.Press(FromTopLeft(113, 116));
        Host.MoveTo(FromTopLeft(139, 116));
        Host.Step();
        Host.MoveTo(FromTopLeft(113, 116));
        Host.Release(FromTopLeft(113, 116));
        Assert.Equal([true, false], changes);
    }

    [Fact]
    public void ASwitchSetWhileHiddenShowsItsState()
    {
        var page = Tirro.UI.Switches.Build(null, static _ => { }, At(100, 100, 52, 32));
        page.Active = false;
        Show(page);
        var toggle = page.Get<ToggleButton>()!;
        var knob = toggle.CircleOn.Group.Rect;
        // Both resting places are read before any change, since the knob of the on circle starts
        // where the off state puts it only after the page has been shown.
        var (on, off) = (knob.Position, toggle.CircleOff.Group.Rect.Position);
        toggle.State = true;
        page.Active = true;
        // The knob must already be at its place when the page becomes active, as no frame is
        // stepped for a slide.
        Assert.Equal((true, on, 1), (toggle.State, knob.Position, toggle.CircleOn.Group.Alpha));
        toggle.State = false;
        Assert.Equal((off, 0), (knob.Position, toggle.CircleOn.Group.Alpha));
    }

    [Fact]
    public void ASpinnerHiddenDuringItsDelayNeverShows()
    {
        Spinner spinner = new();
        SceneObject page = new("Page");
        Show(page);
        page.Add(new SceneObject("Spinner") { At(10, 10, 40, 40), spinner });
        spinner.Show(0.5f);
        Host.Step();
        Assert.False(spinner.IsShown);
        spinner.Hide();
        spinner.Show(0.5f, static () => false);
        // Neither the request cancelled by Hide nor the one whose condition returns false may show
        // the spinner in these 60 frames.
        Host.Step(60);
        Assert.False(spinner.IsShown);
        spinner.Show(0.1f);
        Host.Step(30);
        Assert.True(spinner.IsShown);
        // The spinner rotates around its centre, wherever its pivot is.
        Assert.Equal(0, Vector2.Distance(FromTopLeft(30, 30), spinner.Rect.WorldMiddle), 0.01f);
    }
}

internal static class SceneObjectExtension
{
    /// <summary>
    /// Returns the target itself so that the call can stand inside a larger expression. The
    /// sequence is run through once, in order, and a lazy one creates its objects here.
    /// </summary>
    public static SceneObject With(this SceneObject target, IEnumerable<SceneObject> children)
    {
        foreach (var child in children)
            target.Add(child);
        return target;
    }
}
