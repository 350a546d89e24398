using Orvo.UI.Visual;

namespace Orvo.Tests.Ui;

public sealed class TemplateControlTests : StageTest
{
    [Fact]
    public void AMultiToggleHasOneSelection()
    {
        List<int> selected = [];
        Toggle[] toggles = [new(), new(), new()];
        MultiToggle choice = new() { SelectedIndex = 2, OnSelected = { selected.Add } };
        choice.SelectedIndex = 1;
        Show(new SceneObject("Choice") { choice }.With(toggles.Select(static (toggle, i) =>
            new SceneObject($"{i}") { At(0, i * 100, 100, 50), new Touchable(), toggle })));
        string On() => string.Join(' ', toggles.Select(static toggle => toggle.IsOn ? "on" : "off"));

        Assert.Equal("off on off", On());
        Host.Click("2");
        Host.Click("2");
        choice.SelectedIndex = 2;
        Assert.Equal(("off off on", 2), (On(), choice.SelectedIndex));
        choice.Object.Active = false;
        choice.SelectedIndex = 0;
        Assert.Equal("off off on", On());
        choice.Object.Active = true;
        Assert.Equal("on off off", On());
        Assert.Equal([1, 2, 0], selected);
    }

    [Fact]
    public void APressThatMovedAwayIsNotAClick()
    {
        var clicks = 0;
        SimpleButton button = new() { OnClick = { () => clicks++ } };
        Show(new SceneObject("Wide") { At(0, 100, 400, 50), new Touchable(), button });
        // The button shrinks towards its centre, wherever its pivot is.
        button.Rect.Pivot = Vector2.Zero;
        var start = Host.FindMiddle("Wide");
        Host.Press(start);
        Host.Step(10);
        Assert.Equal(0.95f, button.Rect.Scale.X, 0.001f);
        Assert.True(Vector2.Distance(start, Host.FindMiddle("Wide")) < 0.01f);
        Host.MoveTo(start + new Vector2(60, 0));
        Host.Step(10);
        Assert.Equal(1, button.Rect.Scale.X);
        Host.Release(new(start.X, 10));
        Host.Step();
        Assert.Equal(0, clicks);
        Host.PressKey(Key.Tab);
        Host.PressKey(Key.Enter);
        Assert.Equal(1, clicks);
        Host.Click("Wide");
        Assert.Equal(2, clicks);
    }

    [Fact]
    public void AButtonCanPropagateItsEvents()
    {
        List<string> events = [];
        SimpleButton outer = new() { PropagateEvents = true, OnClick = { () => events.Add("outer") } };
        SimpleButton button = new() { PropagateEvents = true, OnClick = { () => events.Add("button") } };
        Show(new SceneObject("List")
        {
            At(0, 100, 400, 200), new EventRecorder { Events = events },
            new SceneObject("Card")
            {
                At(0, 0, 400, 200), new Touchable(), outer,
                new SceneObject("Play") { At(0, 0, 100, 50), new Touchable(), button },
            },
        });
        Host.Click("Play");
        Assert.Equal(["down", "up, used", "button"], events);
        events.Clear();
        button.Disabled = true;
        Host.Click("Play");
        button.Disabled = button.PropagateEvents = false;
        Host.Click("Play");
        Assert.Equal(["button"], events);
    }

    [Fact]
    public void AProgressBarClampsItsValue()
    {
        RectNode filled = new();
        ProgressBar bar = new() { ProgressDisplay = filled, MinimumValue = 10 };
        List<float> values = [];
        bar.OnValueChanged.AddListener(values.Add);
        bar.Progress = 5;
        Assert.Equal((5, 0.1f), (bar.Progress, filled.AnchorMax.X));
        bar.Set(150, sendCallback: true);
        bar.Set(50, sendCallback: false);
        Assert.Equal((50, 0.5f), (bar.Progress, filled.AnchorMax.X));
        Assert.Equal([100], values);
    }

    [Fact]
    public void APasswordCanBeShown()
    {
        TextField field = new() { Label = new(), Content = FieldContent.Password };
        SimpleButton eye = new();
        List<string> events = [];
        Show(
            new SceneObject("Field")
            {
                At(0, 0, 200, 50), new Touchable(), field, new TextFieldAutoFocuser(),
                new SceneObject("Text") { field.Label },
            },
            new SceneObject("Eye")
            {
                At(200, 0, 50, 50), new Touchable(), eye,
                new PasswordFieldVisibilityToggle
                {
                    InputField = field, ToggleButton = eye,
                    OnSetVisible = { () => events.Add("shown") }, OnSetInvisible = { () => events.Add("hidden") },
                },
            });
        Host.Type("uke");
        Host.Step();
        Assert.NotEqual("uke", field.Label.Text);
        Host.Click("Eye");
        Host.Type("lele");
        Host.Step();
        Assert.Equal("ukelele", field.Label.Text);
        Host.Click("Eye");
        Host.Step();
        Assert.NotEqual("ukelele", field.Label.Text);
        Assert.Equal(["shown", "hidden"], events);
    }

    [Fact]
    public void LowersTheGraphicsQualityAtLowFrameRates()
    {
        List<string> looks = [];
        PerformanceTracker tracker = new()
        {
            MaterialShaderAlternatives =
            [
                new(
                    new(() => looks.Add("full")), new(() => looks.Add("plain")),
                    new(() => looks.Add("poor"), FPSThreshold: 30)),
            ],
        };
        Show(new SceneObject("Tracker") { tracker });
        Host.Step(600);
        Assert.Equal(["full"], looks);
        Assert.Equal(60, tracker.StableFPS.Value, 5f);
        tracker.UpdateQuality(35);
        tracker.UpdateQuality(35);
        tracker.UpdateQuality(25);
        tracker.UpdateQuality(60);
        Assert.Equal(["full", "plain", "poor"], looks);
    }

    [Fact]
    public void ASwitchCanBeToggledByKeyboard()
    {
        List<bool> states = [];
        Show(Tirro.UI.Switches.Build(static () => true, states.Add, At(100, 100, 52, 32)));
        Host.PressKey(Key.Tab);
        Host.PressKey(Key.Space);
        Assert.Equal([false], states);
        Host.Click("Switch");
        Assert.Equal([false, true], states);
    }

    private sealed class EventRecorder : Component, IPointerDown, IPointerUp
    {
        public required List<string> Events { get; init; }

        public void PointerDown(PointerEvent pointer) => Events.Add("down");

        public void PointerUp(PointerEvent pointer) => Events.Add(pointer.Handled ? "up, used" : "up");
    }
}
