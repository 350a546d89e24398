/*
 * Hosts the cloud server inside the test process for devices that ask for its address. Reading
 * Address starts the server on first use, Rest stops it, and the next read starts another one on
 * the same port, folder and settings, so stored data outlive a stop. The field _server is null
 * while nothing runs, and Core can be used only between those two points. Time passes through one
 * clock object, so it can be changed while the server runs.
 */
using Backend;
using Backend.Tests;
using Microsoft.AspNetCore.Builder;
using Microsoft.Extensions.DependencyInjection;
using Microsoft.Extensions.Hosting;

namespace CloudServer.Tests;

/// <summary>A server in this process, which runs while devices are open.</summary>
internal sealed class RunningServer(string folder, params string[] settings) : TestCloudLocation
{
    private readonly GivenTime _time = new();

    /// <summary>The port, which stays the same when the server is started again.</summary>
    private readonly OwnPort _port = new();

    private WebApplication? _server;

    private Action? Ended { get; init; }

    /// <summary>The cloud behind the server.</summary>
    public CloudCore Core => _server!.Services.GetServices<IHostedService>().OfType<CloudService>().Single().Current!;

    public static RunningServer OnPostgres(string folder)
    {
        var database = Postgres.Database();
        return new(folder, "--Cloud:Postgres", database) { Ended = () => Postgres.GiveBack(database) };
    }

    public override string Address
    {
        get
        {
            if (_server is null)
            {
                _server = Server.Build(
                    [
                        "--urls", _port.Address, "--Cloud:Folder", folder, "--Cloud:Content",
                        Path.Combine(folder, "content"), "--Cloud:OperatorKey", OperatorKey, .. settings,
                    ],
                    _time);
                _server.StartAsync().Wait();
            }

            return _port.Address;
        }
    }

    public override string OperatorKey => "only for tests";

    public override TimeProvider Time
    {
        set => _time.Given = value;
    }

    public override string OutboxOf(string device) => Path.Combine(folder, "outbox");

    public override void Rest()
    {
        // Stops before disposing, then clears the field, which makes the next read of Address
        // build a new server.
        _server?.StopAsync().Wait();
        _server?.DisposeAsync().AsTask().Wait();
        _server = null;
    }

    public override void Dispose()
    {
        // The server must let go of the database before Ended gives it back.
        Rest();
        _port.Dispose();
        Ended?.Invoke();
    }

    /// <summary>The clock of the last opened device.</summary>
    private sealed class GivenTime : TimeProvider
    {
        public TimeProvider Given { get; set; } = System;

        public override DateTimeOffset GetUtcNow() => Given.GetUtcNow();
    }
}
