/*
 * Checks the main menu as a sliding panel: opening, choosing an entry, closing by key, click or
 * drag, and changes of mind halfway. The constructor loads a navigator with two pages and the
 * menu, starts at "home/" and opens the menu, so each test begins with the panel fully open. Tests
 * then send input, step the host until the animation is over, and read IsOpen, RightEdge and the
 * history.
 */
using Tirro.Shell;

namespace Pages.Tests;

public sealed class MainMenuTests : StageTest
{
    private readonly MainMenu _menu;

    public MainMenuTests()
    {
        Feature[] features =
        [
            new PageEntry("home", "Home", static () => new("Home page")) { Icon = "home" },
            new PageEntry("settings", "Settings", static () => new("Settings page")) { MenuIcon = "settings" },
        ];
        _menu = new(features);
        // The menu gets the two pages as its entries first, and its own feature is added for the
        // navigator alone, so it does not list itself.
        PageNavigator pages = new([.. features, _menu.Feature]);
        Host.Stage.Scenes.Load("Main", new SceneObject("Main") { pages.Scene, _menu.Scene });
        RouterSingleton.SetHistory(["home/"], true);
        Host.Step(3);
        MainMenu.Open();
        // Long enough for the panel to slide in; the drags below count on it resting at 300.
        Host.Step(40);
    }

    /// <summary>
    /// False both when the menu is missing and when it is inactive.
    /// </summary>
    private bool IsOpen => _menu.Scene.Find("Menu") is { Active: true };

    private float RightEdge => Host.Find("Panel").Rect.WorldCorners()[3].X;

    [Fact]
    public void AnEntryOpensItsPageAndClosesTheMenu()
    {
        Assert.Equal((true, 300), (IsOpen, RightEdge));
        Host.Click(Host.Find("Entries").Find("Settings")!.Rect.WorldMiddle);
        Host.Step(40);
        Assert.False(IsOpen);
        // The newest page comes first, and the previous one stays in the history.
        Assert.Equal(["settings/", "home/"], RouterSingleton.Bookmark);
    }

    /// <summary>
    /// Null stands for a click beside the panel, at 380, where the panel ends at 300.
    /// </summary>
    [Theory]
    [InlineData(Key.Escape)]
    [InlineData(null)]
    public void ClosingTheMenuKeepsThePage(Key? key)
    {
        if (key is { } pressed)
            Host.PressKey(pressed);
        else
            Host.Click(new Vector2(380, 400));
        Host.Step(40);
        Assert.False(IsOpen);
        Assert.Equal(["home/"], RouterSingleton.Bookmark);
    }

    [Fact]
    public void CanBeReopenedWhileItCloses()
    {
        Host.PressKey(Key.Escape);
        // Five steps leave the panel on its way out. Opening has to turn it round and also bring
        // the dimmer back to full strength.
        Host.Step(5);
        MainMenu.Open();
        Host.Step(60);
        Assert.Equal((true, 300, 1), (IsOpen, RightEdge, Host.Find("Dimmer").Get<Group>()?.Alpha));
    }

    [Fact]
    public void CannotBeDraggedWhileItCloses()
    {
        Host.PressKey(Key.Escape);
        Host.Step(2);
        // A drag to the right would pull the panel open again, so it must have no effect once
        // closing has begun.
        Host.Drag(new(20, 300), new(180, 300));
        Host.Step(60);
        Assert.False(IsOpen);
    }

    /// <summary>
    /// A drag of -40 moves the panel along in full, to 260, and closes it on release. At -20 it
    /// gives way by only 4 and springs back to 300, and to the right it does not move at all.
    /// </summary>
    [Theory]
    [InlineData(-20, 296, true)]
    [InlineData(-40, 260, false)]
    [InlineData(50, 300, true)]
    public void ADragClosesItBeyondAThreshold(float distance, int edge, bool staysOpen)
    {
        Vector2 start = new(150, 300);
        // Pressing 30 to the right and moving to the start first gets the drag going, so the
        // distance counts from the start: 300 - 40 = 260.
        Host.Press(start + new Vector2(30, 0));
        Host.MoveTo(start);
        Host.MoveTo(start + new Vector2(distance, 0));
        Assert.Equal(edge, (int)MathF.Round(RightEdge));
        Host.Release(start + new Vector2(distance, 0));
        Host.Step(40);
        Assert.Equal(staysOpen, IsOpen);
        if (staysOpen)
            Assert.Equal(300, RightEdge);
    }
}
