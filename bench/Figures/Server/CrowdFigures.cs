/*
 * Times how long one uninvolved device waits while the same server handles learners with 40,000
 * events each. Print connects the learners and one extra account, then goes through steps whose
 * order matters: events must be uploaded before they are read, and the page that the first read
 * returns is where the second one starts. Finally, the same server and somebodyElse go on to
 * StrangerFigures.
 */
using System.Globalization;
using Backend;

namespace Figures;

/// <summary>What others have to wait for on a server that learners with years behind them share. Goal: nobody waits for
/// more than 100 ms, however much the server keeps and however many messages wait there.</summary>
internal static class CrowdFigures
{
    /// <summary>
    /// 2000 days of 20 events make 40,000 events for a learner, which BringAsync sends as 100
    /// simultaneous calls of 400.
    /// </summary>
    private const int Days = 2000;
    private const int EventsOfADay = 20;
    private const int EventsOfACall = 400;
    private const int Tasks = 100;

    /// <summary>[learners with five years behind them] [messages that wait]</summary>
    public static async Task Print(string[] args)
    {
        var learners = Number(0, 5);
        var messages = Number(1, 5000);
        await using var server = await MeasuredServer.StartAsync();
        // The additional last device gets no events and is there to be deleted, so the ranges
        // below stop at ^1. With 5 learners, devices 0 to 4 hold events and 5 is the new account.
        var all = await MeasuredServer.ConnectAsync(learners + 1);
        using var somebodyElse = await MeasuredServer.ConnectElsewhereAsync();
        var learner = all[0];
        await server.MeasureAsync("five years come along", somebodyElse, () => BringAsync(learner));
        foreach (var other in all[1..^1])
            await BringAsync(other);
        CallData known = default;
        await server.MeasureAsync("who has them begins on another computer", somebodyElse, async () =>
            known = await BeginAsync(learner));
        await server.MeasureAsync("and once more on the same one", somebodyElse, () => BeginAsync(learner, known));
        await server.MeasureAsync($"{learners} of them begin together", somebodyElse, () => Task.WhenAll(
            all[..^1].Select(static device => BeginAsync(device))));
        // The action only waits. It keeps somebodyElse asking for 15 s, so that work the server
        // begins by itself can show.
        await server.MeasureAsync("the daily copy, within 15 s", somebodyElse, static () => Task.Delay(15_000));
        await server.MeasureAsync("a new account is deleted", somebodyElse, () => all[^1].AskAsync(
            nameof(Accounts.DeleteAsync), null));
        foreach (var waiting in new[] { 0, messages })
        {
            // Sends whole batches: 250 would become three of them, thus 300 messages, and 0 sends
            // none.
            for (var i = 0; i < waiting; i += Tasks)
                await ScheduleAsync(learner);
            await server.MeasureAsync(
                $"a new message, where {waiting} wait", somebodyElse, () => ScheduleAsync(learner), Tasks);
        }

        all.ForEach(static device => device.Dispose());
        await StrangerFigures.PrintAsync(server, somebodyElse);

        int Number(int at, int usual) =>
            args.Length > at ? int.Parse(args[at], CultureInfo.InvariantCulture) : usual;
    }

    /// <summary>Events as the application keeps them.</summary>
    private static Task BringAsync(LightDevice learner) => Task.WhenAll(
        from events in Enumerable.Range(0, Days * EventsOfADay).Chunk(EventsOfACall)
        select learner.AskAsync("default/add", CallData.MapOf(
            ("path", $"{learner.Own}/tirro/model/progression"),
            ("value", Tree.Normalise(
                events.ToDictionary(static i => $"{1_600_000_000_000 + i * 4_000_000L}", EventOf))))));

    /// <summary>Asks for all that is new, and returns the last page.</summary>
    private static async Task<CallData> BeginAsync(LightDevice learner, CallData known = default)
    {
        // Each answer supplies the history, revision and after of the next request, until a page
        // has isLast. At least one request is sent, even if known is a last page already.
        do
        {
            known = new(await learner.AskAsync("default/changes", CallData.MapOf(
                ("path", learner.Own), ("history", known["history"]), ("revision", known["revision"]),
                ("after", known["after"]))));
        }
        while (known["isLast"] is null);
        return known;
    }

    /// <summary>
    /// Ids repeat after 300 events: event 301 has lesson-1, no streak item and an amount of 1.
    /// </summary>
    private static Dictionary<string, object> EventOf(int i) => new()
    {
        ["id"] = $"lesson-{i % 300}", ["progressionType"] = "Lesson", ["progressionSubtype"] = "Song",
        ["streakItem"] = i % 2 == 0, ["amount"] = i % 5, ["timestamp"] = "2026-12-24T10:00:00.0000000Z",
    };

    /// <summary>
    /// All calls share one key, and the time in 2090 keeps their messages from becoming due during
    /// the run.
    /// </summary>
    private static Task ScheduleAsync(LightDevice learner) => Task.WhenAll(
        from _ in Enumerable.Range(0, Tasks)
        select learner.AskAsync("messaging_schedule", CallData.MapOf(
            ("key", $"{learner.Own}/waits"), ("expectedValue", "here"), ("tokenPath", $"{learner.Own}/fcm_token"),
            ("timeToSend", "2090-01-01T16:00:00Z"),
            ("payload", CallData.MapOf(("notification", CallData.MapOf(("body", "Good to see you. Where were we?"))))))));
}
