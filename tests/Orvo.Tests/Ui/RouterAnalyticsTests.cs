/*
 * Checks which analytics events come from page navigation, visits to the browser and event
 * addresses. A recording target is installed for each test and turns events into short text lines,
 * which TakeEvents hands over and clears. Time moves just when a test advances the host's clock,
 * so durations are exact enough to compare.
 */
using Orvo.Remoting.Analytics;
using Tirro.Shell;

namespace Orvo.Tests.Ui;

public sealed class RouterAnalyticsTests : StageTest
{
    private readonly Target _target = new();

    private sealed class Target : IAnalytics
    {
        /// <summary>
        /// The array's order, not the dictionary's, decides the order in the text; a parameter that
        /// isn't listed here is left out.
        /// </summary>
        private static readonly string[] Shown =
            ["activity_subtype", "activity_details", "activity_duration", "url", "previous_url", "x", "flag"];

        public List<string> Events { get; } = [];

        public void Track(string name, Dictionary<string, object?> parameters) => Events.Add(string.Join(' ',
            [name, .. Shown.Where(parameters.ContainsKey).Select(key => $"{key}={parameters[key]}")]));

        public void View(string name) => Events.Add($"view {name}");

        public void Subview(string name) { }

        public void SetSuperParameter(string name, object? value) { }

        public void SetProperty(string name, object? value) { }
    }

    public RouterAnalyticsTests()
    {
        Analytics.SetTarget(_target);
    }

    private string[] TakeEvents()
    {
        // Copied before the list is cleared, as the result would otherwise be emptied too.
        string[] heard = [.. _target.Events];
        _target.Events.Clear();
        return heard;
    }

    [Fact]
    public void ReportsThePathSegmentsEnteredAndLeft()
    {
        RouterAnalytics analytics = new() { SendViewAnalytics = true };
        Show(new SceneObject("Analytics") { analytics });
        analytics.OnNavigateToUrl("home/");
        // Drops the events of the first page, so that the assertion sees just the second
        // navigation.
        TakeEvents();
        Host.Time.Advance(TimeSpan.FromSeconds(5));
        RouterSingleton.SetHistory(["Play/list/?a=1&b=x&a=2", "home/"], false);
        analytics.OnNavigateToUrl("Play/list/?a=1&b=x&a=2");
        // A repeated parameter becomes a list and a single one stays a string.
        const string Details = """activity_details={"a":["1","2"],"b":"x"}""";
        // Each path segment is entered on its own, in lower case and from the outside in: "play",
        // then "play/list". "home" is left after the 5 seconds advanced above.
        Assert.Equal(
            [
                "view Play/list/?a=1&b=x&a=2",
                $"select activity_subtype=play/list/ {Details} url=Play/list/?a=1&b=x&a=2 previous_url=home/",
                "exit activity_subtype=home activity_duration=5",
                $"enter activity_subtype=play {Details} url=play/list previous_url=home",
                $"enter activity_subtype=play/list {Details} url=play/list previous_url=home",
            ],
            TakeEvents());
        Host.Pause();
        Host.Time.Advance(TimeSpan.FromMinutes(1));
        Host.Resume();
        Host.Time.Advance(TimeSpan.FromSeconds(2));
        analytics.OnNavigateToUrl("play/");
        // The minute spent paused isn't counted, so the duration is 2 and not 62 seconds. "play"
        // is still on the path, and the last event is the exit of "play/list".
        Assert.StartsWith("exit activity_subtype=play/list activity_duration=2.0", TakeEvents()[^1]);
    }

    [Fact]
    public void ReportsTheTimeSpentInTheBrowser()
    {
        ExternalUrlHandler handler = new();
        Show(new SceneObject("Web") { handler });
        handler.OpenUrl("file:///etc/passwd");
        Assert.Empty(TakeEvents());
        handler.OpenUrl("https://example.org/");
        Assert.Equal(["https://example.org/"], Host.OpenedUrls);
        Assert.Equal(["enter activity_subtype=https://example.org/"], TakeEvents());
        Host.Pause();
        Host.Step();
        Host.Time.Advance(TimeSpan.FromSeconds(30));
        // The second Resume has no matching pause and must not report another exit.
        for (var i = 0; i < 2; i++)
        {
            Host.Resume();
            Host.Step();
        }

        Assert.StartsWith(
            "exit activity_subtype=https://example.org/ activity_duration=30", Assert.Single(TakeEvents()));
    }

    [Fact]
    public void ReportsOnlyAllowedEvents()
    {
        AnalyticsEventRouter router = new() { ValidEventRegex = ["^button_"] };
        Show(new SceneObject("event") { router });
        Assert.True(router.Route("button_tap?x=1&x=2&flag", null).IsResolved);
        // Repeated values are joined with a comma, and a parameter without a value is sent as
        // True.
        Assert.Equal(["button_tap x=1,2 flag=True"], TakeEvents());
        // A refused event comes back as a rejected promise instead of an exception, and nothing
        // reaches the target.
        var refused = router.Route("purchase?x=1", null);
        Assert.Equal("Event purchase?x=1 does not match any validation pattern", refused.Error?.Message);
        Assert.Empty(TakeEvents());
    }
}
