/*
 * Loads a server with learners who have 40,000 progress events each, and reports its processor
 * time and the longest wait of an unrelated device for each step. The steps share one server and
 * build on each other: uploads come first, then full and repeated synchronization, then a pause, a
 * deletion and the scheduling of messages. Changing their order changes what the server holds at
 * each measurement. AbuseFigures continues with the same server and observer.
 */
using System.Globalization;
using Backend;

namespace Figures;

/// <summary>Measures how long others wait while learners synchronize years of progress. Goal: at most 100 ms, with any
/// amount of data and scheduled messages.</summary>
internal static class LargeProfileFigures
{
    private const int Days = 2000;
    private const int EventsOfADay = 20;
    /// <summary>
    /// Splits the 40,000 events of a learner into 500 calls, which UploadAsync sends without
    /// waiting for one another.
    /// </summary>
    private const int EventsOfACall = 80;
    private const int Tasks = 100;

    /// <summary>Arguments: [learners with five years of progress] [scheduled messages]</summary>
    public static async Task Print(string[] args)
    {
        var learners = Number(0, 5);
        var messages = Number(1, 5000);
        await using var server = await MeasuredServer.StartAsync();
        var all = await MeasuredServer.ConnectAsync(learners + 1);
        using var somebodyElse = await MeasuredServer.ConnectFromOtherAddressAsync();
        var learner = all[0];
        await server.MeasureAsync("five years come along", somebodyElse, () => UploadAsync(learner));
        // The remaining learners upload one after another and unmeasured; their data is needed
        // when all synchronize together.
        foreach (var other in all[1..^1])
            await UploadAsync(other);
        // Kept outside the lambda, because the next measurement continues from the last page that
        // this one reaches.
        CallData known = default;
        await server.MeasureAsync("who has them begins on another computer", somebodyElse, async () =>
            known = await SynchronizeAsync(learner));
        await server.MeasureAsync("and once more on the same one", somebodyElse, () => SynchronizeAsync(learner, known));
        // No known page is passed here, so each learner reads everything from the beginning. The
        // last device is left out, as it has no events.
        await server.MeasureAsync($"{learners} of them begin together", somebodyElse, () => Task.WhenAll(
            all[..^1].Select(static device => SynchronizeAsync(device))));
        await server.MeasureAsync("the daily copy, within 15 s", somebodyElse, static () => Task.Delay(15_000));
        await server.MeasureAsync("a new account is deleted", somebodyElse, () => all[^1].CallAsync(
            nameof(Accounts.DeleteAsync), null));
        foreach (var waiting in new[] { 0, messages })
        {
            // Adds to what is already scheduled: the round with 0 leaves the 100 messages of its
            // own measurement behind, and 5000 then takes 50 more batches.
            for (var i = 0; i < waiting; i += Tasks)
                await ScheduleAsync(learner);
            // Tasks is also the divisor of the processor time, so the figure applies to one
            // message rather than to the batch of 100.
            await server.MeasureAsync(
                $"a new message, where {waiting} wait", somebodyElse, () => ScheduleAsync(learner), Tasks);
        }

        all.ForEach(static device => device.Dispose());
        await AbuseFigures.PrintAsync(server, somebodyElse);

        // Falls back only for a missing argument; one that isn't an integer throws.
        int Number(int at, int usual) =>
            args.Length > at ? int.Parse(args[at], CultureInfo.InvariantCulture) : usual;
    }

    /// <summary>Creates a progress event in the application's format.</summary>
    private static Task UploadAsync(SimulatedDevice learner) => Task.WhenAll(
        from events in Enumerable.Range(0, Days * EventsOfADay).Chunk(EventsOfACall)
        select learner.CallAsync("default/add", CallData.CreateMap(
            ("path", $"{learner.OwnPath}/tirro/model/progression"),
            ("value", Tree.Normalise(
                events.ToDictionary(static i => $"{1_600_000_000_000 + i * 4_000_000L}", CreateEvent))))));

    /// <summary>Reads all changes, and returns the last page.</summary>
    private static async Task<CallData> SynchronizeAsync(SimulatedDevice learner, CallData known = default)
    {
        // Passes the position from each page to the next request. The end is recognized by the
        // presence of isLast, whatever its value.
        do
        {
            known = new(await learner.CallAsync("default/changes", CallData.CreateMap(
                ("path", learner.OwnPath), ("history", known["history"]), ("revision", known["revision"]),
                ("after", known["after"]))));
        }
        while (known["isLast"] is null);
        return known;
    }

    private static Dictionary<string, object> CreateEvent(int i) => new()
    {
        ["id"] = $"lesson-{i % 300}", ["progressionType"] = "Lesson", ["progressionSubtype"] = "Song",
        ["streakItem"] = i % 2 == 0, ["amount"] = i % 5, ["timestamp"] = "2026-12-24T10:00:00.0000000Z",
    };

    /// <summary>
    /// Completes when all 100 calls are answered, not when messages are sent: they are due in 2090.
    /// </summary>
    private static Task ScheduleAsync(SimulatedDevice learner) => Task.WhenAll(
        from _ in Enumerable.Range(0, Tasks)
        select learner.CallAsync("messaging_schedule", CallData.CreateMap(
            ("key", $"{learner.OwnPath}/waits"), ("expectedValue", "here"), ("tokenPath", $"{learner.OwnPath}/fcm_token"),
            ("timeToSend", "2090-01-01T16:00:00Z"),
            ("payload", CallData.CreateMap(
                ("notification", CallData.CreateMap(("body", "Good to see you. Where were we?"))))))));
}
