/*
 * Tests the components that adapt an object to the current layout: one copies a transform, one
 * decides visibility, and one swaps between two placements. CreateManager puts the objects under a
 * page with a real layout manager and steps until a layout is set. The visibility rule is a plain
 * function of the layout type and is tested without a stage.
 */
using Tirro.UI;

namespace Orvo.Tests.Ui;

public sealed class LayoutModifierTests : StageTest
{
    private readonly Canvas _canvas = new();

    /// <summary>Shows the objects with four columns of 72 in portrait, and one wide column in landscape.</summary>
    private LayoutManager CreateManager(params IEnumerable<SceneObject> objects)
    {
        // In portrait, 384 less two paddings of 24 and three gutters of 16 leaves 288, four times
        // 72. In landscape, 892 less twice 46 leaves one column of 800.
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
        Host.Step(5);
        return manager;
    }

    [Fact]
    public void AppliesTheTransformOfTheLayout()
    {
        RectNode place = new()
        {
            AnchorMin = Vector2.Zero, Position = new(3, 4), SizeDelta = new(30, 40), Rotation = 5,
        };
        RectNode whole = new();
        RectNode high = new() { SizeDelta = new(7, 8) };
        CreateManager(new[] { (whole, false), (high, true) }.Select(thing => new SceneObject("Thing")
        {
            thing.Item1,
            new UIComponentFreeTransformModifier
            {
                TransformConfigs = [new(LayoutType.Any, place) { HeightOnly = thing.Item2 }],
            },
        }));
        Assert.Equal((place.Position, place.SizeDelta, place.AnchorMin, 5f),
            (whole.Position, whole.SizeDelta, whole.AnchorMin, whole.Rotation));
        // With HeightOnly just the vertical parts are copied: position 4, size 40 and anchor 0.
        // The horizontal 0, 7 and 0.5 and the rotation of 0 remain the object's own.
        Assert.Equal((new Vector2(0, 4), new Vector2(7, 40), new Vector2(0.5f, 0), 0f),
            (high.Position, high.SizeDelta, high.AnchorMin, high.Rotation));
    }

    [Fact]
    public void ShowsObjectsByLayoutType()
    {
        LayoutType[] screens = [LayoutType.PhonePortraitLarge, LayoutType.TabletLandscapeAny];
        // With ShouldBeVisible set, the listed types show the object; without it they hide it and
        // other types show it. An empty list matches no type, so the object is hidden on both
        // screens.
        foreach (var (visible, types, expected) in new (bool, LayoutType[], bool[])[]
        {
            (true, [LayoutType.PhoneAny], [true, false]),
            (false, [LayoutType.PhoneAny], [false, true]),
            (true, [], [false, false]),
        })
        {
            UIComponentVisibilityModifier modifier = new() { ShouldBeVisible = visible, LayoutTypes = types };
            Assert.Equal(expected, screens.Select(modifier.VisibleForLayoutType));
        }
    }

    [Fact]
    public void RestoresThePositionOfTheFormerLayout()
    {
        // The same node is the portrait placement and the one being moved, so its first values
        // must be remembered before landscape overwrites them. Otherwise the second size could not
        // bring back (0, -68).
        var own = Anchored.Top(44, 68);
        var manager = CreateManager(
            new SceneObject("Thing") { own, Responsive.Layouts(own, Anchored.Left(124, 372, 44)) });
        // Without this permission the manager would hold on to portrait, and the landscape size
        // below would not be a fair test.
        manager.AllowAutorotationToLandscape();
        foreach (var (width, height, place) in new[] { (892, 412, new Vector2(124, 0)), (412, 892, new(0, -68)) })
        {
            Host.Resize(width, height);
            Host.Step();
            Assert.Equal(place, own.Position);
        }
    }
}
