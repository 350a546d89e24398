/*
 * Checks how OrientationLock components on active screens decide the window's shape through
 * DeviceManager and LayoutManager. ShowScreens builds the scene with screens that start inactive;
 * the test then switches them one at a time, letting the host step before it reads the shape.
 */
using Tirro.UI;

namespace Pages.Tests;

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

    private static SceneObject Screen(OrientationOverride mode) =>
        new("Screen", false) { new OrientationLock { Mode = mode } };

    /// <summary>
    /// A portrait lock beats a landscape lock, which beats free rotation. Turning off video changes
    /// nothing while other still holds landscape; form then forces "high", and closing it brings
    /// back "wide". The free screen alone does not turn the window.
    /// </summary>
    [Fact]
    public void TheWindowTurnsByTheStrictestActiveScreen()
    {
        var (video, other) = (Screen(OrientationOverride.LockLandscape), Screen(OrientationOverride.LockLandscape));
        var free = Screen(OrientationOverride.AllowAutorotateLandscape);
        var form = Screen(OrientationOverride.LockPortrait);
        ShowScreens(free, video, other, form);
        List<string> shapes = [];
        foreach (var (screen, shown) in new[]
        {
            (free, true), (video, true), (other, true), (video, false), (form, true),
            (form, false), (other, false), (free, false),
        })
        {
            screen.Active = shown;
            // The turn takes several steps, so the shape is read only once the orientation is
            // stable.
            Host.Step(4);
            Assert.True(LayoutManager.Instance!.IsOrientationStable);
            shapes.Add(LayoutManager.IsPortrait ? "high" : "wide");
        }

        Assert.Equal(["high", "wide", "wide", "wide", "high", "wide", "high", "high"], shapes);
    }
}
