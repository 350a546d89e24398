/*
 * Tests the ready-made parts of the app's interface, such as sheets, switches, segments, chips and
 * buttons, as a user meets them: found by name or label, then clicked or dragged. Popup tests
 * first load the popup layer as a scene of its own, since sheets and loading indicators appear
 * through it. The others show one part and compare its looks and callbacks before and after the
 * input.
 */
using Orvo.UI.Visual;
using Tirro.UI;

namespace Orvo.Tests.Ui;

public sealed class KitTests : StageTest
{
    /// <summary>
    /// The popup layer is loaded and stepped before the sheet is requested, and 30 more frames let
    /// the sheet come to rest, so that callers can click and drag at fixed places. The promise
    /// stays pending until the sheet is dismissed.
    /// </summary>
    private Promise<string> OpenSheet()
    {
        Show();
        Host.Stage.Scenes.Load("Popups", PopupLayer.Build());
        Host.Step(2);
        var answer = SheetFrame.Show("Song", static sheet =>
            [Menus.Card("Actions", Menus.Action("share", "Share", () => sheet.Dismiss("share")))]);
        Host.Step(30);
        return answer;
    }

    [Fact]
    public void ASheetReturnsTheChosenAction()
    {
        var answer = OpenSheet();
        var sheet = Host.Find("Song").Rect;
        // The sheet's first corner is at height 0, the bottom of the stage, and its width is 412.
        Assert.Equal((0, 412), (sheet.WorldCorners()[0].Y, sheet.Width));
        Host.Click("Share");
        Host.Step(30);
        Assert.Equal(("share", null), (answer.Value, Host.Stage.Scenes.Find("Song")));
    }

    [Fact]
    public void ClickingTheLabelTogglesASwitch()
    {
        List<bool> states = [];
        Show(Rows.Card("Settings", Rows.Switch("bell", "Notifications", static () => false, states.Add)));
        Host.Click("Switch");
        // The getter passed to the row returns false throughout, so the second report of false
        // must come from the switch's own state, not from reading the getter again.
        Host.Click(Host.FindMiddle("Notifications"));
        Assert.Equal([true, false], states);
    }

    [Fact]
    public void ASwipeDownClosesASheet()
    {
        var answer = OpenSheet();
        var middle = Host.FindMiddle("Share");
        // World heights grow upwards, so adding 60 drags up, which must leave the sheet open;
        // subtracting 60 is the swipe down.
        Host.Drag(middle, middle + new Vector2(0, 60), frames: 3);
        Assert.True(answer.IsPending);
        Host.Drag(middle, middle - new Vector2(0, 60), frames: 3);
        Assert.True(answer.IsResolved);
        // The answer is resolved as soon as the drag ends, but the popup counts as open until it
        // has gone.
        Host.Step(30);
        Assert.False(PopupManager.Instance!.IsPopupOpen);
    }

    [Fact]
    public void ShowsALoadingIndicatorOnlyForLongWaits()
    {
        Show();
        Host.Stage.Scenes.Load("Popups", PopupLayer.Build());
        Host.Step(2);
        Promise<SceneObject> late = new();
        PopupManager.Instance!.Enqueue(late, new());
        // The popup's promise is still unresolved here. After 50 frames no indicator may exist
        // yet; it comes only with the further wait, and goes one step after the promise resolves.
        Host.Step(50);
        Assert.Null(Host.Stage.Scenes.Find("Loading"));
        Host.Step(20);
        Host.WaitFor("Loading");
        late.Resolve(new("Popup"));
        Host.Step();
        Assert.Null(Host.Stage.Scenes.Find("Loading"));
    }

    [Fact]
    public void MarksTheSelectedSegment()
    {
        List<int> selected = [];
        Show(Segments.Build(["Day", "Week", "Year"], 0, selected.Add, At(20, 100, 308, 44)));
        Host.Click("Year");
        Host.Step(20);
        Assert.Equal([2], selected);
        // The marker called Chosen must have finished its move to the middle of the clicked
        // segment.
        Assert.Equal(Host.Find("Year").Rect.WorldMiddle, Host.Find("Chosen").Rect.WorldMiddle);
        var (plain, chosen) = (Theme.Colour("text-secondary"), Theme.Colour("text-primary"));
        string[] titles = ["Day", "Week", "Year"];
        Assert.Equal([plain, plain, chosen], titles.Select(title => Host.Find(title).GetBelow<TextLabel>()!.Colour));
    }

    [Fact]
    public void ASelectedChipHasACheckMark()
    {
        List<bool> states = [];
        SceneObject row = new("Row") { At(20, 100, 372, 36), new HorizontalGroup { Spacing = 8 } };
        row.Add(Chips.Choice("Folk", false, states.Add));
        row.Add(Chips.Choice("Pop", false, static _ => { }));
        Show(row);
        // Taken before the click, because the check mark widens the chip by 24 and the horizontal
        // group then pushes its neighbour along by the same 24.
        var (width, next) = (Host.Find("Folk").Rect.Width, Host.Find("Pop").Rect.WorldMiddle.X);
        Host.Click("Folk");
        Host.Step();
        Assert.Equal((width + 24, next + 24), (Host.Find("Folk").Rect.Width, Host.Find("Pop").Rect.WorldMiddle.X));
        Assert.Equal([true], states);
    }

    [Fact]
    public void ADisabledButtonIsFlatAndCannotBeClicked()
    {
        var clicks = 0;
        var button = Buttons.Primary("Go", () => clicks++, At(20, 100, 372, Buttons.Height));
        Show(button);
        var ground = button.Get<RoundedImage>()!;
        // Kept so that enabling the button can be checked to bring back these very values. No step
        // separates the changes from the assertions, so both looks must switch at once.
        var (gradient, shadow) = (ground.Gradient, ground.Shadow);
        button.Get<SimpleButton>()!.Disabled = true;
        Host.Click("Go");
        Assert.Equal((0, null, null), (clicks, ground.Gradient, ground.Shadow));
        button.Get<SimpleButton>()!.Disabled = false;
        Host.Click("Go");
        Assert.Equal((1, gradient, shadow), (clicks, ground.Gradient, ground.Shadow));
    }
}
