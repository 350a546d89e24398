/*
 * Checks what analytics events hand to their target, using one that writes the calls down, and how
 * a range of invalid versions is written.
 */
using Orvo.Remoting.Analytics;

namespace Spare.Tests;

public sealed class AnalyticsEventTests
{
    private sealed class Target : IAnalytics
    {
        public List<(string Name, string Parameters)> Tracked { get; } = [];
        /// <summary>
        /// Writes parameters as key=value in their order. Texts of more than 20 characters are
        /// shown by length, as in "key:36", which keeps long values out of the comparison.
        /// </summary>
        public void Track(string name, Dictionary<string, object?> parameters) =>
            Tracked.Add((name, string.Join(' ', parameters.Select(static parameter =>
                parameter.Value is string { Length: > 20 } text
                    ? $"{parameter.Key}:{text.Length}" : $"{parameter.Key}={parameter.Value}"))));
        public void View(string name) { }
        public void Subview(string name) { }
        public void SetSuperParameter(string name, object? value) { }
        public void SetProperty(string name, object? value) { }
    }

    /// <summary>
    /// One funnel event is tracked twice, first as funnel_abc_3 with its id and stage, then as
    /// plain "funnel". The song event is tracked once.
    /// </summary>
    [Fact]
    public void SendsAFunnelUnderBothNames()
    {
        Target target = new();
        AnalyticsEvent.Send(target, new FunnelEvent { FunnelId = "abc", StageId = 3 });
        AnalyticsEvent.Send(target, new SelectSongEvent { SongId = "s" });
        Assert.Equal(["funnel_abc_3", "funnel", "select"], target.Tracked.Select(t => t.Name));
        Assert.StartsWith("song_id=s favorite=False tempo=0", target.Tracked[2].Parameters);
        Assert.Contains("event_category=activity", target.Tracked[2].Parameters);
    }

    /// <summary>
    /// Equal ends give one version, a start of 0.0.0 gives "&lt;" and the end, and other ranges
    /// give both.
    /// </summary>
    [Theory]
    [InlineData(1, 2, 3, 1, 2, 3, "1.2.3")]
    [InlineData(0, 0, 0, 1, 2, 3, "<1.2.3")]
    [InlineData(1, 0, 0, 1, 2, 3, "1.0.0-1.2.3")]
    public void FormatsTheRangeOfInvalidVersions(int a, int b, int c, int d, int e, int f, string text) =>
        Assert.Equal(text, new InvalidInAttribute(a, b, c, d, e, f, "").ToString());
}
