using System.Net.Http.Json;
using Backend;

namespace Figures;

/// <summary>Measures how long other devices wait while a malicious one makes expensive calls, or reads slowly. Goal: at
/// most 50 ms.</summary>
internal static class AbuseFigures
{
    /// <summary>Close to the maximum of one call.</summary>
    private const int Values = 3900;

    public static async Task PrintAsync(MeasuredServer server, SimulatedDevice somebodyElse)
    {
        var all = await MeasuredServer.ConnectAsync(70);
        var stranger = all[0];
        var heap = Tree.Normalise(
            Enumerable.Range(0, Values).ToDictionary(static i => $"{i}", static _ => (object?)1L))!;
        await Measure("writes as much as a call may", () => stranger.WriteAsync($"{stranger.OwnPath}/heap", heap));
        await Measure("reads a page of it", () => stranger.CallAsync(
            "default/page", CallData.CreateMap(("path", $"{stranger.OwnPath}/heap"))));
        await Measure("listens to it", () => stranger.ListenAsync($"{stranger.OwnPath}/heap"));
        for (var i = 0; i < 10; i++)
            await stranger.WriteAsync($"{stranger.OwnPath}/heaps/{i}", heap);
        await Measure("takes ten times as much away", () => stranger.WriteAsync($"{stranger.OwnPath}/heaps", null));
        await Measure("writes below a very long name", () => IgnoreErrorAsync(
            stranger.WriteAsync($"{stranger.OwnPath}/{new string('n', 10_000)}", heap)));

        await stranger.WriteAsync("heap", heap);
        await Measure("has 200 checks made of everybody's nodes", () => ScheduleChecksAsync(stranger));
        for (var i = 0; i < 100; i++)
            await stranger.ListenAsync($"heap/{i}");
        await Measure("listens to 100 of them, and signs in anew", () => stranger.CallAsync(
            nameof(Accounts.SignInAnonymouslyAsync), null));

        using HttpClient web = new() { BaseAddress = new(MeasuredServer.Address) };
        var query = $"{{{string.Join(' ', Enumerable.Range(0, 200).Select(static i => $"a{i}:products"))}}}";
        await Measure("asks the shop for everything, 50 times", () => Task.WhenAll(
            from _ in Enumerable.Range(0, 50)
            select web.PostAsync("web/shop.tirro.example/", new StringContent(query))));
        var token = await stranger.CallAsync(nameof(Accounts.GetTokenAsync), null) as string;
        var events = Enumerable.Repeat(
            new Dictionary<string, string> { ["event"] = """tuning_settings{"tuning_type":"Baritone"}""" }, 1000);
        await Measure("tells of 1,000 events at once", () => web.PostAsJsonAsync(
            "web/flows.tirro.example/trigger?app-id=tirro", new { token, triggers = events }));
        await Measure("guesses a password, with ten devices", () => Task.WhenAll(
            from device in all.Take(10)
            select IgnoreErrorAsync(device.CallAsync(
                nameof(Accounts.SignInAsync),
                CallData.CreateMap(("email", "noa@example.org"), ("password", "a guess"))))));

        await Measure("says only half of what they want to, 60 times", () => Task.WhenAll(
            all.TakeLast(60).Select(static device => device.SendIncompleteMessageAsync(60_000).AsTask())));
        await Measure("takes no answers, within 5 s", async () =>
        {
            stranger.HasStoppedReading = true;
            for (var i = 0; i < 400; i++)
            {
                stranger.CallAsync(
                    "default/page", CallData.CreateMap(("path", $"{stranger.OwnPath}/heap"))).LogErrors();
            }

            await Task.Delay(5000);
        });
        all.ForEach(static device => device.Dispose());

        Task Measure(string what, Func<Task> action) => server.MeasureAsync($"a stranger {what}", somebodyElse, action);
    }

    /// <summary>Schedules tasks with expensive conditions, and waits until they are due.</summary>
    private static async Task ScheduleChecksAsync(SimulatedDevice stranger)
    {
        var check = CallData.CreateMap(("db-url", "https://data.tirro.example/heap"), ("expected", 1L));
        for (var i = 0; i < 10; i++)
        {
            await stranger.WriteAsync($"queue-v1/{Guid.NewGuid()}", CallData.CreateMap(
                ("uid", stranger.OwnPath.Split('/')[^1]), ("date", DateTimeOffset.UtcNow.AddSeconds(1).ToString("O")),
                ("workflow", "https://workflows.tirro.example/x"),
                ("checks", Enumerable.Repeat<object?>(check, 20).ToList())));
        }

        await Task.Delay(3000);
    }

    /// <summary>Completes even if the server refuses the call.</summary>
    private static async Task IgnoreErrorAsync(Task call) =>
        await call.ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing);
}
