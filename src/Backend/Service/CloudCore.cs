using System.Data.Common;

namespace Backend;

/// <summary>The cloud itself: what it keeps, what it answers, and the devices that are connected to it. All of it
/// belongs to one thread, on which whatever awaits something also goes on.</summary>
internal sealed class CloudCore : IDisposable
{
    public const string DefaultTree = "default";
    public const string WorkflowTree = "workflow";

    /// <summary>Milliseconds. What fails may go on doing so, and it costs a while to tell everybody.</summary>
    private const int UntilHeardAgain = 1000;

    private readonly Dictionary<string, Func<Caller, CallData, Task<object?>>> _calls = [];
    private readonly Dictionary<string, Func<Caller, CallData, object?>> _changes = [];
    private readonly HashSet<string> _beside = [];
    private readonly Dispatcher _dispatcher;
    private readonly HashSet<Caller> _callers = [];
    private readonly CloudThread _thread;
    private readonly GoodCopy? _copy;
    private readonly DoneCalls _done;
    private readonly CancellationTokenSource _end = new();
    private long _seenVersion;
    private long? _hearAgainAt;
    private string? _trouble;

    private CloudCore(CloudStore store, CloudOptions options, CloudThread thread, GoodCopy? copy)
    {
        (Store, Options, _thread, _copy) = (store, options, thread, copy);
        _dispatcher = new Dispatcher(this);
        Commits = copy is null ? new CommitLog(store, kept: 1000 * options.Room) : new CommitLog(store);
        Revisions = options.IsServer ? new Revisions(store) : null;
        Nodes = new NodeStore(store, Revisions);
        Revisions?.BeginHistory();

        _done = new DoneCalls(store, options.Time);
        DiskQuota = new DiskQuota(options.LargestDay, options.LargestDayOfPlace, options.Time);
        Database = new NodeTree(this, DefaultTree);
        Workflows = new NodeTree(this, WorkflowTree);
        Accounts = new AccountService(this);
        Messages = new MessageService(this);
        _ = new ConfigurationService(this);
        Records = new RecordStore(this);
        Scheduler = new Scheduler(this);
        Web = new CloudWeb(this);
        if (options.ContentFolder is { } content)
            PublishedGraphs.Seed(this, Path.Combine(content, PublishedGraphs.Folder));
        Add("settle", (_, _) =>
        {
            _seenVersion = 0;
            Look();
            return null;
        });
    }

    /// <summary>All that it needs is made in one piece, also where others begin with the same store at the same moment.
    /// If that fails, the store closes.</summary>
    public static CloudCore Begin(CloudStore store, CloudOptions options, CloudThread thread, GoodCopy? copy = null)
    {
        try
        {
            return store.Write(() =>
            {
                CloudCore cloud = new(store, options, thread, copy);
                store.Seal();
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

    /// <summary>Null where no device asks what is new.</summary>
    public Revisions? Revisions { get; }


    public DiskQuota DiskQuota { get; }

    public NodeTree Database { get; }

    public NodeTree Workflows { get; }

    public AccountService Accounts { get; }

    public MessageService Messages { get; }

    public Scheduler Scheduler { get; }

    public RecordStore Records { get; }

    public CloudWeb Web { get; }

    public IReadOnlyCollection<Caller> Callers => _callers;

    public long Now => Options.Time.GetUtcNow().ToUnixTimeMilliseconds();

    /// <summary>Whoever calls it decides by the caller what is allowed.</summary>
    public void Add(string name, Func<Caller, CallData, object?> answer) =>
        AddSlow(name, (caller, data) => Task.FromResult(answer(caller, data)));

    /// <summary>One that awaits something, so that others are answered meanwhile.</summary>
    /// <param name="isBeside">Whether the device's next calls don't wait for it.</param>
    public void AddSlow(string name, Func<Caller, CallData, Task<object?>> answer, bool isBeside = false)
    {
        _calls.Add(name, answer);
        if (isBeside)
            _beside.Add(name);
    }

    /// <summary>One that changes something, all or nothing, and once however often it is repeated. It answers nothing, or
    /// why nothing was done.</summary>
    public void AddChange(string name, Func<Caller, CallData, object?> change) => _changes.Add(name, change);

    public bool IsChange(Request request) => request.OwnChange is not null || _changes.ContainsKey(request.Name);

    public bool IsBeside(string name) => _beside.Contains(name);

    /// <summary>Inside a commit. False if that was done already.</summary>
    public bool IsFirst(Caller caller, CallData call) =>
        call.CallNumber == 0 || _done.Add(caller.Journal, call.CallNumber, call.FirstOpen);

    /// <summary>Once the database is lost.</summary>
    public CancellationToken Ended => _end.Token;

    /// <summary>From any thread. It waits for its turn.</summary>
    public void Enqueue(Request request) => _dispatcher.Enqueue(request);

    /// <summary>The same for whoever awaits the answer.</summary>
    public Task<object?> AnswerAsync(Caller caller, string name, CallData data)
    {
        TaskCompletionSource<object?> answer = new();
        Enqueue(new(caller, name, data, (_, task) => answer.SetFromTask(task)));
        return answer.Task;
    }

    /// <summary>It is this call's turn, and it is no change.</summary>
    public async Task<object?> AnswerAsync(Request request)
    {
        DiskQuota.CountQuestion(request.Caller, request.Data);
        return _calls.TryGetValue(request.Name, out var answer)
            ? await answer(request.Caller, request.Data)
            : throw new CloudException(CloudError.NotFound, $"There is no function \"{request.Name}\".");
    }

    /// <summary>Inside a commit. What is too much for a day isn't done yet.</summary>
    public object? Change(Request request)
    {
        var (caller, call) = (request.Caller, request.Data);
        if (request.OwnChange is { } change)
        {
            change();
            return null;
        }

        if (!IsFirst(caller, call))
            return null;
        if (!DiskQuota.HasLeft(caller, call.Length))
            // A device that could not tell what it records would come again with it, and do nothing else.
            return request.Name == RecordStore.Adding ? null : throw DiskQuota.TooMuch;
        var paths = Nodes.WrittenPaths;
        var answer = Nodes.Limit(Options.MaxValuesOfCall, () => _changes[request.Name](caller, call));
        if (answer is not null && call.CallNumber > 0)
            _done.Remove(caller.Journal, call.CallNumber);
        // The log keeps it as well.
        if (answer != Dispatcher.Unfinished)
            DiskQuota.Count(caller, 2L * call.Length + Nodes.WrittenPaths - paths);
        return answer;
    }

    /// <summary>Work that takes long, done in parts of which each is committed by itself. Others are answered in
    /// between.</summary>
    /// <param name="address">Of whoever it is done for.</param>
    public async Task CommitEachAsync(string address, IEnumerable<Action> parts)
    {
        Caller caller = new() { Address = address };
        foreach (var part in parts)
        {
            TaskCompletionSource<object?> done = new();
            Enqueue(new(caller, "", default, (_, answer) => done.SetFromTask(answer)) { OwnChange = part });
            await done.Task;
        }
    }

    /// <summary>What whoever has asked is told.</summary>
    public Exception Explain(Exception error) =>
        EndIfLost() || error is not DbException database ? error : Store.Explain(database);

    /// <summary>From any thread. False once the cloud has ended.</summary>
    public bool Do(Action job) => _thread.Add(job);

    /// <summary>For those who come from other threads, and wait.</summary>
    public Task<T> RunAsync<T>(Func<T> job)
    {
        TaskCompletionSource<T> answer = new(TaskCreationOptions.RunContinuationsAsynchronously);
        if (!_thread.Add(Run))
            answer.SetException(new ObjectDisposedException(nameof(Cloud)));
        return answer.Task;

        async void Run()
        {
            try
            {
                var written = Store.Writes;
                var value = job();
                if (Store.Writes != written)
                    await Store.OnDiskAsync().ConfigureAwait(false);
                answer.SetResult(value);
            }
            catch (Exception error)
            {
                answer.SetException(error);
            }
        }
    }

    public void Enter(Caller caller) => _callers.Add(caller);

    public void Leave(Caller caller)
    {
        _callers.Remove(caller);
        caller.Leave();
        Database.Leave(caller);
        Workflows.Leave(caller);
    }

    /// <summary>Changes what is kept, all or nothing, and tells everybody whom it concerns.</summary>
    public T Commit<T>(Func<T> change)
    {
        if (Store.IsInTransaction)
            return change();
        var result = Store.Write(change);
        _copy?.Wait();
        try
        {
            CatchUp(static () => true);
        }
        catch (Exception error)
        {
            // It is committed all the same; the next look tells the others.
            Log.Warning($"[Cloud] Not everybody has heard of the last change yet: {error.Message}");
        }

        return result;
    }

    /// <summary>Looks at a moment up to which everybody has heard everything.</summary>
    public T CatchUp<T>(Func<T> look) => Store.Read(() =>
    {
        try
        {
            Commits.Follow(Hear, HearAnew);
        }
        catch
        {
            HearAgain();
            throw;
        }

        return look();
    });

    /// <summary>Something could not be heard when its turn came. Soon everybody hears how things stand.</summary>
    public void HearAgain() => _hearAgainAt ??= Environment.TickCount64 + UntilHeardAgain;

    /// <summary>Nothing of what was deleted stays behind in the log, nor in the copy for long.</summary>
    /// <param name="after">The last commit that tells nothing of it.</param>
    public void Forget(string uid, long after)
    {
        foreach (var part in Commits.Forget(uid, after))
            part();
        _copy?.Outdate();
    }

    /// <summary>Does what is due, and hears what others have written.</summary>
    public bool Look()
    {
        if (EndIfLost())
            return false;
        try
        {
            Scheduler.RunDue();
            Accounts.GoOn();
            if (Environment.TickCount64 >= _hearAgainAt)
            {
                _hearAgainAt = null;
                Commits.HasMissed = true;
                _seenVersion = 0;
            }

            var version = Store.Version;
            if (version != _seenVersion)
                _copy?.Wait();
            _copy?.MakeWhenDue();
            if (version == _seenVersion)
                return false;
            CatchUp(static () => true);
            (_seenVersion, _trouble) = (version, null);
            return true;
        }
        catch (Exception) when (EndIfLost())
        {
            return false;
        }
        catch (Exception error)
        {
            // The next look will find the same again; it need not be told twice.
            if (error.Message != _trouble)
                Log.Warning($"[Cloud] {_trouble = error.Message}");
            return false;
        }
    }

    public void Dispose()
    {
        if (_thread.Close())
            Store.Dispose();
        _copy?.Dispose();
    }

    private bool EndIfLost()
    {
        if (Store.IsLost)
            _end.CancelAsync();
        return Store.IsLost;
    }

    private void Hear(string what, IReadOnlyList<NodeWrite> writes)
    {
        switch (what)
        {
            case AccountStore.Name:
                Accounts.Sessions.Hear(writes);
                break;
            case Backend.Accounts.Mailed:
                Accounts.HearMails(writes);
                break;
            case MessageService.Name:
                Messages.Hear(writes);
                break;
            case WorkflowTree:
                Workflows.Hear(writes);
                break;
            default:
                Database.Hear(writes);
                Scheduler.Hear(writes);
                break;
        }
    }

    /// <summary>Too much has happened to tell it one by one.</summary>
    private void HearAnew()
    {
        Accounts.Sessions.HearAnew();
        Messages.HearAnew();
        Database.HearAnew();
        Workflows.HearAnew();
        Scheduler.HearAnew();
    }
}
