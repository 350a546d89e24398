using Modules.Init;
using Orvo.Remoting.Analytics;

namespace Tirro.Tests.Services;

public sealed class AnalyticsMultiplexerTests : StageTest
{
    /// <summary>Sends events of its own as soon as it receives one.</summary>
    private sealed class ReportingService(IAnalytics analytics) : IAnalyticsService
    {
        public List<string> Events { get; } = [];

        public void Track(string name, Dictionary<string, object?> parameters, DateTime timestamp)
        {
            Events.Add(name);
            if (Events.Count == 1)
                analytics.View("ready");
        }

        public void View(string name, DateTime timestamp) => Events.Add(name);

        public void Subview(string name, DateTime timestamp) { }

        public void SetSuperParameter(string name, object? value, DateTime timestamp) { }

        public void SetProperty(string name, object? value, DateTime timestamp) { }

        public void OnUserIdentityChanged(IUserIdentity? identity) { }
    }

    [Fact]
    public void DeliversBufferedAndNewEventsInOrder()
    {
        AnalyticsBufferingMultiplexer analytics = new();
        Promise<IAnalyticsService?> late = new(), later = new();
        analytics.Begin(new AuthenticatedUser(), [late, later]);
        analytics.Track("start", []);
        analytics.Track("song", []);
        ReportingService service = new(analytics);
        late.Resolve(service);
        analytics.Track("end", []);
        Assert.Equal(["start", "song", "ready", "end"], service.Events);
    }

    [Theory]
    [InlineData("play/?q=songs%20for%20Zo%c3%ab", "play/?q=songs%20for%20***")]
    [InlineData("play/?q=zo\u00eb.b%40exa&tag=jo", "play/?q=***&tag=***")]
    [InlineData("Zo\u00eb Jo's list; enjoy, Joan", "*** ***'s list; enjoy, Joan")]
    [InlineData("account/reset?code=47&day=1", "account/reset?code=***&day=1")]
    public void RemovesPersonalData(string text, string expected)
    {
        AuthenticatedUser user = new() { Value = new UserIdentity { DisplayName = "Zo\u00eb Jo" } };
        new AnalyticsBufferingMultiplexer().Begin(user, []);
        Assert.Equal(expected, PrivacyFilter.Redact(text));
        // Even a long word is processed in linear time.
        Assert.Equal(500_000, PrivacyFilter.Redact(new string('x', 500_000)).Length);
    }
}
