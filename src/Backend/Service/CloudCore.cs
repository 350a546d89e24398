using System.Data.Common;

namespace Backend;

/// <summary>The cloud itself, without the network: its database, the calls that it answers, and the connected devices.
/// Unless a comment says otherwise, its members may only be used on the cloud's thread, on which code also continues
/// after an await.</summary>
internal sealed class CloudCore : IDisposable
{
    public const string DefaultTree = "default";
    public const string WorkflowTree = "workflow";

    /// <summary>How many milliseconds to wait before notifications are repeated after an error.</summary>
    private const int RetryMilliseconds = 1000;

    private readonly Dictionary<string, Func<Caller, CallData, Task<object?>>> _callHandlers = [];
    private readonly Dictionary<string, Func<Caller, CallData, object?>> _changeHandlers = [];
    private readonly HashSet<string> _concurrentCalls = [];
    private readonly Dispatcher _dispatcher;
    private readonly HashSet<Caller> _callers = [];
    private readonly CloudThread _thread;
    private readonly DailyBackup? _backup;
    private readonly CompletedCallStore _completedCalls;
    private readonly CancellationTokenSource _databaseLost = new();
    private long _polledVersion;
    private long? _retryAt;
    private string? _lastError;

    private CloudCore(CloudStore store, CloudOptions options, CloudThread thread, DailyBackup? backup)
    {
        (Store, Options, _thread, _backup) = (store, options, thread, backup);
        _dispatcher = new Dispatcher(this);
        Commits = backup is null
            ? new CommitLog(store, maxCommits: 1000 * options.RetentionFactor)
            : new CommitLog(store);
        Revisions = options.IsServer ? new Revisions(store) : null;
        Nodes = new NodeStore(store, Revisions);
        Revisions?.BeginHistory();

        Cleanup = new Cleanup(store, options.Time);
        Cleanup.Add(Commits.TrimStep);
        _completedCalls = new CompletedCallStore(store, options.Time);
        DiskQuota = new DiskQuota(options.MaxDailyBytesOfAccount, options.MaxDailyBytesOfAddress, options.Time);
        Database = new NodeTree(this, DefaultTree);
        Workflows = new NodeTree(this, WorkflowTree);
        Accounts = new AccountService(this);
        Messages = new MessageService(this);
        // Only registers its calls.
        _ = new ConfigurationService(this);
        Records = new RecordStore(this);
        Scheduler = new Scheduler(this);
        Web = new HostRouter(this);
        if (options.ContentFolder is { } content)
            GraphPublisher.Seed(this, Path.Combine(content, GraphPublisher.Folder));
        AddCall("settle", (_, _) =>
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

    public CloudStore Store { get; }

    public CloudOptions Options { get; }

    public CommitLog Commits { get; }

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

    /// <summary>Registers a call. Its function has to check the caller's rights.</summary>
    public void AddCall(string name, Func<Caller, CallData, object?> handler) =>
        AddAsyncCall(name, (caller, data) => Task.FromResult(handler(caller, data)));

    /// <summary>Registers an asynchronous call. Calls of other devices are answered meanwhile.</summary>
    /// <param name="isConcurrent">Whether the device's next calls run at the same time, without waiting for this
    /// one.</param>
    public void AddAsyncCall(string name, Func<Caller, CallData, Task<object?>> handler, bool isConcurrent = false)
    {
        _callHandlers.Add(name, handler);
        if (isConcurrent)
            _concurrentCalls.Add(name);
    }

    /// <summary>Registers a call that changes nodes in one transaction. It is carried out once, however often it is
    /// repeated. Its answer is null, or says why nothing was changed.</summary>
    public void AddChange(string name, Func<Caller, CallData, object?> handler) => _changeHandlers.Add(name, handler);

    public bool IsChange(Request request) =>
        request.InternalChange is not null || _changeHandlers.ContainsKey(request.Name);

    public bool IsConcurrent(string name) => _concurrentCalls.Contains(name);

    /// <summary>Records inside the commit that a saved call was carried out. Returns false if it had been before, as
    /// when the device repeats a call whose answer was lost.</summary>
    public bool TryMarkCompleted(Caller caller, CallData call) =>
        call.CallNumber == 0 || _completedCalls.Add(caller.JournalId, call.CallNumber, call.LowestUnanswered);

    /// <summary>Cancelled when the database is lost.</summary>
    public CancellationToken DatabaseLostToken => _databaseLost.Token;

    /// <summary>Queues a call. Can be called from any thread.</summary>
    public void Enqueue(Request request) => _dispatcher.Enqueue(request);

    /// <summary>Queues a call and returns its answer. Can be called from any thread.</summary>
    public Task<object?> AnswerAsync(Caller caller, string name, CallData data)
    {
        TaskCompletionSource<object?> answer = new();
        Enqueue(new(caller, name, data, (_, task) => answer.SetFromTask(task)));
        return answer.Task;
    }

    /// <summary>Runs a call that isn't a registered change, and returns its answer.</summary>
    public async Task<object?> AnswerAsync(Request request)
    {
        DiskQuota.CountRead(request.Caller, request.Data);
        return _callHandlers.TryGetValue(request.Name, out var answer)
            ? await answer(request.Caller, request.Data)
            : throw new CloudException(CloudError.NotFound, $"There is no function \"{request.Name}\".");
    }

    /// <summary>Runs a registered change inside a commit. Throws if the day's quota is used up, so that the device
    /// tries again later.</summary>
    public object? ApplyChange(Request request)
    {
        var (caller, call) = (request.Caller, request.Data);
        if (request.InternalChange is { } change)
        {
            change();
            return null;
        }

        if (!TryMarkCompleted(caller, call))
            return null;
        if (!DiskQuota.HasLeft(caller, call.Length))
            // Drop records over the quota: the device would repeat them, and all its other calls would wait.
            return request.Name == RecordStore.AddCallName ? null : throw DiskQuota.ExceededError;
        var pathLengthBefore = Nodes.WrittenPathLength;
        var answer = Nodes.RunLimited(Options.MaxValuesPerCall, () => _changeHandlers[request.Name](caller, call));
        if (answer is not null && call.CallNumber > 0)
            _completedCalls.Remove(caller.JournalId, call.CallNumber);
        if (answer == Dispatcher.Unfinished)
        {
            // The change goes on in a later call of its handler. Refuse it now if the quota won't allow the last one.
            if (!DiskQuota.HasLeft(caller, 2L * call.Length))
                throw DiskQuota.ExceededError;
            // The next call of the handler counts the same bytes again.
            DiskQuota.Refund();
            return answer;
        }

        // Count the length twice, since the commit log contains the values as well.
        DiskQuota.Count(caller, 2L * call.Length + Nodes.WrittenPathLength - pathLengthBefore);
        return answer;
    }

    /// <summary>Runs long work as separate commits, so that other calls are answered in between.</summary>
    /// <param name="address">The network address on whose behalf the work is done. In the queue of calls, its time
    /// counts for that address.</param>
    public async Task CommitEachAsync(string address, IEnumerable<Action> parts)
    {
        Caller caller = new() { NetworkAddress = address };
        foreach (var part in parts)
        {
            TaskCompletionSource<object?> done = new();
            Enqueue(new(caller, "", default, (_, answer) => done.SetFromTask(answer)) { InternalChange = part });
            await done.Task;
        }
    }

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
            answer.SetException(new ObjectDisposedException(nameof(Cloud)));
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

    /// <summary>Runs due tasks, cleans up a little, and processes commits of other processes. Returns whether there were any.</summary>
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

    private void OnCommit(string topic, IReadOnlyList<NodeWrite> writes)
    {
        switch (topic)
        {
            case AccountStore.CommitTopic:
                Accounts.Sessions.OnAccountsChanged(writes);
                break;
            case Backend.Accounts.MailEvent:
                Accounts.OnMailsSent(writes);
                break;
            case MessageService.NotificationName:
                Messages.OnMessagesSent(writes);
                break;
            case WorkflowTree:
                Workflows.OnCommit(writes);
                break;
            default:
                Database.OnCommit(writes);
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
