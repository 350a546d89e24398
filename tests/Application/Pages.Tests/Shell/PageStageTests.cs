/*
 * Drives a PageNavigator on a simulated stage and checks which page is shown, what the history
 * holds and where clicks, keys and focus go. The constructor loads the navigator's scene and
 * starts the history at "home/", so each test begins on Home. Tests then change the address
 * through RouterSingleton or simulated input, and step the host, mostly by 40 frames, so that a
 * transition can end before they look. ShownTitles condenses the settled state into the titles of
 * usable pages. The page entries and the _isBroken switch are static and therefore shared between
 * tests.
 */
using Tirro.Shell;

namespace Pages.Tests;

public sealed class PageStageTests : StageTest
{
    /// <summary>
    /// Routes have no slash at the end, but the addresses pushed below do, so a comparison has to
    /// add it. The factories run only when a page is built, which is why the one for "lesson" can
    /// fail at one time and succeed at another.
    /// </summary>
    private static readonly PageEntry[] Entries =
    [
        new("home", "Home", static () => new("Home page")) { Icon = "home" },
        new("tune", "Tune", static () => new("Tuner page") { new Listener() }) { Icon = "tuner" },
        new("settings", "Settings", static () => new("Settings page")),
        new("settings/about", "About", static () => new("About page")),
        new("exercise", "Exercise", static () => new("Exercise page") { BuildCard() }),
        new("lesson", "Lesson", static () => _isBroken ? throw new FormatException("texts") : new("Lesson page")),
    ];

    /// <summary>
    /// Static because the static factory of "lesson" reads it. It outlives a test, so whoever sets
    /// it must set it back, or "lesson" can't be built in later tests.
    /// </summary>
    private static bool _isBroken;

    private readonly PageNavigator _pages = new([.. Entries]);

    public PageStageTests()
    {
        Host.Stage.Scenes.Load("Main", _pages.Scene);
        RouterSingleton.SetHistory(["home/"], true);
        Host.Step(3);
    }

    /// <summary>
    /// Makes a new object on each call, always with the same name, so tests can replace a focused
    /// card and still recognise its successor by name.
    /// </summary>
    private static SceneObject BuildCard() => new("Card") { RectNode.Fill(20), new Touchable(), new Button() };

    /// <summary>
    /// A page counts only if all three flags hold. During a transition or a drag the result can be
    /// empty, and two usable pages at once would give two titles and fail the comparison.
    /// </summary>
    private string[] ShownTitles() =>
    [
        .. _pages.Scene.GetAllBelow<PageView>()
            .Where(static view => view is { Active: true, Visible: true, Interactive: true })
            .Select(static view => view.Entry.Title),
    ];

    /// <summary>A button at the lower edge, such as "Save", may get a double click. While the pages change, the second
    /// one must not reach the navigation bar below them.</summary>
    [Theory]
    [InlineData("settings/about/")]
    [InlineData("home/")]
    public void ADoubleClickOnAPageOpensNoTab(string next)
    {
        // The middle of the tab is read while Home is open, because both clicks below go to a
        // point and not to a named object.
        var tab = Host.Find("Tab bar").Find("Tune")!.Rect.WorldMiddle;
        RouterSingleton.PushUrl("settings/");
        Host.Step(40);
        RouterSingleton.PushUrl(next);
        // After three frames the transition is still under way, so the click lands on the tab's
        // place at the critical time.
        Host.Step(3);
        Host.Click(tab);
        Host.Step(40);
        Assert.Equal(next, RouterSingleton.CurrentUrl);
        RouterSingleton.PushUrl("home/");
        Host.Step(40);
        // The same point opens the tab once the page has settled. This proves that the first click
        // was ignored because of the transition and not because it missed.
        Host.Click(tab);
        Assert.Equal("tune/", RouterSingleton.CurrentUrl);
    }

    [Fact]
    public void BackReturnsThroughTheHistoryUntilHome()
    {
        Assert.Equal(["Home"], ShownTitles());
        foreach (var address in new[] { "tune/", "settings/", "settings/about/" })
        {
            RouterSingleton.PushUrl(address);
            Host.Step(40);
        }

        List<string> titles = [.. ShownTitles()];
        // Three pages lie above Home, so the fourth press finds nothing to return to and must
        // leave Home open.
        for (var i = 0; i < 4; i++)
        {
            Host.PressKey(Key.Escape);
            Host.Step(40);
            titles.AddRange(ShownTitles());
        }

        Assert.Equal(["About", "Settings", "Tune", "Home", "Home"], titles);
    }

    [Fact]
    public void TheKeyboardStartsAtTheCurrentTab()
    {
        RouterSingleton.PushUrl("tune/");
        Host.Step(40);
        List<string?> focused = [];
        // Tab focuses the tab of the open page, "Tune", and Left moves on to its neighbour "Home",
        // which Enter then opens.
        foreach (var key in new[] { Key.Tab, Key.Left })
        {
            Host.PressKey(key);
            focused.Add((Host.Stage.Keys.Focused as Component)?.Name);
        }

        Host.PressKey(Key.Enter);
        Host.Step(40);
        Assert.Equal(["Tune", "Home"], focused);
        Assert.Equal(["Home"], ShownTitles());
    }

    /// <summary>Lists of cards are often built anew while another page is open.</summary>
    [Theory]
    [InlineData("exercise/?chords=C", "Card")]
    [InlineData("exercise/?chords=F", null)]
    public void OnlyTheSamePageRestoresTheFocus(string next, string? focused)
    {
        RouterSingleton.PushUrl("exercise/?chords=C");
        Host.Step(40);
        Host.PressKey(Key.Tab);
        var page = Host.Find("Exercise page");
        RouterSingleton.PushUrl("settings/");
        Host.Step(40);
        // The card that had the focus is destroyed and a new one takes its place, so the focus
        // can't be restored through the old object. It returns for "?chords=C", the address it was
        // left at, but not for "?chords=F".
        page.DestroyChildren();
        page.Add(BuildCard());
        RouterSingleton.PushUrl(next);
        Host.Step(40);
        Assert.Equal(focused, (Host.Stage.Keys.Focused as Component)?.Object.Name);
    }

    [Fact]
    public void GoingBackToAnotherExerciseRestoresNoFocus()
    {
        foreach (var url in new[] { "exercise/?chords=C", "settings/", "exercise/?chords=F" })
        {
            RouterSingleton.PushUrl(url);
            Host.Step(40);
        }

        // The focus is set on the page at "?chords=F". Two steps back lead through "settings/" to
        // "?chords=C", the same page with another address, where that focus must not reappear.
        Host.PressKey(Key.Tab);
        Assert.NotNull(Host.Stage.Keys.Focused);
        for (var i = 0; i < 2; i++)
        {
            Host.PressKey(Key.Escape);
            Host.Step(40);
        }

        Assert.Equal("exercise/?chords=C", RouterSingleton.CurrentUrl);
        Assert.Null(Host.Stage.Keys.Focused);
    }

    [Fact]
    public void EscapeLeavesFullScreenBeforeThePage()
    {
        RouterSingleton.PushUrl("tune/");
        RouterSingleton.PushUrl("settings/");
        Host.IsFullScreen = true;
        Host.Step(40);
        // Alt+Left goes back from "settings/" to "tune/" but keeps full screen. Escape differs:
        // the first press only ends full screen, and the second one goes back to "home/".
        Host.Stage.Keys.Post(new(Key.Left, KeyModifiers.Alt));
        Host.Step(40);
        Assert.Equal((true, "tune/"), (Host.IsFullScreen, RouterSingleton.CurrentUrl));
        Host.PressKey(Key.Escape);
        Host.Step(40);
        Assert.Equal((false, "tune/"), (Host.IsFullScreen, RouterSingleton.CurrentUrl));
        Host.PressKey(Key.Escape);
        Host.Step(40);
        Assert.Equal("home/", RouterSingleton.CurrentUrl);
    }

    [Fact]
    public void APageBuiltInAdvanceReceivesItsAddressOnceItOpens()
    {
        Assert.Null(_pages.Scene.GetBelow<Listener>(withInactive: true));
        // The page doesn't exist at first. After 90 idle frames it has been built, but neither
        // Opened nor WakeStep has run.
        Host.Step(90);
        var page = _pages.Scene.GetBelow<Listener>(withInactive: true)!;
        Assert.Empty(page.Events);
        RouterSingleton.PushUrl("tune/?string=2");
        Host.Step(40);
        // The address comes before the wake step, so a component can rely on it when it wakes.
        Assert.Equal(["?string=2", "awake"], page.Events);
    }

    [Theory]
    [InlineData("settings/about/?type=deeplink", "About")]
    [InlineData("Settings/about?type=deeplink", "About")]
    [InlineData("/tune", "Tune")]
    [InlineData("nowhere/at/all?x=%ZZ&&=", "Settings")]
    [InlineData("?", "Settings")]
    [InlineData("../../home", "Settings")]
    public void BackFromALinkReturnsToThePageBefore(string link, string page)
    {
        RouterSingleton.PushUrl("settings/");
        Host.Step(40);
        // Letter case, a leading slash and a missing final slash don't matter:
        // "Settings/about?type=deeplink" opens About. The last three links match no page and leave
        // Settings open.
        RouterSingleton.Route(link);
        Host.Step(40);
        Assert.Equal([page], ShownTitles());
        Host.PressKey(Key.Escape);
        Host.Step(40);
        // A link that opened a page lies above Settings in the history. One that opened nothing
        // must not have added an entry, so a single Escape already leads to Home.
        Assert.Equal([page == "Settings" ? "Home" : "Settings"], ShownTitles());
    }

    [Fact]
    public void APageThatFailsToBuildKeepsTheCurrentPage()
    {
        RouterSingleton.PushUrl("settings/");
        Host.Step(40);
        _isBroken = true;
        RouterSingleton.PushUrl("lesson/");
        Host.Step(40);
        Assert.Equal(["Settings"], ShownTitles());
        Assert.Equal("settings/", RouterSingleton.CurrentUrl);
        // The second attempt must succeed, so a failed build may not be remembered.
        _isBroken = false;
        RouterSingleton.PushUrl("lesson/");
        Host.Step(40);
        Assert.Equal(["Lesson"], ShownTitles());
    }

    [Fact]
    public void ReplacingTheAddressAddsNoHistoryEntry()
    {
        RouterSingleton.PushUrl("settings/");
        // The new address takes the place of "settings/" in the history. Had it been added
        // instead, Escape would show Settings again and not Home.
        RouterSingleton.ReplaceCurrentUrl("settings/?sorted=true", route: false);
        Host.Step(40);
        Host.PressKey(Key.Escape);
        Host.Step(40);
        Assert.Equal(["Home"], ShownTitles());
    }

    /// <summary>The second click of a double click would otherwise press a button on the new page.</summary>
    [Fact]
    public void APageCanBeClickedAfterItsTransition()
    {
        RouterSingleton.PushUrl("settings/");
        Host.Step(40);
        RouterSingleton.PushUrl("settings/about/");
        // Five frames leave the transition unfinished, so the page exists but must not accept
        // clicks yet.
        Host.Step(5);
        var about = Host.Stage.Scenes.FindAll<PageView>().Single(static view => view.Entry.Title == "About");
        Assert.False(about.Interactive);
        Host.Step(40);
        Assert.True(about.Interactive);
    }

    [Fact]
    public void QuickPageChangesEndOnOnePage()
    {
        // The fixed seed repeats the same sequence in each run, so a failure can be reproduced.
        Random dice = new(3);
        for (var round = 0; round < 200; round++)
        {
            // The odds are 1/3 for Escape, 2/9 for a drag from the edge and 4/9 for a new address.
            if (dice.Next(3) == 0)
                Host.PressKey(Key.Escape);
            else if (dice.Next(3) == 0)
                Host.Drag(new(3, 400), new(dice.Next(400), 400), 1 + dice.Next(12));
            else
                RouterSingleton.PushUrl(Entries[dice.Next(Entries.Length)].Route + "/");
            // With 0 to 11 frames between actions, the next one often interrupts a transition.
            // About every fifth round waits 40 frames more and checks the result.
            Host.Step(dice.Next(12));
            if (dice.Next(5) > 0)
                continue;
            Host.Step(40);
            Assert.Equal([Entries.Single(e => e.Route + "/" == RouterSingleton.CurrentUrl).Title], ShownTitles());
        }
    }

    [Theory]
    [InlineData(200, "About")]
    [InlineData(230, "Settings")]
    public void ADragFromTheEdgeGoesBackBeyondAThreshold(float distance, string expected)
    {
        RouterSingleton.PushUrl("settings/");
        RouterSingleton.PushUrl("settings/about/?from=menu");
        Host.Step(40);
        // The finger moves on before the next frame, as on a slow machine.
        Host.Stage.Pointers.Post(new(PointerPhase.Pressed, new(2, 300)));
        // The finger starts at x = 2 and ends at distance + 2, so it travels exactly the distance.
        // For 200 it passes 12, 22 and so on to 192, and then reaches 202.
        for (var x = 12f; x < distance; x += 10)
            Host.MoveTo(new(x, 300));
        Host.MoveTo(new(distance + 2, 300));
        // The finger may pause during the gesture.
        Host.Step(60);
        var pages = _pages.Scene.GetAllBelow<PageView>()
            .ToDictionary(static view => view.Entry.Title, static view => view.Rect.Position.X);
        // Both pages move together, 412 units apart, and may trail the finger by at most 12 units.
        // No page is usable until the finger is lifted.
        Assert.Equal(412, pages["About"] - pages["Settings"], 3);
        Assert.InRange(pages["About"], distance - 12, distance);
        Assert.Empty(ShownTitles());
        Host.Release(new(distance + 2, 300));
        Host.Step(40);
        Assert.Equal([expected], ShownTitles());
        // The history holds home, settings and about. Going back removes the last, while a drag
        // that is too short keeps all three.
        Assert.Equal(expected == "About" ? 3 : 2, RouterSingleton.Bookmark.Count);
        Assert.Equal(0, _pages.CurrentView!.Rect.Position.X);
    }

    [Theory]
    [InlineData("tune/", "tune/")]
    [InlineData("tune/string.json", "settings/")]
    [InlineData("tune/?navigate_back=True", "settings/")]
    [InlineData("settings/?sorted=true", "settings/")]
    public void ADragFromTheEdgeLeavesAllButTabs(string url, string expected)
    {
        RouterSingleton.PushUrl("settings/");
        Host.Step(40);
        RouterSingleton.PushUrl(url);
        Host.Step(40);
        // The plain tab address "tune/" ignores the drag. A longer path or a query such as
        // "?navigate_back=True" makes the same page one that can be left.
        Host.Drag(new(3, 400), new(350, 400));
        Host.Step(40);
        Assert.Equal(expected, RouterSingleton.CurrentUrl);
    }

    [Fact]
    public void APageDraggedBackInReceivesItsAddressOnce()
    {
        RouterSingleton.PushUrl("tune/?string=2");
        Host.Step(40);
        var events = _pages.Scene.GetBelow<Listener>()!.Events;
        events.Clear();
        RouterSingleton.PushUrl("settings/");
        Host.Step(40);
        Host.Drag(new(3, 400), new(350, 400));
        // Opened has already run when the drag ends, and the frames in which the page settles must
        // not repeat it. Pushing the address again later does count as a new opening.
        Assert.Equal(["?string=2"], events);
        Host.Step(40);
        Assert.Equal(["Tune"], ShownTitles());
        Assert.Equal(["?string=2"], events);
        RouterSingleton.PushUrl("tune/?string=2");
        Assert.Equal(["?string=2", "?string=2"], events);
    }

    /// <summary>
    /// Writes both callbacks into one list, so that tests can compare their order as well as their
    /// number.
    /// </summary>
    private sealed class Listener : Behaviour, IPageOpened
    {
        public List<string> Events { get; } = [];

        /// <summary>
        /// For "tune/?string=2" the text is "?string=2", so the address arrives without the route
        /// of the page.
        /// </summary>
        public void Opened(Url address) => Events.Add($"{address}");

        protected override void WakeStep() => Events.Add("awake");
    }
}
