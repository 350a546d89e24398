namespace Backend;

/// <summary>One device's way to the cloud, which is a file that devices on this computer may share, or a server for any
/// number of them. Calls complete on pool threads, and events are raised where the cloud was opened.</summary>
public sealed class Cloud : IDisposable
{
    private static readonly TimeSpan LongestGreeting = TimeSpan.FromSeconds(1);

    private const string SecretFile = "message-token";

    /// <summary>Some networks swallow what they don't deliver.</summary>
    private static readonly TimeSpan LongestTry = TimeSpan.FromSeconds(3);

    private readonly EventPoster _events;
    private readonly CloudThread _thread;
    private readonly ILink _link;
    private readonly CallQueue _calls;
    private readonly Journal? _journal;
    private readonly FormerCloud? _former;
    private readonly string _secret;
    private readonly TaskCompletionSource _firstTry = new();
    private readonly TaskCompletionSource<string> _outdated = new(TaskCreationOptions.RunContinuationsAsynchronously);
    private long _lastId;
    private volatile bool _isOffline;

    public Cloud(CloudOptions options)
        : this(options, new EventPoster()) { }

    private Cloud(CloudOptions options, EventPoster events)
    {
        (Options, _events) = (options, events);
        Directory.CreateDirectory(options.DeviceFolder);
        Device = DeviceFile.ReadOrCreate(options.DeviceFolder, "device-id", () => Guid.NewGuid().ToString("N"));
        Server = Connection.IsAddress(options.Place, out var server) ? server : null;
        Folder = Server is null ? options.DeviceFolder : Connection.FolderOf(options.DeviceFolder, server);
        _secret = DeviceFile.ReadOrCreate(Folder, SecretFile, () => Secrets.New());
        Token = Secrets.Digest(_secret);
        Outbox = new Outbox(Path.GetFullPath(Path.Combine(options.DeviceFolder, "outbox")));
        Database = new Database(this, CloudCore.DefaultTree, CloudHosts.Database);
        Workflows = new Database(this, CloudCore.WorkflowTree, CloudHosts.Workflows);
        FormerCloud.FollowLogOut(options);
        Accounts = new Accounts(this);
        Messaging = new Messaging(this);
        Configuration = new RemoteConfiguration(this);
        Records = new Records(this);
        Functions = new Functions(this);
        _link = Server is null ? new FileLink(this) : new Connection(this, server);
        _thread = _link.Thread;
        _journal = Server is null ? null : new Journal(Folder, options.EnablePersistence);
        _former = Server is null ? null : new FormerCloud(this);
        _calls = new CallQueue(_link, _journal);
        Web = new WebServices(this, _link);
        if (_journal is not null)
            _thread.Add(Resume);
        _thread.Add(_link.Open);
        _thread.Add(Outbox.ForgetOld);
        _thread.Start();
        // Whoever has signed out this device from elsewhere should not be seen as signed in for a moment.
        _firstTry.Task.Wait(LongestGreeting);
    }

    public CloudOptions Options { get; }

    /// <summary>Elsewhere, and not a file on this computer.</summary>
    public bool IsServer => _journal is not null;

    public bool IsConnected => _calls.IsConnected;

    /// <summary>Why the server can't be reached. None while it can, and before that is known.</summary>
    public string? Trouble => IsConnected ? null : (_link as Connection)?.Trouble;

    /// <summary>Completes once it turns out that this program or the server is too old for the other, and tells which.
    /// Until that one is updated, what is done here waits.</summary>
    public Task<string> Outdated => _outdated.Task;

    /// <summary>This installation's own random id.</summary>
    public string Device { get; }

    /// <summary>The file was damaged when this device opened it. What could be saved is here, and the damaged one lies
    /// there.</summary>
    public string? DamagedFile => (_link as FileLink)?.DamagedFile;

    public Database Database { get; }

    public Database Workflows { get; }

    public Accounts Accounts { get; }

    public RemoteConfiguration Configuration { get; }

    public Records Records { get; }

    public Functions Functions { get; }

    public Messaging Messaging { get; }

    public WebServices Web { get; }

    /// <summary>While set, reads and writes wait, calls fail with a network error, and nobody answers over
    /// HTTP.</summary>
    public bool IsOffline
    {
        get => _isOffline;
        set
        {
            _isOffline = value;
            _thread.Add(value ? _link.Close : _link.Open);
        }
    }

    /// <summary>For tests: asked about every call by its name, such as "read v1/users/x" or "SignInAsync". A failed
    /// task makes the call fail before it does anything, any other task holds its answer back.</summary>
    public Func<string, Task?>? Interference { get; set; }

    /// <summary>Its address; none if it is a file.</summary>
    internal Uri? Server { get; }

    /// <summary>What this device keeps of this cloud; it may know others.</summary>
    internal string Folder { get; }

    /// <summary>What the cloud, and whoever may send messages, knows this device by. The secret behind it proves
    /// it.</summary>
    internal string Token { get; }

    /// <summary>Mails that this device sends by itself.</summary>
    internal Outbox Outbox { get; }

    /// <summary>None where the cloud itself is here, or where nothing may stay.</summary>
    internal KeptNodes? KeptNodes => _journal?.Nodes;

    /// <summary>What former learners have left here; none where the cloud itself is here.</summary>
    internal Shelf? Shelf => _journal?.Shelf;

    /// <summary>Where events are raised from now on, if the cloud was opened before there was such a place.</summary>
    public void RaiseEventsIn(SynchronizationContext? context) => _events.Context = context;

    /// <summary>Opens the cloud while frames go on. Its events are raised where this was called.</summary>
    public static Task<Cloud> OpenAsync(CloudOptions options)
    {
        EventPoster events = new();
        return Task.Run(() => new Cloud(options, events));
    }

    /// <summary>A copy of a device's folder: whoever is signed in there stays so, on a device of its own.</summary>
    public static void SetApart(string deviceFolder)
    {
        foreach (var file in Directory.GetFiles(deviceFolder, SecretFile, SearchOption.AllDirectories))
            FileRetry.Delete(file);
    }

    /// <summary>A secret of this installation, the same at every start.</summary>
    public string GetInstallationToken() =>
        DeviceFile.ReadOrCreate(Options.DeviceFolder, "installation-token", static () => Secrets.New());

    /// <summary>The node that an absolute address names.</summary>
    public DatabaseReference FromAddress(string address)
    {
        var (host, path) = NodeAddress.Parse(address);
        var database = Array.Find([Database, Workflows], d => d.Host == host);
        return database?.Root.Child(path) ?? throw NodeAddress.Unknown(address);
    }

    /// <summary>Without a network, whether this device knows its learner's nodes well enough to begin with
    /// them.</summary>
    public Task<bool> CanBeginAloneAsync() =>
        Run(null, async () =>
            Accounts.CurrentUser is not null && KeptNodes is { IsEmpty: false } && await IsCutOffAsync());

    /// <summary>Completes when all that was asked before and all that is due is done, and what comes of it has been
    /// posted.</summary>
    public Task SettleAsync() => Run(null, async () => IsConnected ? await Ask(Offline.Waits, "settle") : null);

    public void Dispose()
    {
        // What was asked last should reach a server before the computer is switched off.
        if (_journal is not null && IsConnected)
            SettleAsync().Wait(LongestGreeting);
        if (_thread.Close())
        {
            _link.Dispose();
            _journal?.Dispose();
        }

        Web.Close();
    }

    internal void FindOutdated(string which) => _outdated.TrySetResult(which);

    internal void Post(Action raise) => _events.Post(raise);

    internal long NextId() => ++_lastId;

    /// <summary>Does a job on the device's thread, where it also goes on after whatever it awaits.</summary>
    /// <param name="call">What tests know it by; none if they can't interfere.</param>
    internal Task<T> Run<T>(string? call, Func<Task<T>> job)
    {
        TaskCompletionSource<T> answer = new(TaskCreationOptions.RunContinuationsAsynchronously);
        if (!_thread.Add(() => _ = Begin()))
            answer.SetException(new ObjectDisposedException(nameof(Cloud)));
        return answer.Task;

        async Task Begin()
        {
            try
            {
                var interference = call is null ? null : Interference?.Invoke(call);
                if (interference is { IsFaulted: true })
                    await interference;
                var work = job();
                if (interference is not null)
                    await Task.WhenAll(work, interference).ConfigureAwait(false);
                answer.SetResult(await work);
            }
            catch (Exception error)
            {
                answer.SetException(error);
            }
        }
    }

    /// <summary>Asks the cloud. On the device's thread.</summary>
    internal async Task<object?> Ask(Offline rule, string name, object? data = null)
    {
        // Right after the start nobody knows yet whether there is a network.
        if (rule == Offline.Fails)
            await _firstTry.Task;
        return await _calls.Ask(new Call(name, data, rule));
    }

    /// <summary>Asks for several lasting changes of which all or none outlive this run.</summary>
    internal Task AskEach(string name, IEnumerable<object?> data) =>
        _calls.AskEach([.. data.Select(some => new Call(name, some, Offline.Lasts))]);

    /// <summary>Right after the start one has to wait a little to find out.</summary>
    internal async Task<bool> IsCutOffAsync()
    {
        await Task.WhenAny(_firstTry.Task, Task.Delay(LongestTry));
        return !IsConnected;
    }

    /// <summary>The way is open: the cloud learns who is here, and then all that has waited.</summary>
    internal void Connected() => _calls.Connect(() =>
    {
        GreetAsync().LogErrors();
        Database.Connect();
        Workflows.Connect();
        Messaging.FetchAsync().LogErrors();
    });

    internal void Disconnected()
    {
        _firstTry.TrySetResult();
        _calls.Disconnect();
        Database.Disconnect();
        Workflows.Disconnect();
    }

    /// <summary>What somebody has achieved on this computer is still on its way to a server.</summary>
    internal bool IsBringing => _former?.IsComing == true;

    /// <summary>What somebody has achieved on this computer comes along to a server.</summary>
    internal void TakeAlong(CloudUser user) => _former?.TakeAlong(user);

    /// <summary>Makes it ready, before they are signed in there.</summary>
    internal Task PackAsync(CloudUser user) => _former?.PackAsync(user) ?? Task.CompletedTask;

    /// <summary>The cloud tells something by itself.</summary>
    internal void Hear(string what, object? data)
    {
        CallData told = new(data);
        switch (what)
        {
            case Subscription.Changed:
                _ = Database.Hear(told.Number("id"), told["writes"]) ||
                    Workflows.Hear(told.Number("id"), told["writes"]);
                break;
            case Subscription.Missed:
                _ = Database.Miss(told.Number("id")) || Workflows.Miss(told.Number("id"));
                break;
            case Subscription.Refused:
                CloudException refusal = new(CloudError.PermissionDenied, told.Text("message"));
                _ = Database.Refuse(told.Number("id"), refusal) || Workflows.Refuse(told.Number("id"), refusal);
                break;
            case Accounts.UserChanged:
                Accounts.Hear(data);
                break;
            case Accounts.Mailed:
                Accounts.HearMail(told);
                break;
            case MessageService.Name:
                Messaging.FetchAsync().LogErrors();
                break;
        }
    }

    /// <summary>What had waited for the network when the application ended.</summary>
    private void Resume()
    {
        // First what was there before anything was changed.
        if (Accounts.CurrentUser is { } user)
            TakeAlong(user);
        else if (Accounts.FormerUser is { } former)
            PackAsync(former).LogErrors();
        foreach (var call in _journal!.Read())
        {
            var answer = _calls.Ask(call);
            if (!Database.Resume(call) && !Workflows.Resume(call))
                answer.LogErrors();
        }
    }

    private async Task GreetAsync()
    {
        var session = Accounts.SessionCode;
        // Whoever has signed out without a network still wrote as the user of that session. Once somebody else is here,
        // the cloud knows of it.
        if (session.Length == 0 &&
            _calls.Open.FirstOrDefault(static c =>
                c.Name is nameof(Accounts.SignOutAsync) or nameof(Accounts.DeleteAndSignOutAsync)) is { } signingOut)
            session = new CallData(signingOut.Data).Text("session");
        try
        {
            var user = await Ask(Offline.Ends, "greet", CallData.Of(
                ("secret", _secret), ("journal", _journal?.Secret), ("session", session)));
            Accounts.Greeted(session, user);
        }
        finally
        {
            _firstTry.TrySetResult();
        }
    }
}
