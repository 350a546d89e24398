/*
 * Checks the calculations behind streaks, daily counts, levels and the rules for progress, without
 * opening a page. The first tests set the clock and time zone of the host and pass in a map of
 * events built by EventAt and ToMap, because weeks and days are those of the learner's calendar
 * while events are stored in UTC. The last three work on rules given in the test and need no
 * clock.
 */
using System.Globalization;
using Tirro.Levels;
using Tirro.Model;
using Tirro.Shell;

namespace Learning.Tests;

/// <summary>Streaks by weeks and days of the learner's calendar.</summary>
public sealed class StreakTests : StageTest
{
    /// <summary>
    /// Takes a time without a zone as UTC and keeps the result in UTC, so the zone of the computer
    /// running the tests has no influence. The text 0001-01-01 becomes the default DateTime, which
    /// stands for a missing date.
    /// </summary>
    private static ProgressionEvent EventAt(string time) => new()
    {
        streakItem = true, Timestamp = DateTime.Parse(time, CultureInfo.InvariantCulture,
            DateTimeStyles.AssumeUniversal | DateTimeStyles.AdjustToUniversal),
    };

    /// <summary>
    /// Uses the position as the key, so "0" is the first event.
    /// </summary>
    private static IAssocable<string, ProgressionEvent> ToMap(IEnumerable<ProgressionEvent> played) =>
        played.Index().ToTrie(static done => $"{done.Index}", static done => done.Item);

    /// <summary>
    /// 15 May 2024 is a Wednesday. The first case has events in this week and the two before it,
    /// but none in the week of 21 April, so the one of 17 April is cut off and 3 remain. A week
    /// still without events doesn't end a streak, as the second case shows, but a whole missed week
    /// does, as in the third.
    /// </summary>
    [Theory]
    [InlineData("2024-05-15", 3, "2024-05-13", "2024-05-08", "2024-05-01", "2024-04-17")]
    [InlineData("2024-05-15", 1, "2024-05-08")]
    [InlineData("2024-05-15", 0, "2024-05-01")]
    // An event without a date doesn't count.
    [InlineData("2024-05-15", 1, "0001-01-01", "2024-05-08")]
    // A week that spans two years counts once.
    [InlineData("2025-01-08", 4, "2025-01-06", "2024-12-30", "2024-12-23", "2024-12-16")]
    [InlineData("2025-01-02", 1, "2024-12-30", "2025-01-01")]
    // The week of the same number in the year before doesn't count.
    [InlineData("2024-05-22", 1, "2024-05-20", "2023-05-17")]
    public void CountsConsecutiveWeeks(string today, int streak, params string[] played)
    {
        Host.Time.Start = DateTimeOffset.Parse(today + "T12:00Z", CultureInfo.InvariantCulture);
        Assert.Equal(streak, Progression.GetConsecutiveWeeks(ToMap(played.Select(EventAt))));
    }

    /// <summary>
    /// In Tokyo the 16th begins at 15:00 UTC on the 15th, so only the event of 16:00 counts. In New
    /// York it is still the evening of the 15th and both count. In Berlin the day began at 23:00
    /// UTC on 30 March, so 22:59 is out and 23:01 is in; going back 24 hours from its end would
    /// wrongly include both.
    /// </summary>
    [Theory]
    // In Tokyo it is already the next day.
    [InlineData("Asia/Tokyo", "2024-05-15T23:00Z", 1)]
    [InlineData("America/New_York", "2024-05-15T23:00Z", 2)]
    // This day has 23 hours.
    [InlineData("Europe/Berlin", "2024-03-31T21:59Z", 1)]
    public void CountsTheEventsOfTheLocalDay(string zone, string now, int today)
    {
        Host.Time.Zone = TimeZoneInfo.FindSystemTimeZoneById(zone);
        Host.Time.Start = DateTimeOffset.Parse(now, CultureInfo.InvariantCulture);
        ProgressionEvent[] played = [EventAt("2024-05-15T14:00Z"), EventAt("2024-05-15T16:00Z"), EventAt("2024-03-30T22:59Z"),
            EventAt("2024-03-30T23:01Z")];
        Assert.Equal(today, Progression.GetProgressionEventsForToday(ToMap(played)));
    }

    [Fact]
    public void TheCountFollowsNewEventsAndTheTimeZone()
    {
        Host.Time.Start = DateTimeOffset.Parse("2024-05-15T12:00Z", CultureInfo.InvariantCulture);
        var events = ToMap([EventAt("2024-05-15T09:00Z"), EventAt("2024-05-15T10:00Z")]);
        Assert.Equal(2, Progression.GetProgressionEventsForToday(events));
        // The map again holds two events, but both are now from the day before, so a count kept by
        // the size of the map would be wrong.
        events = events.Dissoc("0").Assoc("1", EventAt("2024-05-14T10:00Z")).Assoc("2", EventAt("2024-05-14T20:00Z"));
        Assert.Equal(0, Progression.GetProgressionEventsForToday(events));
        Host.Time.Zone = TimeZoneInfo.FindSystemTimeZoneById("Asia/Tokyo");
        // The map is the same and only the zone has changed. 20:00 UTC on the 14th is 05:00 on the
        // 15th in Tokyo, which is today there.
        Assert.Equal(1, Progression.GetProgressionEventsForToday(events));
    }

    [Fact]
    public void LevelsStopAtARuleWithoutExperience()
    {
        ProgressionScaling broken = new(ProgressionCategory.Chords, 50, 0, 100, 1);
        // A step that costs nothing would never use up the 500 points, so the level has to stop at
        // 2 instead of rising without end.
        Assert.Equal(2, broken.ProcessXp(1, 500, out _));
        ProgressionScaling scaling = new(ProgressionCategory.Chords, 50, 300, 100, 1);
        // Three levels cost 350 together, which leaves 150 of 500. Exactly 350 is enough for the
        // same level, with nothing left. The tuple is evaluated from left to right, so left is set
        // before it is read.
        Assert.Equal((4, 150), (scaling.ProcessXp(1, 500, out var left), left));
        Assert.Equal((4, 0), (scaling.ProcessXp(1, 350, out left), left));
    }

    [Fact]
    public void SkipsMilestonesOfUnknownCategories()
    {
        var rules = ProgressionMetaData.Read(JsonNode.Parse(
            """
            {"scaling": {"ukulele_level": {}}, "milestone_data": {"singing": {"3": "La"}, "songs": {"3": "Yes"}}}
            """));
        // The unknown category is passed over without an exception, and the known one after it is
        // still read.
        Assert.Equal(["Yes"], rules.MilestoneData.Values);
    }

    [Fact]
    public void SkipsRewardsForTheUkuleleLevel()
    {
        var rules = ProgressionMetaData.Read(JsonNode.Parse(
            """{"scaling": {"ukulele_level": {}}, "categories": {"ukulele_level": {"lesson": {}}}}"""));
        // The only reward for a lesson belongs to the ukulele level, so after skipping it no node
        // is found.
        Assert.Null(rules.FindNode(ProgressionSubtype.Lesson));
    }
}
