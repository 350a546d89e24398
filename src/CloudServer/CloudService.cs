using System.Data.Common;

namespace CloudServer;

/// <summary>Opens the cloud, and opens it again if its database was lost. Meanwhile all devices are disconnected; they
/// repeat their unanswered calls later.</summary>
internal sealed class CloudService(CloudSettings settings, TimeProvider time) : BackgroundService
{
    private volatile CloudCore? _cloud;

    /// <summary>The error of the last attempt to open the database, so that it is logged only once.</summary>
    private string? _lastError;

    /// <summary>The open cloud; null while its database can't be reached.</summary>
    public CloudCore? Current => _cloud;

    /// <summary>The limit for the memory of calls to the open cloud. Each cloud has its own limit, since calls to a
    /// lost one never end and would count forever.</summary>
    public MemoryQuota CallMemory { get; private set; } = NewCallMemory();

    /// <summary>Limits the bytes of waiting calls from each network address.</summary>
    private static MemoryQuota NewCallMemory() => new(1 << 20);

    /// <summary>Opens the cloud before the server accepts connections, if the database can be reached.</summary>
    public override async Task StartAsync(CancellationToken cancellationToken)
    {
        if (settings.Postgres is null)
            Log.Message("[Server] The database is read first, which takes some ten seconds for each GB.");
        TryOpen();
        await base.StartAsync(cancellationToken);
    }

    protected override async Task ExecuteAsync(CancellationToken stoppingToken)
    {
        Backoff pauses = new(0.1, 5);
        while (!stoppingToken.IsCancellationRequested)
        {
            if (_cloud is { } cloud)
            {
                using var end = CancellationTokenSource.CreateLinkedTokenSource(cloud.DatabaseLostToken, stoppingToken);
                await Wait(Timeout.InfiniteTimeSpan, end.Token);
                _cloud = null;
                cloud.Dispose();
                pauses = new(0.1, 5);
            }
            else if (!TryOpen())
            {
                await Wait(pauses.NextPause(), stoppingToken);
            }
        }
    }

    /// <summary>Waits for a time, or until the token is cancelled. Doesn't throw.</summary>
    private static async Task Wait(TimeSpan time, CancellationToken end) =>
        await Task.Delay(time, end).ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing);

    private bool TryOpen()
    {
        try
        {
            var cloud = Open();
            (CallMemory, _cloud) = (NewCallMemory(), cloud);
            if (_lastError is not null)
                Log.Message("[Server] The database is open again.");
            _lastError = null;
            return true;
        }
        catch (Exception error) when (error is DbException or CloudException or IOException
            or UnauthorizedAccessException or InvalidOperationException)
        {
            if (error.Message != _lastError)
                Log.Error($"[Server] The database can't be opened: {_lastError = error.Message}");
            return false;
        }
    }

    private CloudCore Open()
    {
        var path = Path.Combine(settings.Folder, "cloud.db");
        CloudOptions options = new(path, settings.Folder)
        {
            Time = time, ContentFolder = settings.Content, RetentionFactor = 50,
            MaxValuesPerCall = 4000, MaxDailyBytesOfAccount = settings.DailyMegabytes * 1_000_000L,
            ComputersPerAddress = settings.ComputersPerAddress,
            IsServer = true,
        };
        CloudCore? cloud = null;
        // The thread needs the cloud and the cloud the thread, so the cloud is set below, before the thread starts.
        CloudThread thread = new(() => cloud?.Poll() == true);
        if (settings.Postgres is { } connection)
        {
            PostgresStore store = new(connection, () => thread.Enqueue(() => cloud?.Poll()));
            cloud = CloudCore.Create(store, options, thread);
        }
        else
        {
            // In an empty database, all learners would be signed out, and their computers would delete their copies.
            if (CloudFile.IsOutdated(options.Location))
            {
                throw new CloudException(
                    CloudError.Unknown,
                    "An earlier version has written it. Please install its own version again: nothing is lost.");
            }

            var file = CloudFile.Open(options.Location, out var damaged);
            file.UseServerMode();
            if (damaged is not null)
                Log.Error($"[Server] The database was damaged, and is repaired. The damaged file is \"{damaged}\".");
            cloud = CloudCore.Create(file, options, thread, new DailyBackup(options.Location, time));
        }

        thread.Start();
        return cloud;
    }
}
