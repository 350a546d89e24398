/*
 * Drives the keyboard focus with Tab, arrows, Enter and paging keys and checks which control
 * reacts. The focus is mostly observed indirectly: Enter presses the focused button, whose handler
 * adds its name to _events. Popups are imitated by a "Veil", a touchable object that fills the
 * page above what was shown before. Tests that scroll or open something step the stage for some
 * frames before they look at the result, as these effects take time.
 */
namespace Engine.Tests;

public sealed class FocusTests : StageTest
{
    private readonly List<string> _events = [];

    /// <summary>
    /// Each button is 100 wide and 40 high, so one at y = 60 ends at 100. The tests compute scroll
    /// targets and click positions from this.
    /// </summary>
    private SceneObject Button(string name, float y) =>
        new(name) { At(10, y, 100, 40), new RoundedImage(), new Button { Clicked = { () => _events.Add(name) } } };

    [Fact]
    public void APopupKeepsTheKeyboardFocus()
    {
        Show(Button("page", 10), new SceneObject("Veil") { RectNode.Fill(), new Touchable(), Button("popup", 200) });
        Host.PressKey(Key.Tab);
        Host.PressKey(Key.Enter);
        // "popup" is the only button above the veil, so a second Tab has to stay on it and not
        // reach "page".
        Host.PressKey(Key.Tab);
        Host.PressKey(Key.Enter);
        Assert.Equal(["popup", "popup"], _events);
        // This veil has no control of its own. The focused button now lies below it, so Enter must
        // press nothing.
        Page.Add(new SceneObject("Another veil") { RectNode.Fill(), new Touchable() });
        Host.Step();
        Host.PressKey(Key.Enter);
        Assert.Equal(2, _events.Count);
    }

    [Fact]
    public void KeysDoNotReachASliderBelowAPopup()
    {
        Slider slider = new() { Value = 0.5f };
        SceneObject veil = new("Veil", active: false) { RectNode.Fill(), new Touchable() };
        Show(new SceneObject("Slider") { At(10, 10, 100, 40), new Touchable(), slider }, veil);
        Host.PressKey(Key.Tab);
        Host.PressKey(Key.Right);
        var before = slider.Value;
        // Proves that the key does move the slider while nothing covers it; without this, the last
        // assertion would pass for a slider that ignores keys.
        Assert.NotEqual(0.5f, before);
        veil.Active = true;
        Host.Step();
        Host.PressKey(Key.Right);
        Assert.Equal(before, slider.Value);
    }

    /// <summary>The page's button still has the focus, and the first popup opens the second.</summary>
    [Fact]
    public void EnterPressesTheMainButtonOfTheTopPopup()
    {
        // Builds an inactive popup whose button carries a Shortcut, so Enter can press it without
        // focus. The click first records the name and then runs chosen, which is how one popup
        // opens the next.
        SceneObject Popup(string name, Action chosen) => new($"{name} veil", active: false)
        {
            RectNode.Fill(), new Touchable(),
            new SceneObject(name)
            {
                At(10, 200, 100, 40), new RoundedImage(), new Shortcut(),
                new Button { Clicked = { () => _events.Add(name), chosen } },
            },
        };
        // Created before "first", whose handler refers to it.
        var last = Popup("last", static () => { });
        var first = Popup("first", () => last.Active = true);
        Show(Button("page", 10), first, last);
        // Gives the page's button the focus before a popup opens, so that Enter would press "page"
        // if the popup did not take precedence.
        Host.PressKey(Key.Tab);
        first.Active = true;
        Host.Step();
        Host.PressKey(Key.Enter);
        Host.Step(2);
        // A quick second press must not activate the next button.
        Host.PressKey(Key.Enter);
        Host.Step(2);
        Assert.Equal(["first"], _events);
        // After this longer wait, Enter counts as a new press and reaches the button of "last".
        Host.Step(30);
        Host.PressKey(Key.Enter);
        Assert.Equal(["first", "last"], _events);
    }

    [Fact]
    public void ScrollsTheFocusedControlIntoView()
    {
        // The content is 2000 high in a view of 500, so "last" at 1500 is far out of sight at
        // first.
        var content = LongContent(2000);
        ScrollView view = new() { Content = content };
        Show(new SceneObject("View")
        {
            At(0, 0, 400, 500), new Mask(), view,
            new SceneObject("Content") { content, Button("first", 10), Button("last", 1500) },
        });
        Host.PressKey(Key.Tab);
        Host.PressKey(Key.Tab);
        Host.Step(60);
        // The lower edge of "last" is at 1540. With a margin of 24 it should meet the view's lower
        // edge at 500, so the content moves by 1540 + 24 - 500 = 1064.
        Assert.Equal(1500 + 40 + 24 - 500, content.Position.Y, 0.5f);
        Host.PressKey(Key.Enter);
        Assert.Equal(["last"], _events);

        Host.PressKey(Key.Home);
        Host.Step(60);
        Assert.Equal(0, content.Position.Y, 0.5f);
        Host.PressKey(Key.PageDown);
        Host.Step(60);
        // One page is less than the full view height, so a strip of the previous page can stay
        // visible.
        Assert.InRange(content.Position.Y, 400, 500);
    }

    [Fact]
    public void ScrollsTheFocusedControlOutFromUnderABar()
    {
        // The bar covers y 420 to 500 of the view, so a control has to end above 420 to be seen,
        // although the view itself reaches down to 500.
        var content = LongContent(2000);
        Show(
            new SceneObject("View")
            {
                At(0, 0, 400, 500), new Mask(), new ScrollView { Content = content },
                new SceneObject("Content") { content, Button("first", 10), Button("hidden", 440), Button("last", 900) },
            },
            new SceneObject("Bar") { At(0, 420, 400, 80), new Touchable() });
        // These are the lower edges of the three buttons, in tab order. The first gives 50 + 24 -
        // 420, which is negative, so nothing scrolls; the others give 84 and 544. "hidden" at 440
        // lies within the view and scrolls only because of the bar.
        foreach (var bottom in new[] { 50, 480, 940 })
        {
            Host.PressKey(Key.Tab);
            Host.Step(60);
            Assert.Equal(Math.Max(0, bottom + 24 - 420), content.Position.Y, 0.5f);
        }
    }

    [Fact]
    public void ARowIsOneTabStopAndKeepsItsPosition()
    {
        Show(
            Button("before", 10), new SceneObject("Row") { new FocusRow(), Button("one", 60), Button("two", 110) },
            Button("after", 160));
        Press(Key.Tab, Key.Tab, Key.Right, Key.Right);
        // Tab enters the row at "one", Right moves to "two", and another Right stays there, as the
        // row does not wrap.
        Assert.Equal(["before", "one", "two", "two"], _events);
        Press(Key.Tab, Key.Tab, Key.Tab, Key.Left);
        // One Tab leaves the row, the next wraps to "before", and the third returns to "two",
        // where the row was left, not to "one".
        Assert.Equal(["after", "before", "two", "one"], _events[4..]);

        // Presses Enter after each key, so _events gets one name per key: that of the button which
        // then has the focus.
        void Press(params Key[] keys)
        {
            foreach (var key in keys)
            {
                Host.PressKey(key);
                Host.PressKey(Key.Enter);
            }
        }
    }

    [Fact]
    public void AColumnIsOneTabStop()
    {
        Show(
            new SceneObject("Column")
            {
                new FocusRow { IsColumn = true }, Button("upper", 10), Button("lower", 60),
            },
            Button("after", 160));
        // Right must do nothing in a column, hence the second "upper"; the second Down stays on
        // "lower", the last button.
        foreach (var key in new[] { Key.Tab, Key.Right, Key.Down, Key.Down, Key.Up })
        {
            Host.PressKey(key);
            Host.PressKey(Key.Enter);
        }

        Assert.Equal(["upper", "upper", "lower", "lower", "upper"], _events);
    }

    [Fact]
    public void ARowKeepsItsTabStopIfTheFocusedControlIsDestroyed()
    {
        var gone = Button("gone", 10);
        Show(new SceneObject("Row") { new FocusRow(), gone, Button("stays", 60) });
        Host.PressKey(Key.Tab);
        // Destroys the control while it has the focus. The next Tab has to find the remaining
        // button of the row.
        gone.Destroy();
        Host.Step();
        Host.PressKey(Key.Tab);
        Host.PressKey(Key.Enter);
        Assert.Equal(["stays"], _events);
    }

    /// <summary>A pause button takes the place of the play button that was pressed.</summary>
    [Fact]
    public void AButtonInPlaceOfTheFocusedOneGetsTheFocus()
    {
        var (play, pause) = (Button("play", 110), Button("pause", 110));
        pause.Active = false;
        // Added after the handler that records the name, and swaps the two buttons, which share
        // one position.
        play.Get<Button>()!.Clicked.AddListener(() => (play.Active, pause.Active) = (false, true));
        Show(new SceneObject("Player") { Button("first", 10), play, pause });
        Host.PressKey(Key.Tab);
        Host.PressKey(Key.Tab);
        Host.PressKey(Key.Enter);
        // Waits so that the next Enter is not taken for a quick second press.
        Host.Step(30);
        Host.PressKey(Key.Enter);
        Assert.Equal(["play", "pause"], _events);
    }

    /// <summary>A text field leaves the focus this way once it is complete.</summary>
    [Fact]
    public void TabContinuesFromTheControlThatLostTheFocus()
    {
        Show(Button("first", 10), Button("left", 60), Button("next", 110));
        Host.PressKey(Key.Tab);
        Host.PressKey(Key.Tab);
        // Clears the focus while it is on "left". The next Tab must go on to "next" and not start
        // over at "first".
        Host.Stage.Keys.Focus(null);
        Host.PressKey(Key.Tab);
        Host.PressKey(Key.Enter);
        Assert.Equal(["next"], _events);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(600)]
    public void PageDownScrollsThePageFromAnyFocus(float top)
    {
        // "bar" is the only control and lies outside the view, so the page keys have to find the
        // view themselves. The card covers the view down to 500 in one case and only its strip
        // from 600 to 700 in the other; the result must not depend on that.
        var content = LongContent(2000);
        Show(
            new SceneObject("View")
            {
                At(0, 0, 412, 700), new Mask(), new Touchable(), new ScrollView { Content = content },
                new SceneObject("Content")
                {
                    content, new SceneObject("Card") { At(0, top, 400, 500), new RoundedImage() },
                },
            },
            Button("bar", 750));
        Host.PressKey(Key.Tab);
        Host.PressKey(Key.PageDown);
        Host.Step(60);
        Assert.InRange(content.Position.Y, 500, 700);
    }

    [Fact]
    public void HoldingTheBackKeyGoesBackOnce()
    {
        Show();
        // backs counts the events, frames the steps during which IsBackPressed is true. Only the
        // first of the three presses is not a repeat, so both end at 1.
        var (backs, frames) = (0, 0);
        Host.Stage.Keys.BackPressed.AddListener(() => backs++);
        for (var i = 0; i < 3; i++)
        {
            Host.Stage.Keys.Post(new KeyPress(Key.Escape, IsRepeat: i > 0));
            Host.Step();
            frames += Host.Stage.Keys.IsBackPressed ? 1 : 0;
        }

        Assert.Equal((1, 1), (backs, frames));
    }

    [Fact]
    public void AnyOtherPressClosesADropdown()
    {
        var (dropdown, list) = CreateDropdown(10);
        Show(dropdown.Object, Button("below", 60));
        Host.Click("Dropdown");
        Host.Step();
        // The list hangs from the control's lower edge at 50 and has rows of 40, so 60 further
        // down is the second row, with index 1.
        Host.Click(FromTopLeft(50, 50 + 60));
        Assert.Equal((1, false), (dropdown.Value, dropdown.IsOpen));

        Host.Click("Dropdown");
        Host.Step();
        Host.Click(FromTopLeft(300, 600));
        Assert.False(dropdown.IsOpen);

        Host.PressKey(Key.Enter);
        Host.Click("Dropdown");
        Host.Step();
        Host.PressKey(Key.Down);
        Host.PressKey(Key.Enter);
        // An open list would cover this button, so the click also shows that the list is closed.
        Host.Click("below");
        Assert.Equal(["1", "2", "below"], _events);
        // Wherever the list is shown while open, it has to be a child of the dropdown's object
        // again afterwards.
        Assert.Equal(dropdown.Object, list.Parent);
    }

    [Fact]
    public void ADropdownListStaysOnTheSurface()
    {
        var (dropdown, list) = CreateDropdown(840);
        Show(dropdown.Object);
        Host.Click("Dropdown");
        Host.Step();
        // Three rows of 40 make 120. The control ends at 880, so the list would reach down to
        // 1000; instead its lower edge rests on the surface's, at 0.
        Assert.Equal((0, 120), (list.Rect.WorldCorners()[0].Y, list.Rect.Height));
    }

    /// <summary>
    /// Makes a dropdown with three options and a list that starts inactive, hangs from the
    /// control's lower edge and takes its height from its rows. The caller has to show
    /// dropdown.Object.
    /// </summary>
    private (Dropdown, SceneObject) CreateDropdown(float y)
    {
        SceneObject list = new("List", active: false)
        {
            new RectNode { AnchorMin = new(0, 0), AnchorMax = new(1, 0), Pivot = new(0.5f, 1) },
            new VerticalGroup { ForceExpand = (true, false) }, new SizeToContent { Vertical = Fit.Preferred },
        };
        Dropdown dropdown = new()
        {
            Options = ["a", "b", "c"], List = list, Changed = { i => _events.Add($"{i}") },
            RowTemplate = () =>
                new("Row") { new LayoutElement { Preferred = new(-1, 40) }, new Touchable(), new DropdownRow() },
        };
        // Adding the dropdown to this object sets its Object, so the new object need not be kept
        // here.
        _ = new SceneObject("Dropdown") { At(10, y, 100, 40), new Touchable(), dropdown, list };
        return (dropdown, list);
    }
}
