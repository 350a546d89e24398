using System.Data.Common;

namespace Backend;

/// <summary>The cloud itself, without the network: its database, the calls that it answers, and the connected devices.
/// Unless a comment says otherwise, its members may only be used on the cloud's thread, on which code also continues
/// after an await.</summary>
internal sealed class CloudCore : IDisposable
{
    /// <summary>How many milliseconds to wait before notifications are repeated after an error.</summary>
    private const int RetryMilliseconds = 1000;

    private readonly HashSet<Caller> _callers = [];
    private readonly CloudThread _thread;
    private readonly DailyBackup? _backup;
    private readonly CancellationTokenSource _databaseLost = new();
    private long _polledVersion;
    private long? _retryAt;
    private string? _lastError;

    private CloudCore(CloudStore store, CloudOptions options, CloudThread thread, DailyBackup? backup)
    {
        (Store, Options, _thread, _backup) = (store, options, thread, backup);
        Calls = new CallHandlers(this);
        Dispatcher = new Dispatcher(this, Calls);
        Commits = backup is null
            ? new CommitLog(store, maxCommits: 1000 * options.RetentionFactor)
            : new CommitLog(store);
        Revisions = options.IsServer ? new Revisions(store) : null;
        Nodes = new NodeStore(store, Revisions);
        Revisions?.BeginHistory();

        Cleanup = new Cleanup(store, options.Time);
        Cleanup.Add(Commits.TrimStep);
        CompletedCalls = new CompletedCallStore(store, options.Time);
        DiskQuota = new DiskQuota(options.MaxDailyBytesOfAccount, options.MaxDailyBytesOfAddress, options.Time);
        Database = new NodeTree(this, NodeNames.DefaultTree);
        Workflows = new NodeTree(this, NodeNames.WorkflowTree);
        Accounts = new AccountService(this);
        Messages = new MessageService(this);
        // Only registers its calls.
        _ = new ConfigurationService(this);
        Records = new RecordStore(this);
        Scheduler = new Scheduler(this);
        Web = new HostRouter(this);
        if (options.ContentFolder is { } content)
            GraphPublisher.Seed(this, Path.Combine(content, GraphPublisher.Folder));
        Calls.Add("settle", (_, _) =>
        {
            // Look for commits in any case.
            _polledVersion = 0;
            Poll();
            return null;
        });
    }

    /// <summary>Creates the cloud and all its tables in one transaction, since other processes may do so at the same
    /// moment. Closes the store after an error.</summary>
    public static CloudCore Create(
        CloudStore store, CloudOptions options, CloudThread thread, DailyBackup? backup = null)
    {
        try
        {
            return store.Write(() =>
            {
                CloudCore cloud = new(store, options, thread, backup);
                store.SaveSchemaHash();
                return cloud;
            });
        }
        catch
        {
            store.Dispose();
            throw;
        }
    }

    /// <summary>The functions that answer the devices' calls.</summary>
    public CallHandlers Calls { get; }

    /// <summary>The queue in which the devices' calls wait.</summary>
    public Dispatcher Dispatcher { get; }

    public CloudStore Store { get; }

    public CloudOptions Options { get; }

    public CommitLog Commits { get; }

    public CompletedCallStore CompletedCalls { get; }

    public NodeStore Nodes { get; }

    /// <summary>The revisions of all nodes; null if the cloud isn't a server.</summary>
    public Revisions? Revisions { get; }

    public Cleanup Cleanup { get; }

    public DiskQuota DiskQuota { get; }

    public NodeTree Database { get; }

    public NodeTree Workflows { get; }

    public AccountService Accounts { get; }

    public MessageService Messages { get; }

    public Scheduler Scheduler { get; }

    public RecordStore Records { get; }

    public HostRouter Web { get; }

    public IReadOnlyCollection<Caller> Callers => _callers;

    public long Now => Options.Time.GetUtcNow().ToUnixTimeMilliseconds();

    /// <summary>Cancelled when the database is lost.</summary>
    public CancellationToken DatabaseLostToken => _databaseLost.Token;

    /// <summary>Converts an exception to one for the device. Also checks whether the database is lost.</summary>
    public Exception ToDeviceError(Exception error) =>
        EndIfLost() || error is not DbException database ? error : Store.ToCloudException(database);

    /// <summary>Runs a job on the cloud's thread. Can be called from any thread. Returns false if the cloud has
    /// ended.</summary>
    public bool Post(Action job) => _thread.Enqueue(job);

    /// <summary>Runs a job on the cloud's thread, and completes when its changes are on the disk.</summary>
    public Task<T> RunAsync<T>(Func<T> job)
    {
        TaskCompletionSource<T> answer = new(TaskCreationOptions.RunContinuationsAsynchronously);
        if (!_thread.Enqueue(Run))
            answer.SetException(new ObjectDisposedException(nameof(CloudCore)));
        return answer.Task;

        async void Run()
        {
            try
            {
                var writeCountBefore = Store.WriteCount;
                var value = job();
                if (Store.WriteCount != writeCountBefore && !await Store.FlushAsync().ConfigureAwait(false))
                    throw new RetryLaterException("The change may not be on the disk.");
                answer.SetResult(value);
            }
            catch (Exception error)
            {
                answer.SetException(error);
            }
        }
    }

    /// <summary>Runs a change for somebody without a connection. It waits among the devices' calls for the turn of its
    /// network address, and completes when it is on the disk. Can be called from any thread.</summary>
    /// <param name="address">Empty within this process.</param>
    public async Task<T> CommitAsync<T>(string address, Func<T> change)
    {
        var result = default(T)!;
        await await RunAsync(() => Dispatcher.CommitEachAsync(address, [() => result = change()]));
        return await Store.FlushAsync() ? result : throw new RetryLaterException("The change may not be on the disk.");
    }

    public void Connect(Caller caller) => _callers.Add(caller);

    public void Disconnect(Caller caller)
    {
        _callers.Remove(caller);
        caller.Disconnect();
        Database.OnDisconnected(caller);
        Workflows.OnDisconnected(caller);
    }

    /// <summary>Runs a change in one transaction, then notifies the devices that it concerns. Within another commit, it
    /// becomes a part of that.</summary>
    public T Commit<T>(Func<T> change)
    {
        if (Store.IsInTransaction)
            return change();
        var result = DiskQuota.RunWithRefund(() => Store.Write(change));
        _backup?.OnWritten();
        try
        {
            NotifyOfCommits();
        }
        catch (Exception error)
        {
            // The change is committed all the same, and the notifications are repeated soon.
            Log.Warning($"[Cloud] Not all devices were notified of the last change yet: {error.Message}");
        }

        return result;
    }

    /// <summary>Notifies services and devices of all commits so far, then runs a function that reads in the same
    /// transaction. So what it reads is never newer or older than the notifications.</summary>
    public T ReadCurrent<T>(Func<T> read) => Store.Read(() =>
    {
        NotifyOfCommits();
        return read();
    });

    /// <summary>Makes all devices read their nodes again in a second. Called after notifications have failed.</summary>
    public void RetryNotificationsSoon() => _retryAt ??= Environment.TickCount64 + RetryMilliseconds;

    /// <summary>Deletes a user from the commit log, and makes the next backup due.</summary>
    /// <param name="after">The last commit that was searched already.</param>
    public void EraseHistory(string uid, long after)
    {
        foreach (var part in Commits.EraseUser(uid, after))
            part();
        _backup?.Expire();
    }

    /// <summary>Runs due tasks, cleans up a little, and processes commits of other processes. Returns whether there
    /// were any.</summary>
    public bool Poll()
    {
        if (EndIfLost())
            return false;
        try
        {
            Scheduler.RunDue();
            Cleanup.RunStep();
            if (Environment.TickCount64 >= _retryAt)
            {
                _retryAt = null;
                Commits.HasMissed = true;
                _polledVersion = 0;
            }

            var version = Store.Version;
            if (version != _polledVersion)
                _backup?.OnWritten();
            _backup?.StartIfDue();
            if (version == _polledVersion)
                return false;
            ReadCurrent(static () => true);
            (_polledVersion, _lastError) = (version, null);
            return true;
        }
        catch (Exception) when (EndIfLost())
        {
            return false;
        }
        catch (Exception error)
        {
            // Log a repeated error only once.
            if (error.Message != _lastError)
                Log.Warning($"[Cloud] {_lastError = error.Message}");
            return false;
        }
    }

    public void Dispose()
    {
        if (_thread.Close())
            Store.Dispose();
        _backup?.Dispose();
    }

    /// <summary>Notifies services and devices of all commits that they haven't heard of yet.</summary>
    private void NotifyOfCommits()
    {
        try
        {
            Commits.ProcessNew(OnCommit, OnCommitsMissed);
        }
        catch
        {
            RetryNotificationsSoon();
            throw;
        }
    }

    /// <summary>Cancels <see cref="DatabaseLostToken"/> if the connection to the database is lost. Returns whether it
    /// is.</summary>
    private bool EndIfLost()
    {
        if (Store.IsLost)
            _databaseLost.CancelAsync();
        return Store.IsLost;
    }

    private void OnCommit(string topic, IReadOnlyList<NodeWrite> writes, Caller? writer)
    {
        switch (topic)
        {
            case AccountStore.CommitTopic:
                Accounts.Sessions.OnAccountsChanged(writes);
                break;
            case Notifications.Mail:
                Accounts.OnMailsSent(writes);
                break;
            case Notifications.Messages:
                Messages.OnMessagesSent(writes);
                break;
            case NodeNames.WorkflowTree:
                Workflows.OnCommit(writes, writer);
                break;
            default:
                Database.OnCommit(writes, writer);
                Scheduler.OnCommit(writes);
                break;
        }
    }

    /// <summary>Makes all services and subscriptions read again, since it isn't known what the missed commits have
    /// changed.</summary>
    private void OnCommitsMissed()
    {
        Accounts.Sessions.OnCommitsMissed();
        Messages.OnCommitsMissed();
        Database.OnCommitsMissed();
        Workflows.OnCommitsMissed();
        Scheduler.OnCommitsMissed();
    }
}
