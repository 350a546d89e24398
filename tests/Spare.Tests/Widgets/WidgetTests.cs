/*
 * Checks three widgets on a running stage: UnsafeArea, which reserves layout space,
 * ContextMenuPositionSetter, which places a menu beside a button, and HoverButton, which depends
 * on the route and the model. Each test builds its own scene objects, changes an input and
 * compares the resulting layout or visibility, mostly after stepping frames.
 */
using Tirro.Model;

namespace Spare.Tests;

public sealed class WidgetTests : StageTest
{
    [Theory]
    [InlineData(UnsafeArea.Edge.Top, -1, 0, 50)]
    [InlineData(UnsafeArea.Edge.Top, 60, 0, 60)]
    [InlineData(UnsafeArea.Edge.Right, -1, 20, 0)]
    [InlineData(UnsafeArea.Edge.Bottom, 8, 0, 8)]
    public void ReservesSpaceForUnsafeAreas(UnsafeArea.Edge edge, float least, float width, float height)
    {
        // Two pixels per unit.
        Host.Resize(824, 1784, 2);
        Host.Step();
        // The insets are in pixels, so 100 at the top and 40 at the right become 50 and 20 units.
        // A MinSize of 60 outweighs the 50, and 8 outweighs the absent inset at the bottom; -1 has
        // no effect.
        Host.Stage.Surface.SafeAreaInsets = new(0, 100, 40, 0);
        LayoutElement element = new();
        Show(new SceneObject("Room") { element, new UnsafeArea { ScreenEdge = edge, MinSize = least } });
        Assert.Equal(new Vector2(width, height), Vector2.Max(Vector2.Zero, element.Preferred));
        Assert.Equal(element.Preferred, element.Min);
    }

    /// <summary>The menu's anchor is its upper right corner. It is 100 wide and 80 high.</summary>
    [Theory]
    [InlineData(300, 500, 280, 480)]
    [InlineData(30, 500, 120, 480)]
    [InlineData(402, 60, 382, 100)]
    public void KeepsAContextMenuOnTheScreen(float x, float y, float menuX, float menuY)
    {
        RectReference anchor = new();
        RectNode button = new() { Anchor = Vector2.Zero, Position = new(x, y), SizeDelta = new(10) };
        RectNode menu = new() { Pivot = Vector2.One, SizeDelta = new(100, 80) };
        Show(
            new SceneObject("Button") { button },
            new SceneObject("Menu") { menu, new ContextMenuPositionSetter { Reference = anchor } });
        anchor.SetRect(button);
        // The corner belongs 20 left of and 20 below the button's position, so 300, 500 gives 280,
        // 480. For x = 30 the menu would reach from -90 to 10, so it moves to 120 and keeps a
        // margin of 20. For y = 60 its top moves from 40 to 100 for the same reason.
        Assert.Equal(new Vector2(menuX, menuY), menu.WorldPosition);
        Vector2 small = new(250, 600);
        Host.Stage.ResizeSurface(250, 600, 1);
        Host.Step(2);
        // A corner equals its clamped value only if it lies within the surface.
        Assert.All(menu.WorldCorners(), corner => Assert.Equal(corner, Vector2.Clamp(corner, default, small)));
    }

    [Fact]
    public void ShowsTheFloatingButtonOnSelectedPages()
    {
        HoverButton button = new() { Url = "tune/", ShowButtonOn = ["home/"], ShowButtonOnSubpages = ["practice/"] };
        Show(
            new SceneObject("Model") { new TirroModelOwner() },
            new SceneObject("Tune") { At(300, 700, 60, 60), new Touchable(), button });
        button.OnRoute("practice/chord/");
        // The route came before the profile was loaded. The button has to be visible after this
        // change without a further call of OnRoute.
        CoreModelLocator.CoreModel.Swap(static model => model with { ProfileLoaded = true });
        MutableObservable.ApplyUpdateBatch();
        Host.Step();
        Assert.True(button.Object.Active);
        button.OnRoute("learn/");
        Host.Step();
        Assert.False(button.Object.Active);
        button.OnRoute("home/");
        Host.Step();
        Assert.True(button.Object.Active);
        // Once switched off, the button stays hidden even on a page that is listed.
        button.SetHoverButtonState(false);
        button.OnRoute("home/");
        Host.Step();
        Assert.False(button.Object.Active);
    }
}
