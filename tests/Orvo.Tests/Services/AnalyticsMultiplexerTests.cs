using Modules.Init;
using Orvo.Remoting.Analytics;

namespace Tirro.Tests.Services;

public sealed class AnalyticsMultiplexerTests : StageTest
{
    /// Tells of itself as soon as it hears anything.
    private sealed class Talkative(IAnalytics analytics) : IAnalyticsService
    {
        public List<string> Heard { get; } = [];

        public void Track(string name, Dictionary<string, object?> parameters, DateTime timestamp)
        {
            Heard.Add(name);
            if (Heard.Count == 1)
                analytics.View("ready");
        }

        public void View(string name, DateTime timestamp) => Heard.Add(name);

        public void Subview(string name, DateTime timestamp) { }

        public void SetSuperParameter(string name, object? value, DateTime timestamp) { }

        public void SetProperty(string name, object? value, DateTime timestamp) { }

        public void OnUserIdentityChanged(IUserIdentity? identity) { }
    }

    [Fact]
    public void AServiceThatReportsWhileItCatchesUpHearsEverythingInOrder()
    {
        AnalyticsBufferingMultiplexer analytics = new();
        Promise<IAnalyticsService?> late = new(), later = new();
        analytics.Begin(new AuthenticatedUser(), [late, later]);
        analytics.Track("start", []);
        analytics.Track("song", []);
        Talkative service = new(analytics);
        late.Resolve(service);
        analytics.Track("end", []);
        Assert.Equal(["start", "song", "ready", "end"], service.Heard);
    }
}
