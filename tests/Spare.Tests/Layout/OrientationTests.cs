/*
 * Checks how a screen rearranges itself when the device goes from portrait to landscape.
 * ShowScreens puts the objects under a canvas with a LayoutManager and steps until the portrait
 * layout is in place. The test compares parents, visibility and sizes, then asks the manager for
 * landscape and compares them again. Callbacks write to one list, which shows the order in which
 * they run.
 */
using Tirro.UI;

namespace Spare.Tests;

public sealed class OrientationTests : StageTest
{
    private static readonly LayoutConfig[] Configs =
    [
        new(LayoutType.Any, new(412, 892)),
        new(LayoutType.PhoneLandscapeAny, new(892, 412)) { MatchWidthOrHeight = 1 },
    ];

    private readonly Canvas _canvas = new();

    private void ShowScreens(params IEnumerable<SceneObject> objects)
    {
        SceneObject pages = new("Pages")
        {
            _canvas, new LayoutManager { CanvasScalers = [_canvas], LayoutConfigs = Configs },
        };
        foreach (var target in objects)
            pages.Add(target);
        Show(new SceneObject("Device") { new DeviceManager(), new EngineLast() }, pages);
        Host.Step(5);
    }

    [Fact]
    public void RearrangesAScreenByOrientation()
    {
        // The tools start in the portrait parent and are expected to move to the other one in
        // landscape.
        SceneObject tools = new("Tools"), below = new("Below") { tools }, beside = new("Beside");
        SceneObject hint = new("Hint") { new DisableOnLandscape() };
        SceneObject wideHint = new("Wide hint") { new DisableOnPortrait() };
        SceneObject first = new("First"), second = new("Second");
        List<string> events = [];
        OrientationHelper helper = new()
        {
            DynamicObjects =
            [
                new(tools, below, beside), new(first, below, beside) { SwitchParentOnOrientation = false },
            ],
            OnPortraitLayout = { () => events.Add("high") }, OnLandscapeLayout = { () => events.Add("wide") },
        };
        DynamicLayoutGroup buttons = new() { ForceExpand = (true, true), LandscapePadding = new(46) };
        SceneObject group = new("Buttons") { buttons, first, second };
        ShowScreens(new SceneObject("Screen") { helper, below, beside, hint, wideHint, group });
        Assert.Equal((below, true, false), (tools.Parent, hint.Active, wideHint.Active));
        // In portrait the two buttons are stacked: each has the full width of 412 and half of the
        // height of 892, with the same x.
        Assert.Equal((new Vector2(412, 446), 0), (first.Rect.Size, second.Rect.Position.X - first.Rect.Position.X));
        // No resize is needed here, as the request itself brings the stage into landscape during
        // the next steps.
        LayoutManager.Instance!.LimitAutorotationToLandscape(() => events.Add("there"));
        Host.Step(4);
        Assert.Equal((beside, false, true), (tools.Parent, hint.Active, wideHint.Active));
        Assert.Equal((false, true, group), (below.Active, beside.Active, first.Parent));
        // Side by side in landscape, with a padding of 46 on each side: (892 - 92) / 2 = 400 wide
        // and 412 - 92 = 320 high.
        Assert.Equal((new Vector2(400, 320), 400), (first.Rect.Size, second.Rect.Position.X - first.Rect.Position.X));
        // The layout callback runs before the callback of the request. Only the last two entries
        // are compared, so earlier portrait events do not matter.
        Assert.Equal(["wide", "there"], events[^2..]);
    }
}
