/*
 * Measures notifications between two processes, then single calls in one. The measuring process
 * opens a Cloud in a temporary folder and starts this program again as its peer, which copies each
 * value from "ping" to "pong". A round trip is a write to "ping" and the wait for the same value
 * at "pong". The peer is ended before the single calls are timed, and the cloud is disposed before
 * the folder is deleted.
 */
using System.Diagnostics;
using Backend;

namespace Figures;

/// <summary>Measures how fast two processes with the same cloud file notify each other, and the cost of calls. The
/// program starts itself again as the second device, which echoes each value.</summary>
internal static class DevicesFigures
{
    public static async Task Print(string[] args)
    {
        // The peer is started with "devices" before "echo", so the caller must hand over only the
        // arguments after that first word.
        if (args is ["echo", var file, var folder])
        {
            using Cloud echo = new(new(file, folder));
            await echo.Accounts.SignInAnonymouslyAsync();
            var pong = echo.Database.Root.Child("pong");
            echo.Database.Root.Child("ping").ValueChanged += ping => pong.SetValueAsync(ping.Snapshot?.Value);
            // Keeps the peer alive until its input ends, which happens when the measuring process
            // closes it.
            Console.ReadLine();
            return;
        }

        var root = Directory.CreateTempSubdirectory("devices").FullName;
        var cloudFile = Path.Combine(root, "cloud.db");
        var opening = Stopwatch.StartNew();
        using (Cloud cloud = new(new(cloudFile, Path.Combine(root, "here"))))
        {
            Console.WriteLine($"open a new cloud            {opening.Elapsed.TotalMilliseconds,8:F1} ms");
            await cloud.Accounts.SignInAnonymouslyAsync();
            using Process peer = new();
            peer.StartInfo = new(
                Environment.ProcessPath ?? "", ["devices", "echo", cloudFile, Path.Combine(root, "there")])
            {
                RedirectStandardInput = true,
            };
            peer.Start();
            var answers = new SemaphoreSlim(0);
            object? answer = null;
            // The answer is stored before the release, so a waiter that wakes up finds it there.
            cloud.Database.Root.Child("pong").ValueChanged += e =>
            {
                answer = e.Snapshot?.Value;
                answers.Release();
            };

            // Waits until the peer has started and answers, which keeps its starting time out of
            // the figures.
            await RoundTrip(0);
            await Measure("there and back, busy", 300, pause: 5);
            await Measure("there and back, after quiet", 8, pause: 2500);
            await Idle("idle, nobody writes");
            peer.StandardInput.Close();
            await peer.WaitForExitAsync();

            // 60 members with 5 values each make the 300 of the lines below.
            var profile = Enumerable.Range(0, 60).ToDictionary(
                i => $"member{i}", i => Enumerable.Range(0, 5).ToDictionary(k => $"k{k}", k => k * i));
            var node = cloud.Database.Root.Child("profile");
            await Each("write one value", 500, i => node.Child("one").SetValueAsync(i));
            await Each("write a profile of 300", 50, _ => node.SetValueAsync(profile));
            await Each("read a profile of 300", 50, _ => node.GetValueAsync());

            // Skips notifications of any other value, such as an earlier one. Equals compares
            // boxed objects, so the answer must come back as a long; an int with the same number
            // would not match.
            async Task RoundTrip(long value)
            {
                await cloud.Database.Root.Child("ping").SetValueAsync(value);
                do
                    await answers.WaitAsync();
                while (!Equals(answer, value));
            }

            async Task Measure(string what, int rounds, int pause)
            {
                List<double> times = [];
                for (var i = 1; i <= rounds; i++)
                {
                    await Task.Delay(pause);
                    var watch = Stopwatch.StartNew();
                    // Gives each round a value of its own, so no old answer can end it: 5001 to
                    // 5300 in the busy run, 2,500,001 to 2,500,008 in the quiet one.
                    await RoundTrip(pause * 1000L + i);
                    times.Add(watch.Elapsed.TotalMilliseconds);
                }

                // Sorting puts the median at rounds / 2, the upper of the two middle times when
                // rounds is even, and the worst at the end.
                times.Sort();
                Console.WriteLine(
                    $"{what,-27} {times[rounds / 2],8:F1} ms median, {times[^1]:F1} ms worst (two hearings)");
            }
        }

        Directory.Delete(root, recursive: true);

        static async Task Idle(string what)
        {
            using var process = Process.GetCurrentProcess();
            await Task.Delay(3000);
            process.Refresh();
            var before = process.TotalProcessorTime;
            await Task.Delay(10_000);
            process.Refresh();
            // Milliseconds of processor time within 10,000 ms, as a percentage: 50 ms give 0.5.
            // Only this process is counted, not the peer.
            var share = (process.TotalProcessorTime - before).TotalMilliseconds / 100;
            Console.WriteLine($"{what,-27} {share,8:F2} % of a core");
        }

        static async Task Each(string what, int count, Func<int, Task> act)
        {
            // The first call is left out of the time, so that one-off costs do not raise the
            // average.
            await act(0);
            var watch = Stopwatch.StartNew();
            for (var i = 1; i <= count; i++)
                await act(i);
            Console.WriteLine($"{what,-27} {watch.Elapsed.TotalMilliseconds / count,8:F3} ms");
        }
    }
}
