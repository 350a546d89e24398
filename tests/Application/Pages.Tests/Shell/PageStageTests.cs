using Tirro.Shell;

namespace Pages.Tests;

public sealed class PageStageTests : StageTest
{
    private static readonly PageEntry[] Entries =
    [
        new("home", "Home", static () => new("Home page")) { Icon = "home" },
        new("tune", "Tune", static () => new("Tuner page") { new Listener() }) { Icon = "tuner" },
        new("settings", "Settings", static () => new("Settings page")),
        new("settings/about", "About", static () => new("About page")),
        new("lesson", "Lesson", static () => _isBroken ? throw new FormatException("texts") : new("Lesson page")),
    ];

    private static bool _isBroken;

    private readonly PageNavigator _pages = new([.. Entries]);

    public PageStageTests()
    {
        Host.Stage.Scenes.Load("Main", _pages.Scene);
        RouterSingleton.SetHistory(["home/"], true);
        Host.Step(3);
    }

    private string[] Seen() =>
    [
        .. _pages.Scene.GetAllBelow<PageView>()
            .Where(static view => view is { Active: true, Visible: true, Interactive: true })
            .Select(static view => view.Entry.Title),
    ];

    [Fact]
    public void BackLeadsOverTheSamePagesAndHomeStays()
    {
        Assert.Equal(["Home"], Seen());
        foreach (var place in new[] { "tune/", "settings/", "settings/about/" })
        {
            RouterSingleton.PushUrl(place);
            Host.Step(40);
        }

        List<string> way = [.. Seen()];
        for (var i = 0; i < 4; i++)
        {
            Host.Key(Key.Escape);
            Host.Step(40);
            way.AddRange(Seen());
        }

        Assert.Equal(["About", "Settings", "Tune", "Home", "Home"], way);
    }

    [Fact]
    public void TheKeysEnterTheBarAtThePresentPageAndGoAlongIt()
    {
        RouterSingleton.PushUrl("tune/");
        Host.Step(40);
        List<string?> way = [];
        foreach (var key in new[] { Key.Tab, Key.Left })
        {
            Host.Key(key);
            way.Add((Host.Stage.Keys.Focused as Component)?.Name);
        }

        Host.Key(Key.Enter);
        Host.Step(40);
        Assert.Equal(["Tune", "Home"], way);
        Assert.Equal(["Home"], Seen());
    }

    [Fact]
    public void EscapeGivesTheWindowBackBeforeItLeadsBack()
    {
        RouterSingleton.PushUrl("tune/");
        RouterSingleton.PushUrl("settings/");
        Host.IsFullScreen = true;
        Host.Step(40);
        Host.Stage.Keys.Post(new(Key.Left, KeyModifiers.Alt));
        Host.Step(40);
        Assert.Equal((true, "tune/"), (Host.IsFullScreen, RouterSingleton.CurrentUrl));
        Host.Key(Key.Escape);
        Host.Step(40);
        Assert.Equal((false, "tune/"), (Host.IsFullScreen, RouterSingleton.CurrentUrl));
        Host.Key(Key.Escape);
        Host.Step(40);
        Assert.Equal("home/", RouterSingleton.CurrentUrl);
    }

    [Fact]
    public void APageThatWasBuiltWhileTheLearnerReadsWakesWhenItIsOpenedAndHearsItsAddressOnce()
    {
        Assert.Null(_pages.Scene.GetBelow<Listener>(withInactive: true));
        Host.Step(90);
        var page = _pages.Scene.GetBelow<Listener>(withInactive: true)!;
        Assert.Empty(page.Heard);
        RouterSingleton.PushUrl("tune/?string=2");
        Host.Step(40);
        Assert.Equal(["?string=2", "awake"], page.Heard);
    }

    [Theory]
    [InlineData("settings/about/?type=deeplink", "About")]
    [InlineData("Settings/about?type=deeplink", "About")]
    [InlineData("/tune", "Tune")]
    [InlineData("nowhere/at/all?x=%ZZ&&=", "Settings")]
    [InlineData("?", "Settings")]
    [InlineData("../../home", "Settings")]
    public void APageOpenedByALinkLeadsBackToWhereOneWas(string link, string page)
    {
        RouterSingleton.PushUrl("settings/");
        Host.Step(40);
        RouterSingleton.Route(link);
        Host.Step(40);
        Assert.Equal([page], Seen());
        Host.Key(Key.Escape);
        Host.Step(40);
        Assert.Equal([page == "Settings" ? "Home" : "Settings"], Seen());
    }

    [Fact]
    public void APageThatCannotBeBuiltLeavesTheOneBeforeItAlive()
    {
        RouterSingleton.PushUrl("settings/");
        Host.Step(40);
        _isBroken = true;
        RouterSingleton.PushUrl("lesson/");
        Host.Step(40);
        Assert.Equal(["Settings"], Seen());
        Assert.Equal("settings/", RouterSingleton.CurrentUrl);
        _isBroken = false;
        RouterSingleton.PushUrl("lesson/");
        Host.Step(40);
        Assert.Equal(["Lesson"], Seen());
    }

    [Fact]
    public void APageThatSpellsItsAddressAnewIsLeftAtOnce()
    {
        RouterSingleton.PushUrl("settings/");
        RouterSingleton.ReplaceCurrentUrl("settings/?sorted=true", route: false);
        Host.Step(40);
        Host.Key(Key.Escape);
        Host.Step(40);
        Assert.Equal(["Home"], Seen());
    }

    /// <summary>The second click of a double click would otherwise press a button on the new page.</summary>
    [Fact]
    public void APageCanBeUsedOnceItHasArrived()
    {
        RouterSingleton.PushUrl("settings/");
        Host.Step(40);
        RouterSingleton.PushUrl("settings/about/");
        Host.Step(5);
        var about = Host.Stage.Scenes.FindAll<PageView>().Single(static view => view.Entry.Title == "About");
        Assert.False(about.Interactive);
        Host.Step(40);
        Assert.True(about.Interactive);
    }

    [Fact]
    public void HoweverQuicklyOneChangesOnePageIsThere()
    {
        Random dice = new(3);
        for (var round = 0; round < 200; round++)
        {
            if (dice.Next(3) == 0)
                Host.Key(Key.Escape);
            else if (dice.Next(3) == 0)
                Host.Drag(new(3, 400), new(dice.Next(400), 400), 1 + dice.Next(12));
            else
                RouterSingleton.PushUrl(Entries[dice.Next(Entries.Length)].Route + "/");
            Host.Step(dice.Next(12));
            if (dice.Next(5) > 0)
                continue;
            Host.Step(40);
            Assert.Equal([Entries.Single(e => e.Route + "/" == RouterSingleton.CurrentUrl).Title], Seen());
        }
    }

    [Theory]
    [InlineData(200, "About")]
    [InlineData(230, "Settings")]
    public void AFingerDrawsThePageBeforeBackInOrLetsItGo(float way, string seen)
    {
        RouterSingleton.PushUrl("settings/");
        RouterSingleton.PushUrl("settings/about/?from=menu");
        Host.Step(40);
        // On a busy machine the finger has moved on before the next frame.
        Host.Stage.Pointers.Post(new(PointerPhase.Pressed, new(2, 300)));
        for (var x = 12f; x < way; x += 10)
            Host.MoveTo(new(x, 300));
        Host.MoveTo(new(way + 2, 300));
        // A hand may rest on the way for as long as it likes.
        Host.Step(60);
        var pages = _pages.Scene.GetAllBelow<PageView>()
            .ToDictionary(static view => view.Entry.Title, static view => view.Rect.Position.X);
        Assert.Equal(412, pages["About"] - pages["Settings"], 3);
        Assert.InRange(pages["About"], way - 12, way);
        Assert.Empty(Seen());
        Host.Release(new(way + 2, 300));
        Host.Step(40);
        Assert.Equal([seen], Seen());
        Assert.Equal(seen == "About" ? 3 : 2, RouterSingleton.Bookmark.Count);
        Assert.Equal(0, _pages.CurrentView!.Rect.Position.X);
    }

    [Fact]
    public void APageThatIsDrawnBackInHearsItsAddressOnceBeforeItIsSeen()
    {
        RouterSingleton.PushUrl("tune/?string=2");
        Host.Step(40);
        var heard = _pages.Scene.GetBelow<Listener>()!.Heard;
        heard.Clear();
        RouterSingleton.PushUrl("settings/");
        Host.Step(40);
        Host.Drag(new(3, 400), new(350, 400));
        Assert.Equal(["?string=2"], heard);
        Host.Step(40);
        Assert.Equal(["Tune"], Seen());
        Assert.Equal(["?string=2"], heard);
        RouterSingleton.PushUrl("tune/?string=2");
        Assert.Equal(["?string=2", "?string=2"], heard);
    }

    private sealed class Listener : Behaviour, IPageOpened
    {
        public List<string> Heard { get; } = [];

        public void Opened(Url address) => Heard.Add($"{address}");

        protected override void WakeStep() => Heard.Add("awake");
    }
}
