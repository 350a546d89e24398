/*
 * Checks the history of practised chords: its week numbers, its selection by song, its sums, its
 * JSON form and its loading on demand. Played supplies rounds with the chords C and F that differ
 * only in song and time.
 */
using Tirro.Model;

namespace Tirro.Tests;

public sealed class ChordHistoryTests
{
    private static readonly DateTime Day = new(2024, 1, 17, 12, 0, 0);

    /// <summary>
    /// The last days of December can belong to week 1 of the next year, and the first days of
    /// January to week 53 of the year before.
    /// </summary>
    [Theory]
    [InlineData(2024, 12, 31, 1)]
    [InlineData(2021, 1, 3, 53)]
    [InlineData(2021, 1, 4, 1)]
    public void WeeksStartOnMonday(int year, int month, int day, int week) =>
        Assert.Equal(week, ChordHistoryData.GetWeekOfYear(new(year, month, day)));

    [Fact]
    public void ReturnsTheLatestRoundsOfTheLastSong()
    {
        var rounds = Enumerable.Range(0, 7).Select(i => Played("river", Day.AddDays(i)));
        ChordHistoryData history = new() { HistoryDatapoints = [Played("hill", Day.AddDays(9)), .. rounds] };
        // The hill has the latest date but stands first in the list, so the last entry decides on
        // the river. Its days run from 17 to 23, and the newest five are returned in descending
        // order.
        Assert.Equal([23, 22, 21, 20, 19], history.GetHistory(5).Select(p => p.timeStamp.Day));
        Assert.Empty(new ChordHistoryData().GetHistory(5));
    }

    [Fact]
    public void AddsUpTheRepetitionsOfAChordByWeek()
    {
        ChordHistoryData history = new()
        {
            HistoryDatapoints =
            [
                Played("river", Day), Played("hill", Day.AddDays(7)), Played("hill", new(2023, 1, 18)),
            ],
        };
        // Weeks are added up across songs and years: 17 January 2024 and 18 January 2023 both fall
        // in week 3, which gives C 3 + 3 and F 1 + 1. The round seven days later is in week 4.
        Assert.Equal((6, 2, 0), (
            history.RepetitionsForChordWeek("C", 3), history.RepetitionsForChordWeek("F", 3),
            history.RepetitionsForChordWeek("G", 3)));
    }

    [Fact]
    public void SkipsAnInvalidResult()
    {
        var json = new ChordHistoryData
        {
            HistoryDatapoints = [Played("river", Day), Played("river", Day.AddDays(1))],
        }.Json;
        json["river"]["yesterday"] = JsonRecord.ToJson(Played("river", Day));
        json["hill"] = JsonNode.Object();
        json["hill"]["2024-01-20 12:00:00"] = "broken";
        ChordHistoryData read = new() { Json = json };
        // A key that is no date and a value that is no object are both passed over.
        Assert.Equal([18, 17], read.HistoryDatapoints.Select(p => p.timeStamp.Day));
        // The time is only in the key, and a percentage that is not a number is stored as 0.
        Assert.Equal(
            """{"songId":"river","labels":["C","F"],"repetitions":[3,1],"totalChords":[4,0],"percentages":[0.75,0.0]}""",
            json["river"]["2024-01-17 12:00:00"].ToJson());
    }

    /// <summary>Pages read the history on the main thread, which would freeze until the cloud answers.</summary>
    [Fact]
    public async Task ReadingDoesNotWaitForARetry()
    {
        using ManualResetEventSlim hasBegun = new();
        using ManualResetEventSlim hasRead = new();
        var attempts = 0;
        ChordHistoryData history = new();
        history.SetLazySource(() =>
        {
            // Null stands for a failed attempt, after which Prepare asks the source again.
            if (++attempts == 1)
                return null;
            hasBegun.Set();
            hasRead.Wait(TimeSpan.FromSeconds(10));
            return new ChordHistoryData { HistoryDatapoints = [Played("river", Day)] }.Json;
        });
        await history.Prepare();
        var retry = history.Prepare();
        // The source is now held back by hasRead, so the next line reads during the retry. A read
        // that waited would return the round after ten seconds and fail the check.
        hasBegun.Wait(TestContext.Current.CancellationToken);
        Assert.Empty(history.HistoryDatapoints);
        hasRead.Set();
        await retry;
        Assert.Single(history.HistoryDatapoints);
    }

    private static ChordHistoryDatapoint Played(string song, DateTime time) => new()
    {
        songId = song, timeStamp = time, labels = ["C", "F"], repetitions = [3, 1], totalChords = [4, 0],
        percentages = [0.75f, float.NaN],
    };
}
