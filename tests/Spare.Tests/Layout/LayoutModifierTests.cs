/*
 * Checks that components pick the settings for the current orientation and apply them to rects,
 * groups, layout elements and scales. Most tests build their objects, pass them to CreateManager,
 * which shows them beside a LayoutManager and steps the stage, and then compare canvas units. To
 * change orientation, a test first allows landscape on the returned manager, then resizes the host
 * and steps again. The last two tests cover safe areas, the on-screen keyboard and keeping the
 * device awake.
 */
namespace Spare.Tests;

public sealed class LayoutModifierTests : StageTest
{
    /// <summary>
    /// CreateManager hands this canvas to the manager as its scaler, so a test can divide pixels by
    /// its Scale to get the canvas units that positions are expressed in.
    /// </summary>
    private readonly Canvas _canvas = new();

    /// <summary>Shows the objects with four columns of 72 in portrait, and one wide column in landscape.</summary>
    private LayoutManager CreateManager(params IEnumerable<SceneObject> objects)
    {
        // In portrait a column is (384 - 2 * 24 - 3 * 16) / 4 = 72 wide. In landscape the single
        // column takes 892 - 2 * 46 = 800.
        LayoutManager manager = new()
        {
            CanvasScalers = [_canvas],
            LayoutConfigs =
            [
                new(LayoutType.Any, new(384, 892)) { PaddingWidth = 24, GutterWidth = 16, ColumnsCount = 4 },
                new(LayoutType.PhoneLandscapeAny, new(892, 412))
                {
                    PaddingWidth = 46, GutterWidth = 16, ColumnsCount = 1, MatchWidthOrHeight = 1,
                },
            ],
        };
        SceneObject pages = new("Pages") { _canvas, manager };
        foreach (var placed in objects)
            pages.Add(placed);
        Show(new SceneObject("Device") { new DeviceManager(), new EngineLast() }, pages);
        // The first layout has been applied after these steps, so callers can assert without
        // stepping again.
        Host.Step(5);
        return manager;
    }

    [Fact]
    public void AlignsObjectsToColumns()
    {
        // Columns start at 24 + 88 * index, where 88 is a column and its gutter. Index 1 with a
        // span of 2 therefore starts at 112 and is 72 + 16 + 72 = 160 wide. Bleeding to the left
        // in the middle of the page adds just the gutter of 16, while at the page edge it adds the
        // padding of 24. A span of 0 at index 3 that bleeds to the right leaves only the right
        // padding, from 360 to 384. The disabled entry keeps its own width of 5.
        UIComponentColumnTransformConfig[] places =
        [
            new(LayoutType.Any) { ColumnIndex = 1, SpanColumns = 2 },
            new(LayoutType.Any) { ColumnIndex = 1, SpanColumns = 2, BleedToLeft = true },
            new(LayoutType.Any) { IsWrapped = true, WrapperColumn = 1 },
            new(LayoutType.Any) { ColumnIndex = 3, SpanColumns = 0, BleedToRight = true },
            new(LayoutType.Any) { SpanColumns = 4, BleedToLeft = true, BleedToRight = true },
            new(LayoutType.Any) { Enabled = false },
        ];
        // With a horizontal pivot of 0, Position.X is the left edge, which the expected pairs rely
        // on.
        RectNode[] rects = [.. places.Select(static _ => new RectNode { SizeDelta = new(5, 5), Pivot = new(0, 0.5f) })];
        CreateManager(places.Zip(rects, static (place, rect) => new SceneObject("Thing")
        {
            rect, new UIComponentColumnTransformModifier { TransformConfigs = [place] },
        }));
        Assert.Equal(
            [(112, 160), (96, 176), (0, 72), (360, 24), (0, 384), (0, 5)],
            rects.Select(static rect => ((int)MathF.Round(rect.Position.X), (int)MathF.Round(rect.Width))));
    }

    [Fact]
    public void AppliesTheColumnsOfTheLayout()
    {
        RectNode rect = new() { Pivot = new(0, 0.5f) };
        SceneObject thing = new("Thing")
        {
            rect,
            new UIComponentColumnTransformModifier
            {
                TransformConfigs = [new(LayoutType.Any), new(LayoutType.PhoneLandscapeAny) { BleedToLeft = true }],
            },
        };
        var manager = CreateManager(thing);
        Assert.Equal(72, rect.Width, 0.5f);
        manager.AllowAutorotationToLandscape();
        Host.Resize(2230, 1030);
        Host.Step(2);
        // The column of 800 plus the left padding of 46, which BleedToLeft takes in.
        Assert.Equal(846, rect.Width, 1f);
        // Nothing is asserted after this: the test passes if a layout change after the object is
        // destroyed throws no exception.
        thing.Destroy();
        Host.Resize(1030, 2230);
        Host.Step(2);
    }

    [Fact]
    public void AppliesGroupsAndSizesOfTheLayout()
    {
        GridGroup grid = new();
        VerticalGroup column = new();
        LayoutElement element = new();
        SceneObject scaled = new("Scaled")
        {
            new UIComponentScreenScalerModifier { Config = new(192, 892, 1.7f) },
        };
        HorizontalGroup row = new();
        SceneObject columns = new("Columns") { row };
        // Twelve children are more than either layout needs, so the count of active ones shows how
        // many columns LayoutUtil has switched on: 4 in portrait and 1 in landscape.
        for (var i = 0; i < 12; i++)
            columns.Add(new SceneObject($"{i}"));
        LayoutUtil aid = new() { ColumnsContainer = columns };
        var manager = CreateManager(
            new SceneObject("Aid") { aid, columns }, new SceneObject("Grid")
            {
                grid, new UIComponentGridLayoutGroupModifier
                {
                    LayoutElementConfigs =
                    [
                        new(LayoutType.Any, new() { Columns = 2, CellSize = new(150, 80) }),
                        new(LayoutType.PhoneLandscapeAny, new()
                        {
                            Columns = 4, CellSize = new(90, 50), Padding = new(7),
                        }),
                    ],
                },
            },
            new SceneObject("Column")
            {
                column, element,
                new UIComponentVerticalLayoutGroupModifier
                {
                    LayoutElementConfigs = [new(LayoutType.Any, new() { Spacing = 9, ForceExpand = (true, false) })],
                },
                new UIComponentLayoutElementModifier
                {
                    LayoutElementConfigs = [new(LayoutType.Any, new() { Preferred = new(30, 40) })],
                },
            }, scaled);
        Assert.Equal((2, new Vector2(150, 80)), (grid.Columns, grid.CellSize));
        Assert.Equal((9, (true, false)), (column.Spacing, column.ForceExpand));
        Assert.Equal(new Vector2(30, 40), element.Preferred);
        Assert.Equal((4, 24, 16), (columns.Children.Count(static c => c.Active), row.Padding.Left, row.Spacing));
        // The surface is 892 pixels high, so 892 / Scale is the canvas height, and dividing by the
        // configured 892 gives the expected factor. With a canvas scale of 412 / 384 that is about
        // 0.93.
        Assert.Equal(892 / _canvas.Scale / 892, scaled.Rect.Scale.X, 3);
        manager.AllowAutorotationToLandscape();
        Host.Resize(892, 412);
        Host.Step(2);
        Assert.Equal((4, new(90, 50), new Padding(7)), (grid.Columns, grid.CellSize, grid.Padding));
        Assert.Equal((1, 46), (columns.Children.Count(static c => c.Active), row.Padding.Left));
        // Takes effect at once, without a step.
        aid.ShowColumns = false;
        Assert.False(columns.Active);
    }

    [Fact]
    public void KeepsContentClearOfNotchesAndKeyboards()
    {
        SafeArea safe = new() { ApplyToHeight = true };
        TouchKeyboardDodger dodger = new();
        SceneObject field = new("Field") { new RectNode { Position = new(0, 10) }, dodger };
        // Of a height of 892, the bottom inset of 44.6 is 0.05 and the top inset of 89.2 is 0.1,
        // hence the vertical anchors 0.05 and 0.9. The side insets of 5 leave the horizontal
        // anchors at 0 and 1, as only ApplyToHeight is set.
        Host.Stage.Surface.SafeAreaInsets = new(5, 89.2f, 5, 44.6f);
        CreateManager(new SceneObject("Safe") { RectNode.Fill(), safe }, field);
        Assert.Equal((0, 1), (safe.Rect.AnchorMin.X, safe.Rect.AnchorMax.X));
        Assert.Equal((0.05, 0.9), (Math.Round(safe.Rect.AnchorMin.Y, 4), Math.Round(safe.Rect.AnchorMax.Y, 4)));
        Host.Stage.Surface.KeyboardHeight = 300;
        Host.Step();
        // The keyboard height is in pixels, so it is divided by the canvas scale before it is
        // added to the field's own offset of 10.
        Assert.Equal(10 + 300 / _canvas.Scale, field.Rect.Position.Y, 2);
        dodger.EnableKeyboardDodger();
        // Disabling restores the original position immediately, even though the keyboard height is
        // still 300.
        dodger.DisableKeyboardDodger();
        Assert.Equal(10, field.Rect.Position.Y);
    }

    [Fact]
    public void KeepsTheScreenOnWhileAViewIsShown()
    {
        View view = new();
        SceneObject screen = new("Screen") { RectNode.Fill(), new Group(), view, new DisableSleep() };
        Show(screen);
        view.Active = true;
        view.DidAppear(false);
        Assert.True(Host.IsKeptAwake);
        view.WillDisappear(false);
        Assert.False(Host.IsKeptAwake);
        // Appears a second time, so that destroying the screen without WillDisappear is also shown
        // to release the wake lock.
        view.DidAppear(false);
        screen.Destroy();
        Host.Step();
        Assert.False(Host.IsKeptAwake);
    }
}
