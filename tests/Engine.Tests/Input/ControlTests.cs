/*
 * Puts buttons, toggles, a slider and a dropdown on a stage, plays clicks and keys into it through
 * Host, and compares what their handlers recorded. Handlers append to _events, so the list shows
 * which control reacted and in what order. xUnit creates a new instance of the class for each
 * test, so the list starts empty.
 */
namespace Engine.Tests;

public sealed class ControlTests : StageTest
{
    private readonly List<string> _events = [];

    private SceneObject Button(string name, float y) =>
        new(name) { At(10, y, 100, 40), new RoundedImage(), new Button { Clicked = { () => _events.Add(name) } } };

    [Fact]
    public void ClicksTheTopmostControl()
    {
        Show(Button("below", 10), Button("above", 10), Button("elsewhere", 100));
        Host.Click(FromTopLeft(50, 30));
        // Takes "above" out of hit testing, so that the same click now reaches "below", which it
        // covers.
        Host.Find("above").Add(new Group { IsHitTestVisible = false });
        Host.Step();
        Host.Click(FromTopLeft(50, 30));
        Host.Press(FromTopLeft(50, 120));
        // "elsewhere" spans y 100 to 140; a release at 300 is off the button and must not click.
        Host.Release(FromTopLeft(50, 300));
        Assert.Equal(["above", "below"], _events);
    }

    [Fact]
    public void AGroupDisablesItsControls()
    {
        var group = new Group { Interactable = false };
        Page.Add(group);
        Show(Button("a", 10));
        Host.Click("a");
        Assert.Empty(_events);
        group.Interactable = true;
        Host.Click("a");
        Assert.Equal(["a"], _events);
    }

    [Fact]
    public void ControlsCanBeUsedByKeyboard()
    {
        Show(Button("first", 10), Button("second", 60));
        Host.PressKey(Key.Tab);
        Host.PressKey(Key.Tab);
        Host.PressKey(Key.Enter);
        // Two tabs led to "second"; Shift+Tab goes back to "first".
        Host.PressKey(Key.Tab, KeyModifiers.Shift);
        Host.PressKey(Key.Space);
        var backs = 0;
        Host.Stage.Keys.BackPressed.AddListener(() => backs++);
        Host.PressKey(Key.Escape);
        Host.PressKey(Key.Left, KeyModifiers.Alt);
        Assert.Equal(["second", "first"], _events);
        Assert.Equal(2, backs);
    }

    [Fact]
    public void AToggleGroupHasOneSelectedToggle()
    {
        var group = new ToggleGroup();
        Toggle Make(string name) => new() { Group = group, Changed = { on => _events.Add($"{name} {on}") } };
        var (a, b) = (Make("a"), Make("b"));
        Show(
            new SceneObject("a") { At(0, 0, 50, 50), new RoundedImage(), a },
            new SceneObject("b") { At(60, 0, 50, 50), new RoundedImage(), b });
        Host.Click("a");
        Host.Click("b");
        Host.Click("b");
        // The old toggle reports before the new one, and the second click on "b" neither turns it
        // off nor raises an event.
        Assert.Equal(["a True", "a False", "b True"], _events);
        // Still obeys the group: "b" goes off, while the event count stays at 3.
        a.SetWithoutEvent(true);
        Assert.Equal((true, false, 3), (a.IsOn, b.IsOn, _events.Count));
    }

    [Fact]
    public void CopiedControlsKeepTheirStateWithoutEvents()
    {
        // Changed is filled last in each initializer, so setting the values has no handler to call
        // yet.
        SceneObject controls = new("Controls")
        {
            new Slider { Value = 15, Min = 10, Max = 20, Changed = { _ => _events.Add("slider") } },
            new Toggle { IsOn = true, Changed = { _ => _events.Add("toggle") } },
            new Dropdown { Options = ["a", "b"], Value = 1, Changed = { _ => _events.Add("dropdown") } },
        };
        Show(controls);
        var copy = controls.Copy();
        Assert.Equal(
            (15, true, 1),
            (copy.GetBelow<Slider>()!.Value, copy.GetBelow<Toggle>()!.IsOn, copy.GetBelow<Dropdown>()!.Value));
        Assert.Empty(_events);
        // The value 15 no longer fits and has to drop, which raises the event and shows that the
        // copy has the handler as well.
        copy.GetBelow<Slider>()!.Max = 12;
        Assert.Equal(["slider"], _events);
    }

    [Fact]
    public void LogsAFailingHandlerWithItsObject()
    {
        Show(new SceneObject("bad")
        {
            At(0, 0, 50, 50), new RoundedImage(), new Button { Clicked = { () => throw new FormatException("no") } },
        });
        Host.Click("bad");
        Assert.Contains("/Page/bad", TakeExceptions().Single().Text);
    }
}
