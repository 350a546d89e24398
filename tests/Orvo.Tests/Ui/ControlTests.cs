using Orvo.UI.Visual;
using Orvo.UI.Visual.ButtonGroups;

namespace Orvo.Tests.Ui;

public sealed class ControlTests : StageTest
{
    private static SceneObject Segment(Group group) => new("Segment") { group };

    [Fact]
    public void AMeterFollowsItsValueAndLightsWhatItPasses()
    {
        Group[] segments = [.. Enumerable.Range(0, 10).Select(_ => new Group())];
        DiscreteMeter meter = new() { ActiveMeterSegments = segments, InitialValue = 2 };
        Show(new SceneObject("Meter") { meter }.With(segments.Select(Segment)));
        Assert.Equal([0, 0, 1, 0], segments[..4].Select(s => s.Alpha));
        meter.CurrentValue = 8;
        Host.Step(36);
        Assert.Equal(1, segments[5].Alpha, 1.5);
        Assert.Equal(0, segments[8].Alpha);
        Host.Step(60);
        Assert.Equal(1, segments[8].Alpha);
        meter.DisplayMode = DiscreteMeterMode.MinToActive;
        meter.Enabled = false;
        meter.Enabled = true;
        Assert.Equal([1, 1, 1, 1, 1, 1, 1, 1, 1, 0], segments.Select(s => s.Alpha));
    }

    [Fact]
    public void ADisabledButtonIsGreyAndSilent()
    {
        var clicks = 0;
        RoundedImage look = new();
        SimpleButton button = new() { GraphicElements = [look], OnClick = { () => clicks++ }, Disabled = true };
        Show(new SceneObject("Go") { At(100, 100, 100, 50), look, button });
        Host.Click("Go");
        Assert.Equal((0, button.DisabledColor), (clicks, look.Colour));
        button.Disabled = false;
        Host.Step(20);
        Host.Click("Go");
        Assert.Equal((1, (Colour32)button.EnabledColor), (clicks, (Colour32)look.Colour));
    }

    [Fact]
    public void ASwitchSlidesAndTellsOnce()
    {
        List<bool> told = [];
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
            BackgroundOff = new(Part(0, out var d)), OnStateChanged = { told.Add },
        };
        Show(new SceneObject("Switch") { At(100, 100, 60, 30), new Touchable(), toggle }.With([a, b, c, d]));
        Host.Click("Switch");
        Host.Step(10);
        toggle.State = true;
        toggle.SetStateWithoutInvoke(false, false);
        Host.Step(40);
        Assert.Equal([true], told);
        Assert.Equal(
            (-10, -10, 0, 1),
            (a.Rect.Position.X, b.Rect.Position.X, toggle.CircleOn.Group.Alpha, toggle.CircleOff.Group.Alpha));
    }

    [Fact]
    public void ASpinnerThatIsNoLongerNeededNeverShows()
    {
        Spinner spinner = new();
        Show(new SceneObject("Spinner") { spinner });
        spinner.Show(0.5f);
        spinner.Hide();
        spinner.Show(0.5f, static () => false);
        Host.Step(60);
        Assert.False(spinner.IsShown);
        spinner.Show(0.1f);
        Host.Step(30);
        Assert.True(spinner.IsShown);
    }

    [Fact]
    public void OneOfAGroupIsSelected()
    {
        SelectableItem Item(string id) => new() { Id = id, NormalItem = new("Normal"), SelectedItem = new("Selected") };
        SelectableItem a = Item("a"), b = Item("b");
        SelectableItemsGroup group = new();
        Show(new SceneObject("Group") { group, new SceneObject("A") { a }, new SceneObject("B") { b } });
        group.SelectItem("a");
        group.SelectedId.Value = "b";
        Assert.Equal(("b", false, true), (group.SelectedId.Value, a.Selected, b.Selected));
        a.Selected = true;
        Assert.Equal(("a", false), (group.SelectedId.Value, b.Selected));
        group.SelectedId.Value = "none";
        Assert.False(a.Selected);
    }
}

internal static class SceneObjectExtension
{
    public static SceneObject With(this SceneObject target, IEnumerable<SceneObject> children)
    {
        foreach (var child in children)
            target.Add(child);
        return target;
    }
}
