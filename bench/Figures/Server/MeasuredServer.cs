using System.Diagnostics;
using Backend;

namespace Figures;

/// <summary>A server in a process and a folder of its own.</summary>
internal sealed class MeasuredServer : IAsyncDisposable
{
    public const string OperatorKey = "figures";
    private const int Port = 7431;

    public static readonly string Address = $"http://localhost:{Port}";

    private readonly string _folder = Directory.CreateTempSubdirectory("server").FullName;
    private readonly Process _process;

    private MeasuredServer() => _process = Process.Start(
        Path.Combine(AppContext.BaseDirectory, "CloudServer"),
        [
            "--urls", $"http://localhost:{Port}", "--Cloud:Folder", _folder, "--Cloud:OperatorKey", OperatorKey,
            // Decades are written here in a minute.
            "--Cloud:DailyMegabytes", "5000",
        ]);

    public static async Task<MeasuredServer> StartAsync()
    {
        MeasuredServer server = new();
        await Task.Delay(2000);
        return server;
    }

    /// <summary>Devices that are signed in, all at one place.</summary>
    public static async Task<List<LightDevice>> ConnectAsync(int devices, string place = "127.0.0.1")
    {
        List<LightDevice> all =
            [.. Enumerable.Range(0, devices).Select(_ => new LightDevice(new($"ws://{place}:{Port}")))];
        foreach (var group in all.Chunk(50))
            await Task.WhenAll(group.Select(static device => device.ConnectAsync(listeners: 0)));
        return all;
    }

    /// <summary>Somebody at another place, whose turn comes whatever is asked here.</summary>
    public static async Task<LightDevice> ConnectElsewhereAsync() => (await ConnectAsync(1, "[::1]"))[0];

    /// <summary>What something costs the server's processor, and the longest that somebody else waits for one line
    /// meanwhile.</summary>
    public async Task MeasureAsync(string what, LightDevice somebodyElse, Func<Task> action, int times = 1)
    {
        var busy = Busy;
        var work = action();
        TimeSpan longest = default;
        do
        {
            var start = Stopwatch.GetTimestamp();
            await somebodyElse.AskAsync("default/read", CallData.MapOf(("path", somebodyElse.Own + "/line")));
            var waited = Stopwatch.GetElapsedTime(start);
            longest = waited > longest ? waited : longest;
            await Task.WhenAny(work, Task.Delay(2));
        }
        while (!work.IsCompleted);
        await work;
        Console.WriteLine(
            $"{what,-44}{(Busy - busy).TotalMilliseconds / times,9:F1} ms of processor, " +
            $"others wait {longest.TotalMilliseconds,7:F0} ms");
    }

    public async ValueTask DisposeAsync()
    {
        _process.Kill();
        await _process.WaitForExitAsync();
        _process.Dispose();
        Directory.Delete(_folder, recursive: true);
    }

    private TimeSpan Busy
    {
        get
        {
            _process.Refresh();
            return _process.TotalProcessorTime;
        }
    }
}
