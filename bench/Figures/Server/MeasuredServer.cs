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

    /// <summary>The processor time that the server has used since its start.</summary>
    public TimeSpan ProcessorTime
    {
        get
        {
            _process.Refresh();
            return _process.TotalProcessorTime;
        }
    }

    public static async Task<MeasuredServer> StartAsync()
    {
        MeasuredServer server = new();
        await Task.Delay(2000);
        return server;
    }

    /// <summary>Connects devices with the same IP address, and signs them in.</summary>
    public static async Task<List<SimulatedDevice>> ConnectAsync(int devices, string place = "127.0.0.1")
    {
        List<SimulatedDevice> all =
            [.. Enumerable.Range(0, devices).Select(_ => new SimulatedDevice(new($"ws://{place}:{Port}")))];
        foreach (var group in all.Chunk(50))
            await Task.WhenAll(group.Select(static device => device.ConnectAsync(listeners: 0)));
        return all;
    }

    /// <summary>Connects a device with another IP address, which must be served in turn.</summary>
    public static async Task<SimulatedDevice> ConnectFromOtherAddressAsync() => (await ConnectAsync(1, "[::1]"))[0];

    /// <summary>Measures the server's processor time for an action, and the longest response time of another device in
    /// the meantime.</summary>
    public async Task MeasureAsync(string what, SimulatedDevice somebodyElse, Func<Task> action, int times = 1)
    {
        var busy = ProcessorTime;
        var work = action();
        TimeSpan longest = default;
        do
        {
            var start = Stopwatch.GetTimestamp();
            await somebodyElse.CallAsync("default/read", CallData.CreateMap(("path", somebodyElse.OwnPath + "/line")));
            var waited = Stopwatch.GetElapsedTime(start);
            longest = waited > longest ? waited : longest;
            await Task.WhenAny(work, Task.Delay(2));
        }
        while (!work.IsCompleted);
        await work;
        Console.WriteLine(
            $"{what,-44}{(ProcessorTime - busy).TotalMilliseconds / times,9:F1} ms of processor, " +
            $"others wait {longest.TotalMilliseconds,7:F0} ms");
    }

    public async ValueTask DisposeAsync()
    {
        _process.Kill();
        await _process.WaitForExitAsync();
        _process.Dispose();
        Directory.Delete(_folder, recursive: true);
    }
}
