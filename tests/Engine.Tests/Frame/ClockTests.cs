/*
 * Checks the hours left until local midnight. At 00:30, 24.5 remain on the 25-hour day in autumn
 * and 22.5 on the 23-hour day in spring.
 */
namespace Engine.Tests;

public sealed class ClockTests : StageTest
{
    [Theory]
    [InlineData("2026-12-24T22:45:00Z", 6.25)]
    [InlineData("2026-11-01T04:30:00Z", 24.5)]
    [InlineData("2026-03-08T05:30:00Z", 22.5)]
    public void TheTimeUntilMidnightFollowsDaylightSaving(string now, double left)
    {
        (Host.Time.Zone, Host.Time.Start) =
            (TimeZoneInfo.FindSystemTimeZoneById("America/New_York"), DateTimeOffset.Parse(now));
        Assert.Equal(left, Host.Stage.Clock.TimeUntilMidnight.TotalHours, 0.01);
    }
}
