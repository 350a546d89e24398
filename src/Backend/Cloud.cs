using Microsoft.Data.Sqlite;

namespace Backend;

/// One device's connection to the cloud, which is a file that several devices may share. Calls complete on pool
/// threads, and events are raised where the cloud was opened.
public sealed class Cloud : IDisposable
{
    private const int Busy = 5;
    private const int Locked = 6;

    private readonly EventPoster _events;
    private readonly Queue<Action> _waiting = [];
    private readonly CloudFile _file;
    private readonly GoodCopy _copy;
    private readonly CloudThread _thread;
    private readonly Scheduler _scheduler;
    private long _seenVersion;
    private string? _trouble;
    private bool _isCutOff;
    private volatile bool _isOffline;

    public Cloud(CloudOptions options)
        : this(options, new EventPoster())
    {
    }

    private Cloud(CloudOptions options, EventPoster events)
    {
        (Options, _events) = (options, events);
        Directory.CreateDirectory(options.DeviceFolder);
        Device = DeviceFile.ReadOrMake(options.DeviceFolder, "device-id", () => Guid.NewGuid().ToString("N"));
        _file = CloudFile.Open(options.CloudFile, out var damaged);
        DamagedFile = damaged;
        _copy = new GoodCopy(_file, options.CloudFile, options.Time);
        Commits = new CommitLog(_file);
        NodeStore nodes = new(_file);
        Database = new Database(this, nodes, "default", CloudHosts.Database);
        Workflows = new Database(this, nodes, "workflow", CloudHosts.Workflows);
        Outbox = new Outbox(Path.Combine(options.DeviceFolder, "outbox"));
        Accounts = new Accounts(this, _file);
        Messaging = new Messaging(this, _file);
        Configuration = new RemoteConfiguration(this, _file);
        Records = new Records(this, _file);
        _scheduler = new Scheduler(this, nodes);
        Functions = new Functions(this, _scheduler);
        Web = new WebServices(this);
        _thread = new CloudThread(Look);
        _thread.Start();
    }

    public CloudOptions Options { get; }

    /// This installation's own random id.
    public string Device { get; }

    /// The file was damaged when this device opened it. What could be saved is here, and the damaged one lies there.
    public string? DamagedFile { get; }

    public Database Database { get; }

    public Database Workflows { get; }

    public Accounts Accounts { get; }

    public RemoteConfiguration Configuration { get; }

    public Records Records { get; }

    public Functions Functions { get; }

    public Messaging Messaging { get; }

    public WebServices Web { get; }

    /// While set, reads and writes wait, calls fail with a network error, and nobody answers over HTTP.
    public bool IsOffline
    {
        get => _isOffline;
        set
        {
            _isOffline = value;
            _thread.Add(() => Cut(value));
        }
    }

    /// For tests: asked about every call by its name, such as "read v1/users/x" or "SignInAsync". A failed task makes
    /// the call fail before it does anything, any other task holds its answer back.
    public Func<string, Task?>? Interference { get; set; }

    internal CommitLog Commits { get; }

    internal Outbox Outbox { get; }

    /// Where events are raised from now on, if the cloud was opened before there was such a place.
    public void RaiseEventsIn(SynchronizationContext? context) => _events.Context = context;

    /// Opens the cloud while frames go on. Its events are raised where this was called.
    public static Task<Cloud> OpenAsync(CloudOptions options)
    {
        EventPoster events = new();
        return Task.Run(() => new Cloud(options, events));
    }

    /// A secret of this installation, the same at every start.
    public string GetInstallationToken() =>
        DeviceFile.ReadOrMake(Options.DeviceFolder, "installation-token", static () => Secrets.New());

    /// The node that an absolute address names.
    public DatabaseReference FromAddress(string address)
    {
        var uri = new Uri(address);
        var database = Array.Find([Database, Workflows], d => d.Host == uri.Host);
        return database?.Root.Child(Uri.UnescapeDataString(uri.AbsolutePath)) ??
            throw new CloudException(CloudError.InvalidArgument, $"There is no database at \"{address}\".");
    }

    /// Completes when all that was asked before and all that is due is done, and what comes of it has been posted.
    public Task SettleAsync() => Ask("settle", Offline.Works, () =>
    {
        _seenVersion = 0;
        return Look();
    });

    public void Dispose()
    {
        if (_thread.Close())
            _file.Dispose();
        Web.Close();
    }

    internal void Post(Action raise) => _events.Post(raise);

    /// Does a job on the cloud's thread, in order.
    internal Task<T> Ask<T>(string call, Offline rule, Func<T> job, Action? whileWaiting = null)
    {
        TaskCompletionSource<T> answer = new(TaskCreationOptions.RunContinuationsAsynchronously);
        if (!_thread.Add(Run))
            answer.SetException(new ObjectDisposedException(nameof(Cloud)));
        return answer.Task;

        void Run()
        {
            if (_isCutOff && rule == Offline.Waits)
            {
                _waiting.Enqueue(Run);
                whileWaiting?.Invoke();
                return;
            }

            try
            {
                if (_isCutOff && rule == Offline.Fails)
                    throw new CloudException(CloudError.Network, "A network error has occurred.");
                var interference = rule == Offline.Works ? null : Interference?.Invoke(call);
                if (interference is { IsFaulted: true })
                    interference.GetAwaiter().GetResult();
                var value = job();
                if (interference is null)
                    answer.SetResult(value);
                else
                    interference.ContinueWith(held => held.IsFaulted
                        ? answer.TrySetException(held.Exception.InnerExceptions)
                        : answer.TrySetResult(value));
            }
            catch (SqliteException error) when (error.SqliteErrorCode is Busy or Locked)
            {
                answer.SetException(new CloudException(
                    CloudError.Unknown, $"No answer came in time from this server: {error.Message}", error));
            }
            catch (SqliteException error)
            {
                answer.SetException(new CloudException(
                    CloudError.Unknown, $"An internal error has occurred: {error.Message}", error));
            }
            catch (Exception error)
            {
                answer.SetException(error);
            }
        }
    }

    /// Changes the file, all or nothing, and tells this device's listeners.
    internal T Commit<T>(Func<T> change)
    {
        var result = _file.Write(change);
        _copy.Wait();
        try
        {
            CatchUp(static () => true);
        }
        catch (SqliteException)
        {
            // It is committed all the same; the next look tells the listeners.
            _seenVersion = 0;
        }

        return result;
    }

    /// Looks at the file at a moment up to which the listeners have heard everything.
    internal T CatchUp<T>(Func<T> look) => _file.Read(() =>
    {
        Commits.Follow(
            (instance, writes) =>
            {
                (instance == Workflows.Name ? Workflows : Database).Hear(writes);
                _scheduler.Hear(writes);
            },
            missed: () =>
            {
                Database.HearAnew();
                Workflows.HearAnew();
                _scheduler.HearAnew();
            });
        return look();
    });

    /// Nothing of what was deleted stays behind, neither in the log nor in the copy.
    internal void Forget()
    {
        Commits.Forget();
        _copy.Delete();
    }

    private void Cut(bool off)
    {
        _isCutOff = off;
        while (!off && _waiting.TryDequeue(out var job))
            job();
    }

    private bool Look()
    {
        if (_isCutOff)
            return false;
        try
        {
            _scheduler.RunDue();
            var version = _file.Version;
            if (version == _seenVersion)
            {
                _copy.MakeWhenDue();
                return false;
            }

            _copy.Wait();
            CatchUp(static () => true);
            Accounts.CatchUp();
            Messaging.Deliver();
            (_seenVersion, _trouble) = (version, null);
            return true;
        }
        catch (Exception error)
        {
            // The next look will find the same again; it need not be told twice.
            if (error.Message != _trouble)
                Log.Warning($"[Cloud] {_trouble = error.Message}");
            return false;
        }
    }
}
