using Orvo.Remoting.Analytics;

namespace Orvo.Tests.Services;

public sealed class AnalyticsEventTests
{
    private enum Kind
    {
        SongPlay,
    }

    private class BaseEvent : ITypedEvent
    {
        public int Count = 3;
        public string? Missing = null;
    }

    [CarbonCopy("funnel")]
    private sealed class FunnelTestEvent : BaseEvent
    {
        [AppendToEventName("_v{0}")]
        public const int Version = 2;
        [AppendToEventName("_{0}")]
        public string FunnelId = "abc";
        public Kind EventKind = Kind.SongPlay;
        [Explode]
        public string Url = new('x', 250);
        [Mixin]
        public object More = new Mixed();
    }

    private sealed class Mixed
    {
        public TimeZoneInfo Zone = TimeZoneInfo.CreateCustomTimeZone("t", TimeSpan.FromHours(5.5), "t", "t");
    }

    private sealed class Target : IAnalytics
    {
        public List<(string Name, string Parameters)> Tracked { get; } = [];
        public void Track(string name, Dictionary<string, object?> parameters) =>
            Tracked.Add((name, string.Join(' ', parameters.Select(static parameter =>
                parameter.Value is string { Length: > 20 } text
                    ? $"{parameter.Key}:{text.Length}" : $"{parameter.Key}={parameter.Value}"))));
        public void View(string name) { }
        public void Subview(string name) { }
        public void SetSuperParameter(string name, object? value) { }
        public void SetProperty(string name, object? value) { }
    }

    [Fact]
    public void ConvertsATypedEventToItsNameAndParameters()
    {
        Target target = new();
        AnalyticsEvent.Send(target, new FunnelTestEvent());
        const string parameters = "funnel_id=abc event_kind=song_play url:100 url_1:100 url_2:50 zone=UTC+0530 count=3";
        Assert.Equal([("funnel_test_abc_v2", parameters), ("funnel", parameters)], target.Tracked);
    }
}
