/*
 * Puts a server process under a steady load of writes from many devices, and prints response
 * times, processor use and memory. Print starts the server, signs the devices in and runs the same
 * load twice, so that growth between the two shows. With a PostgreSQL connection string, it also
 * starts a second server on the same database and times how long a change takes to be heard there.
 * The local functions share the server process, the folder and the devices.
 */
using System.Diagnostics;
using System.Globalization;

namespace Figures;

/// <summary>Measures response times with thousands of connected devices. Goals for 2,000 devices and 500 writes per
/// second on eight cores: a median below 10 ms, 99 % below 50 ms, and constant memory use.</summary>
internal static class ServerFigures
{
    private const int Port = 7421;

    /// <summary>Arguments: [devices] [writes per second] [seconds] [PostgreSQL connection string]</summary>
    public static async Task Print(string[] args)
    {
        var devices = Number(0, 2000);
        var rate = Number(1, 500);
        var seconds = Number(2, 30);
        var folder = Directory.CreateTempSubdirectory("server").FullName;
        var postgres = args.ElementAtOrDefault(3);
        using var server = Start(Port);
        List<SimulatedDevice> all = [.. Enumerable.Range(0, devices).Select(static _ => new SimulatedDevice(AddressOf(Port)))];
        try
        {
            // Gives the server process time to start, before devices connect.
            await Task.Delay(2000);
            PrintMemory("empty");
            var watch = Stopwatch.StartNew();
            // Signs in 50 devices at a time, so the time printed is for groups and not for one big
            // rush.
            foreach (var group in all.Chunk(50))
                await Task.WhenAll(group.Select(static d => d.ConnectAsync(listeners: 8)));
            Console.WriteLine($"{devices} devices sign in     {watch.Elapsed.TotalSeconds,8:F1} s");
            PrintMemory("connected");
            await WriteAsync("at first");
            await WriteAsync("later on");
            if (postgres is not null)
                await HearAsync();
        }
        finally
        {
            // The server must have exited before its folder is deleted, as it may still have files
            // open there.
            foreach (var device in all)
                device.Dispose();
            server.Kill();
            await server.WaitForExitAsync();
            Directory.Delete(folder, recursive: true);
        }

        Process Start(int port) => Process.Start(
            Path.Combine(AppContext.BaseDirectory, "CloudServer"),
            [
                "--urls", $"http://127.0.0.1:{port}", "--Cloud:Folder", folder,
                .. postgres is null ? Array.Empty<string>() : ["--Cloud:Postgres", postgres],
            ]);

        int Number(int at, int usual) =>
            args.Length > at ? int.Parse(args[at], CultureInfo.InvariantCulture) : usual;

        void PrintMemory(string when)
        {
            // Process keeps the values it has read once; without Refresh, an old figure would be
            // printed.
            server.Refresh();
            Console.WriteLine($"memory, {when,-18} {server.WorkingSet64 / 1e6,8:F0} MB");
        }

        async Task WriteAsync(string when)
        {
            List<Task<TimeSpan>> writes = [];
            server.Refresh();
            var busy = server.TotalProcessorTime;
            var watch = Stopwatch.StartNew();
            // By default 500 writes for 30 s, thus 15,000. Write 1000 isn't sent before 2 s have
            // passed.
            for (var i = 0; i < rate * seconds; i++)
            {
                // Evenly, whether earlier ones were answered or not.
                while (watch.Elapsed.TotalSeconds * rate < i)
                    await Task.Delay(1);
                // Goes round the devices, and uses nodes 1 to 8, the ones each device listens to.
                // With 2000 devices, write 2001 goes to device 1, node 2.
                writes.Add(all[i % devices].WriteOwnAsync(i % 8 + 1, i));
            }

            // Sorted for the positions below: of 15,000 times, number 7,500 is the median and
            // 14,850 the limit for 99 %, counted from 0.
            var times = (await Task.WhenAll(writes)).Order().ToList();
            server.Refresh();
            busy = server.TotalProcessorTime - busy;
            // Relates processor time to elapsed time, so 100 % is one full core, and several busy
            // cores give more.
            Console.WriteLine(
                $"{rate} writes a second, {when} {times[times.Count / 2].TotalMilliseconds,5:F1} ms median, " +
                $"{times[times.Count * 99 / 100].TotalMilliseconds:F1} ms for 99 of 100, " +
                $"{100 * busy.TotalSeconds / watch.Elapsed.TotalSeconds:F0} % of a core");
            PrintMemory(when);
        }

        // Through another server on the same database. Goal: 50 ms.
        async Task HearAsync()
        {
            // Uses the next port, but the same database, which is what connects the two servers.
            using var other = Start(Port + 1);
            await Task.Delay(2000);
            using SimulatedDevice listener = new(AddressOf(Port + 1));
            await listener.ConnectAsync(listeners: 0);
            await listener.ListenAsync("shared");
            List<double> times = [];
            for (var i = 1; i <= 200; i++)
            {
                var watch = Stopwatch.StartNew();
                // Obtained before the write, since a notification that comes earlier would
                // complete a source nobody awaits.
                var heard = listener.WaitForNotification();
                await all[0].WriteAsync("shared", i);
                await heard;
                times.Add(watch.Elapsed.TotalMilliseconds);
                // A random pause of 0 to 99 ms keeps the writes from falling into step with
                // anything periodic.
                await Task.Delay(Random.Shared.Next(100));
            }

            // Position 100 is the median only for the 200 rounds above; both numbers must change
            // together.
            times.Sort();
            Console.WriteLine($"heard through another server {times[100],6:F1} ms median, {times[^1]:F1} ms worst");
            // Disposing a Process only releases its handle, so the server has to be ended
            // explicitly.
            other.Kill();
            await other.WaitForExitAsync();
        }
    }

    private static Uri AddressOf(int port) => new($"ws://127.0.0.1:{port}");
}
