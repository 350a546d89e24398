/*
 * Checks calculations on chord results that need no stage: the advice on what to practise, the
 * shares per week, and the word for a trend. The histories are built by hand, and the current time
 * and the time zone are passed in, so the results don't depend on the day of the test. Weeks begin
 * on Monday, and the latest one comes last.
 */
using Tirro.Model;
using Tirro.PlayAlong;

namespace Playing.Tests;

public sealed class ChordResultTests
{
    /// <summary>
    /// A Wednesday, so two days ago is Monday of the same week, and three days ago is Sunday of the
    /// week before.
    /// </summary>
    private static readonly DateTime Now = new(2027, 1, 6, 12, 0, 0, DateTimeKind.Utc);

    /// <summary>
    /// The chord stands second, after an "X" that was missed, so a result read from the wrong index
    /// would differ.
    /// </summary>
    private static ChordHistoryDatapoint Played(int daysAgo, string chord, int heard, int due) => new()
    {
        songId = "1", labels = ["X", chord], repetitions = [0, heard], totalChords = [1, due],
        timeStamp = Now.AddDays(-daysAgo),
    };

    /// <summary>If all chords were missed alike, the learner may have paused, and no chord is named as the weak one. A
    /// single miss may be chance.</summary>
    [Theory]
    [InlineData(6, 6, 10, "A minute of F to C changes will help.")]
    [InlineData(10, 6, 10, "F is nearly there. A minute of C to F changes would settle it.")]
    [InlineData(10, 2, 10, "F needs a little more time. A minute of C to F changes will help.")]
    [InlineData(10, 9, 10, null)]
    [InlineData(4, 3, 4, null)]
    public void SuggestsPracticeForTheChordThatIsBehind(int heardC, int heardF, int due, string? text)
    {
        ChordHistoryDatapoint played = new()
        {
            labels = ["C", "F"], repetitions = [heardC, heardF], totalChords = [due, due],
            percentages = [(float)heardC / due, (float)heardF / due],
        };
        Assert.Equal(text, ChordAdvice.SuggestPractice(played, ["C", "F", "C", "F"])?.Text);
    }

    [Fact]
    public void SuggestsPracticeAlthoughARareChordWasMissedOnce()
    {
        // E7 has the lowest share, 0 of 1, but that is a single miss. F with 2 of 10 is named
        // instead.
        ChordHistoryDatapoint played = new()
        {
            labels = ["C", "F", "E7"], repetitions = [10, 2, 0], totalChords = [10, 10, 1], percentages = [1, 0.2f, 0],
        };
        Assert.Equal(
            "F needs a little more time. A minute of C to F changes will help.",
            ChordAdvice.SuggestPractice(played, ["C", "F", "C", "F", "E7"])?.Text);
    }

    [Fact]
    public void CombinesTheResultsOfEachWeek()
    {
        ChordHistoryData history = new()
        {
            HistoryDatapoints =
            [
                Played(0, "C", 3, 4), Played(2, "C", 1, 4), Played(3, "C", 4, 4), Played(14, "G", 1, 1),
                // The same week of another year.
                Played(364, "C", 4, 4),
            ],
        };
        // This week has 3 + 1 of 4 + 4 chords, which is 0.5, and the week before 4 of 4. G doesn't
        // count for C, so its week stays null like those without any result.
        Assert.Equal(
            [null, null, null, 1f, 0.5f], ChordResultDetail.Of(history, "C", Now, TimeZoneInfo.Utc).Weeks);
    }

    [Fact]
    public void WeeksFollowTheLocalTimeZone()
    {
        // It is Sunday evening there, and already Monday in UTC.
        ChordHistoryData history = new() { HistoryDatapoints = [Played(2, "C", 1, 1)] };
        // Monday 12:00 in UTC is Sunday 22:00 at 14 hours less, which belongs to the last week but
        // one.
        var hawaii = TimeZoneInfo.CreateCustomTimeZone("Hawaii", TimeSpan.FromHours(-14), null, null);
        Assert.Equal(1f, ChordResultDetail.Of(history, "C", Now, hawaii).Weeks[^2]);
    }

    /// <summary>
    /// The last share is the latest. 0.6 after 0.4 is the best so far, but after 0.7 and 0.4 it
    /// merely climbs. A rise of 0.02 counts as steady, and 0.93 is still on form although it fell
    /// from 1.
    /// </summary>
    [Theory]
    [InlineData("Not heard yet")]
    [InlineData("Not heard yet", 0f)]
    [InlineData("A start", 0.4f)]
    [InlineData("Best week", 0.4f, 0.6f)]
    [InlineData("Climbing", 0.7f, 0.4f, 0.6f)]
    [InlineData("Steady", 0.6f, 0.62f)]
    [InlineData("Needs a visit", 0.8f, 0.6f)]
    [InlineData("On form", 1f, 0.93f)]
    public void DescribesTheTrendOfAChord(string word, params float[] shares) =>
        Assert.Equal(word, ChordResultCardWeekly.DescribeTrend(shares));
}
