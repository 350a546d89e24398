/*
 * Checks how the layout manager turns the window size into a layout type, canvas scaling, column
 * widths and permission to rotate. CreateManager sizes the window, shows a manager with a general
 * and a landscape configuration, and records its layout changes; the tests then resize the window
 * and step. The current layout type and column width are static members of the manager, so they
 * reflect the one shown last.
 */
namespace Orvo.Tests.Ui;

public sealed class LayoutManagerTests : StageTest
{
    private readonly Canvas _canvas = new();
    /// <summary>
    /// xUnit creates a new instance of the class for each test case, so this list starts empty.
    /// </summary>
    private readonly List<LayoutType> _changes = [];

    private LayoutManager CreateManager(int width, int height, Vector2? wideFrom = null)
    {
        Host.Resize(width, height);
        LayoutManager manager = new()
        {
            CanvasScalers = [_canvas], MinTabletSize = wideFrom,
            LayoutConfigs =
            [
                new(LayoutType.Any, new(412, 892)) { PaddingWidth = 16, GutterWidth = 16, ColumnsCount = 4 },
                new(LayoutType.PhoneLandscapeAny, new(892, 412)) { MatchWidthOrHeight = 1, MinSize = new(892, 412) },
            ],
        };
        // Listening begins before the manager is shown, so the first layout is recorded as a
        // change too.
        manager.OnLayoutTypeChanged.AddListener(_changes.Add);
        Show(
            new SceneObject("Device") { new DeviceManager(), new EngineLast() },
            new SceneObject("Pages") { _canvas, manager });
        Host.Step(5);
        return manager;
    }

    [Fact]
    public void TurningAPhoneChangesTheLayout()
    {
        var manager = CreateManager(1080, 2340);
        Assert.Equal(
            (LayoutType.PhonePortraitLarge, true), (LayoutManager.CurrentLayoutType, LayoutManager.IsPortrait));
        // From 412, two paddings of 16 and three gutters of 16 are taken off, which leaves 332, or
        // 83 for each of the four columns.
        Assert.Equal((412 - 32 - 48) / 4f, LayoutManager.ColumnWidth);
        manager.AllowAutorotationToLandscape();
        Host.Resize(2340, 1080);
        Host.Step();
        Assert.Equal([LayoutType.PhonePortraitLarge, LayoutType.PhoneLandscapeLarge], _changes);
        Assert.Equal((new Vector2(892, 412), 1f), (_canvas.ReferenceSize, _canvas.Match));
        // Both the general entry and the phone entry fit a phone in landscape, and the more
        // specific one must win.
        Assert.Equal("phone", manager.GetBestCompatibleLayoutConfig(
            [("any", LayoutType.Any), ("phone", LayoutType.PhoneAny), ("tablet", LayoutType.TabletAny)],
            static c => c.Item2).Item1);
    }

    [Theory]
    [InlineData(1784, 824, 892)]
    [InlineData(1784, 600, 1225)]
    [InlineData(1784, 1338, 892)]
    public void ScalesPagesToFitTheWindow(int width, int height, int across)
    {
        CreateManager(1080, 2340).AllowAutorotationToLandscape();
        Host.Resize(width, height);
        Host.Step();
        Assert.Equal(new(892, 412), _canvas.MinSize);
        // The landscape configuration sets no columns or padding, so the column width stands for
        // the whole page. At 1784 × 600 the height sets the scale: 1784 × 412 / 600 is about 1225.
        // At 1784 × 1338 that would give only 549, below the minimum of 892, so the width decides.
        Assert.Equal(across, LayoutManager.ColumnWidth, 0.5f);
    }

    [Fact]
    public void ChangesTheLayoutWithTheWindowSize()
    {
        CreateManager(899, 700, new(900, 600));
        // The limit of 900 × 600 is inclusive and needs both sides: 899 × 700 misses it by width
        // and 900 × 599 by height. The square window is expected as PhonePortraitSmall although
        // both sides are large enough.
        foreach (var (width, height) in new[] { (900, 600), (1000, 1000), (2000, 1000), (412, 892), (900, 599) })
        {
            Host.Resize(width, height);
            Host.Step(2);
        }

        Assert.Equal(
            [
                LayoutType.PhoneLandscapeSmall, LayoutType.TabletLandscapeWide, LayoutType.PhonePortraitSmall,
                LayoutType.TabletLandscapeWide, LayoutType.PhonePortraitLarge, LayoutType.PhoneLandscapeSmall,
            ],
            _changes);
        Assert.Equal(900, Host.Stage.Surface.Width);
    }

    /// <summary>The last popup is never created.</summary>
    [Fact]
    public void AllowsRotationAfterTheLastPopup()
    {
        var manager = CreateManager(1080, 2340);
        manager.AllowAutorotationToLandscape();
        RectNode container = RectNode.Fill();
        GestureBlocker blocker = new();
        PopupManager popups = new() { Container = container, GestureBlocker = blocker, LockPortraitWhenShowing = true };
        Host.Stage.Scenes.Load("Popups", new SceneObject("Popups")
        {
            popups, new SceneObject("Container") { container }, new SceneObject("Blocker") { RectNode.Fill(), blocker },
        });
        Promise<SceneObject> withdrawn = new();
        popups.Enqueue(new SceneObject("Popup", active: false));
        // This popup waits behind the first as a mere promise. Tapping the blocker closes the
        // first, and the rejection then ends the queue without a second popup, which must release
        // the rotation lock with no further frame.
        popups.Enqueue(withdrawn);
        Host.Step(5);
        Assert.False(manager.IsAutorotationAllowed);
        blocker.Tap();
        withdrawn.Reject(new PopupManager.CancelException());
        Assert.True(manager.IsAutorotationAllowed);
    }

    [Fact]
    public void ReportsAStableLayoutAfterTheTurn()
    {
        // The window starts in landscape without permission for it, so the layout is not stable
        // until the surface has been turned to portrait.
        var manager = CreateManager(2340, 1080);
        var stable = manager.WaitForStableLayout();
        Assert.True(stable.IsPending);
        Host.Step(5);
        Assert.Equal((true, true), (stable.IsResolved, Host.Stage.Surface.Height > Host.Stage.Surface.Width));
    }
}
