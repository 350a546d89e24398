using System.Diagnostics;
using System.Net;
using System.Net.Sockets;
using Microsoft.AspNetCore.Builder;
using Support.Walk;

namespace Figures;

/// <summary>Simulates learners who take turns at two computers for days, and prints lost or wrongly assigned progress.
/// The computers use a server, and with every second seed a file. Arguments: [minutes [seed]]</summary>
internal static class TwoComputersFigures
{
    private const int StepsOfLife = 150;

    public static void Print(string[] args)
    {
        var minutes = args.Length > 0 ? double.Parse(args[0]) : 10;
        var seed = args.Length > 1 ? int.Parse(args[1]) : 1;
        var watch = Stopwatch.StartNew();
        var (steps, faults) = (0, 0);
        HashSet<string> errors = [];
        for (; watch.Elapsed.TotalMinutes < minutes; seed++)
        {
            var folder = Directory.CreateTempSubdirectory("lives-").FullName;
            using Server server = new(Path.Combine(folder, "server"));
            using var lives = seed % 2 == 0
                ? new RandomLives(folder, Path.Combine(folder, "cloud.db"), seed)
                : new RandomLives(folder, server.Address, seed, server.Run) { TimeChanged = server.SetTime };
            if (seed % 2 != 0)
                server.Run(true);
            try
            {
                while (lives.Steps < StepsOfLife && watch.Elapsed.TotalMinutes < minutes)
                    lives.Step();
            }
            catch (Exception fault) when (fault is InvalidOperationException or TimeoutException)
            {
                faults++;
                Console.WriteLine($"Seed {seed}. {fault.Message}");
            }

            steps += lives.Steps;
            errors.UnionWith(lives.Errors);
        }

        foreach (var error in errors)
            Console.WriteLine($"Logged: {error}");
        Console.WriteLine($"{steps} steps in {watch.Elapsed.TotalMinutes:0.0} minutes, {faults} faults");
    }

    /// <summary>A server in this process that can be stopped temporarily. It uses the clock of the running
    /// computer.</summary>
    private sealed class Server(string folder) : TimeProvider, IDisposable
    {
        private WebApplication? _server;
        private TimeProvider _time = System;

        public string Address { get; } = $"http://127.0.0.1:{FindFreePort()}";

        public void SetTime(TimeProvider time) => _time = time;

        public override DateTimeOffset GetUtcNow() => _time.GetUtcNow();

        public void Run(bool isOn)
        {
            if (!isOn)
            {
                if (_server is { } running)
                {
                    Wait(async () =>
                    {
                        await running.StopAsync();
                        await running.DisposeAsync();
                    });
                }

                _server = null;
                return;
            }

            _server = CloudServer.Server.Build(
                ["--urls", Address, "--Cloud:Folder", folder, "--Cloud:OperatorKey", "lives"], this);
            Wait(() => _server.StartAsync());
        }

        public void Dispose() => Run(false);

        private static int FindFreePort()
        {
            using TcpListener listener = new(IPAddress.Loopback, 0);
            listener.Start();
            return ((IPEndPoint)listener.LocalEndpoint).Port;
        }

        /// <summary>Waits where the application's main thread isn't needed, since that is the one that waits.</summary>
        private static void Wait(Func<Task> work) => Task.Run(work).Wait();
    }
}
