using System.Collections.Concurrent;
using Microsoft.Data.Sqlite;

namespace Backend;

/// One device's connection to the cloud, which is a file that several devices may share. All work on the file is done
/// by one thread, in order; results come on pool threads, and events where the cloud was opened.
public sealed class Cloud : IDisposable
{
    private const int PollMilliseconds = 16;

    private readonly BlockingCollection<Action> _jobs = [];
    private readonly List<Action> _waiting = [];
    private readonly SynchronizationContext? _context = SynchronizationContext.Current;
    private readonly SqliteConnection _connection;
    private readonly Thread _thread;
    private long _seenVersion;
    private long _seenChange;
    private volatile bool _offline;

    public Cloud(CloudOptions options)
    {
        Options = options;
        Directory.CreateDirectory(options.DeviceFolder);
        Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(options.CloudFile))!);
        Device = DeviceFile.ReadOrMake(options.DeviceFolder, "device-id", () => Guid.NewGuid().ToString("N"));
        _connection = new SqliteConnection(new SqliteConnectionStringBuilder
        {
            DataSource = options.CloudFile, DefaultTimeout = 30, Pooling = false,
        }.ToString());
        _connection.Open();
        // With a write-ahead log readers never wait, and a process that dies leaves whole transactions only.
        _connection.Run("PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL; PRAGMA busy_timeout = 30000;");
        NodeStore.Create(_connection);
        Nodes = new NodeStore(_connection, Device);
        _seenChange = Nodes.LastChange;
        _seenVersion = Version;
        Database = new Database(this, "default");
        Workflows = new Database(this, "workflow");
        Accounts = new Accounts(this, _connection);
        Configuration = new RemoteConfiguration(this, _connection);
        Records = new Records(this, _connection);
        Functions = new Functions(this);
        Messaging = new Messaging(this, _connection);
        Web = new WebServices(this);
        _thread = new Thread(Work) { Name = "Cloud", IsBackground = true };
        _thread.Start();
    }

    public CloudOptions Options { get; }

    /// This running copy's own random id.
    public string Device { get; }

    public Database Database { get; }

    public Database Workflows { get; }

    public Accounts Accounts { get; }

    public RemoteConfiguration Configuration { get; }

    public Records Records { get; }

    public Functions Functions { get; }

    public Messaging Messaging { get; }

    public WebServices Web { get; }

    /// While set, reads and writes wait, and calls fail with a network error.
    public bool IsOffline
    {
        get => _offline;
        set
        {
            _offline = value;
            if (!value)
                _jobs.Add(RunWaiting);
        }
    }

    internal NodeStore Nodes { get; }

    private long Version => Convert.ToInt64(_connection.Read("PRAGMA data_version"));

    /// The node that an absolute address names.
    public DatabaseReference FromAddress(string address)
    {
        var uri = new Uri(address);
        return (uri.Host == Workflows.Host ? Workflows : Database).Root.Child(Uri.UnescapeDataString(uri.AbsolutePath));
    }

    public void Dispose()
    {
        _jobs.CompleteAdding();
        _thread.Join(TimeSpan.FromSeconds(2));
        _connection.Dispose();
    }

    /// Raises an event where the cloud was opened.
    internal void Post(Action raise)
    {
        if (_context is null)
            ThreadPool.QueueUserWorkItem(_ => raise());
        else
            _context.Post(static state => ((Action)state!)(), raise);
    }

    /// Runs on the cloud's thread, whether or not there is a network.
    internal Task<T> Run<T>(Func<SqliteConnection, T> job) => Start(job, online: false);

    /// Runs on the cloud's thread; waits for the network.
    internal Task<T> RunOnline<T>(Func<SqliteConnection, T> job) => Start(job, online: true);

    private Task<T> Start<T>(Func<SqliteConnection, T> job, bool online)
    {
        TaskCompletionSource<T> result = new(TaskCreationOptions.RunContinuationsAsynchronously);
        _jobs.Add(Run);
        return result.Task;

        void Run()
        {
            if (online && _offline)
            {
                _waiting.Add(Run);
                return;
            }

            try
            {
                result.SetResult(job(_connection));
            }
            catch (Exception error)
            {
                result.SetException(error);
            }
        }
    }

    private void Work()
    {
        // However much there is to do, others are heard in time.
        for (var due = Environment.TickCount64; !_jobs.IsCompleted;)
        {
            if (_jobs.TryTake(out var job, (int)Math.Clamp(due - Environment.TickCount64, 0, PollMilliseconds)))
                job();
            if (Environment.TickCount64 < due)
                continue;
            due = Environment.TickCount64 + PollMilliseconds;
            if (!_offline)
                HearOthers();
        }
    }

    private void RunWaiting()
    {
        Action[] waiting = [.. _waiting];
        _waiting.Clear();
        foreach (var job in waiting)
            job();
        HearOthers();
    }

    private void HearOthers()
    {
        try
        {
            var version = Version;
            if (version == _seenVersion)
                return;
            _seenVersion = version;
            foreach (var (number, instance, path) in Nodes.ChangesAfter(_seenChange))
            {
                _seenChange = number;
                (instance == Workflows.Name ? Workflows : Database).Changed(path);
            }

            Messaging.Deliver(_connection);
        }
        catch (SqliteException error)
        {
            // The next look will find the same changes.
            _seenVersion = -1;
            Log.Warning($"[Cloud] {error.Message}");
        }
    }
}
