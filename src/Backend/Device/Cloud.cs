namespace Backend;

/// <summary>The application's connection to the cloud, which is either a file on this computer or a server. In the
/// cloud's code, this side of the connection is called the device. Calls complete on pool threads; events are raised in
/// the synchronization context in which the cloud was opened.</summary>
public sealed class Cloud : IDisposable
{
    private static readonly TimeSpan GreetingTimeout = TimeSpan.FromSeconds(1);

    private const string SecretFile = "message-token";

    /// <summary>How long to wait for the first connection before the device counts as offline. Some networks drop
    /// packets without an error.</summary>
    private static readonly TimeSpan ConnectTimeout = TimeSpan.FromSeconds(3);

    private readonly EventPoster _events;
    private readonly CloudThread _thread;
    private readonly ILink _link;
    private readonly CallQueue _calls;
    private readonly Journal? _journal;
    private readonly LocalCloudImport? _localImport;
    private readonly string _secret;
    private readonly TaskCompletionSource _firstAttempt = new();
    private readonly TaskCompletionSource<string> _outdated = new(TaskCreationOptions.RunContinuationsAsynchronously);
    private long _lastId;
    private volatile bool _isOffline;

    public Cloud(CloudOptions options)
        : this(options, new EventPoster()) { }

    private Cloud(CloudOptions options, EventPoster events)
    {
        (Options, _events) = (options, events);
        Directory.CreateDirectory(options.DeviceFolder);
        InstallationId = DeviceFile.ReadOrCreate(options.DeviceFolder, "device-id", () => Guid.NewGuid().ToString("N"));
        Server = CloudOptions.IsServerUrl(options.Location, out var server) ? server : null;
        Folder = Server is null ? options.DeviceFolder : ServerLink.GetServerFolder(options.DeviceFolder, server);
        _secret = DeviceFile.ReadOrCreate(Folder, SecretFile, static () => Secrets.Create());
        DeviceToken = Secrets.Digest(_secret);
        Outbox = new Outbox(Path.GetFullPath(Path.Combine(options.DeviceFolder, "outbox")));
        Database = new Database(this, NodeNames.DefaultTree, CloudHosts.Database);
        Workflows = new Database(this, NodeNames.WorkflowTree, CloudHosts.Workflows);
        LocalCloudImport.ApplySignOut(options);
        Accounts = new Accounts(this);
        Messaging = new Messaging(this);
        Configuration = new RemoteConfiguration(this);
        Recorder = new EventRecorder(this);
        Functions = new Functions(this);
        _link = Server is null ? new FileLink(this) : new ServerLink(this, server);
        _thread = _link.Thread;
        _journal = Server is null ? null : new Journal(Folder, options.EnablePersistence);
        _localImport = Server is null ? null : new LocalCloudImport(this);
        _calls = new CallQueue(_link, _journal);
        Web = new WebServices(this, _link);
        if (_journal is not null)
            _thread.Enqueue(Resume);
        _thread.Enqueue(_link.Open);
        _thread.Enqueue(Outbox.DeleteExpired);
        _thread.Start();
        // Wait for the first answer: another device may have ended the session, and no user must appear signed in then.
        _firstAttempt.Task.Wait(GreetingTimeout);
    }

    /// <summary>Raised when the cloud can be reached, at the start and after each interruption.</summary>
    public event Action? Connected;

    public CloudOptions Options { get; }

    /// <summary>Whether the cloud is a server, and not a file on this computer.</summary>
    public bool IsServer => _journal is not null;

    public bool IsConnected => _calls.IsConnected;

    /// <summary>Why the server can't be reached; null while it can be reached, and before the first attempt has
    /// ended.</summary>
    public string? ConnectionError => IsConnected ? null : (_link as ServerLink)?.LastError;

    /// <summary>Completes if this program or the server is too old for the other one. The result is a message for the
    /// user that says which. Calls wait until it is updated.</summary>
    public Task<string> Outdated => _outdated.Task;

    /// <summary>The random id of this installation.</summary>
    public string InstallationId { get; }

    /// <summary>The path of the damaged file, if the cloud's file had to be repaired at the start; otherwise
    /// null.</summary>
    public string? DamagedFile => (_link as FileLink)?.DamagedFile;

    /// <summary>The new path of the file of an earlier version of the program, if this start has found one that can't
    /// be read any more; otherwise null.</summary>
    public string? SetAsideFile => (_link as FileLink)?.SetAsideFile;

    public Database Database { get; }

    /// <summary>A separate tree of nodes, for workflows.</summary>
    public Database Workflows { get; }

    public Accounts Accounts { get; }

    public RemoteConfiguration Configuration { get; }

    public EventRecorder Recorder { get; }

    public Functions Functions { get; }

    public Messaging Messaging { get; }

    public WebServices Web { get; }

    /// <summary>Whether somebody uses this device without an account, since the last user has signed out without a
    /// network. Set by the application, which stores what they do.</summary>
    public bool HasGuest { get; set; }

    /// <summary>Simulates a missing network: reads and writes wait, other calls and HTTP requests fail.</summary>
    public bool SimulatesOffline
    {
        get => _isOffline;
        set
        {
            _isOffline = value;
            _thread.Enqueue(value ? _link.Close : _link.Open);
        }
    }

    /// <summary>For tests: called before each call with its name, such as "read v1/users/x" or "SignInAsync". A failed
    /// task makes the call fail before it begins; any other task delays the answer.</summary>
    public Func<string, Task?>? Interceptor { get; set; }

    /// <summary>The server's URL; null if the cloud is a file.</summary>
    internal Uri? Server { get; }

    /// <summary>The device's folder for this cloud. Each server has its own.</summary>
    internal string Folder { get; }

    /// <summary>The public id by which the cloud addresses messages to this device. It is the digest of the device's
    /// secret.</summary>
    internal string DeviceToken { get; }

    /// <summary>The folder for mails that this device writes.</summary>
    internal Outbox Outbox { get; }

    /// <summary>The device's copy of the server's nodes; null if the cloud is a file, or if the options allow no
    /// copy.</summary>
    internal NodeCache? NodeCache => _journal?.NodeCache;

    /// <summary>Changes of signed-out users that wait for their next sign-in; null if the cloud is a file.</summary>
    internal ChangeArchive? ChangeArchive => _journal?.ChangeArchive;

    /// <summary>Sets the context in which events are raised, if the cloud was opened before there was one.</summary>
    public void SetEventContext(SynchronizationContext? context) => _events.Context = context;

    /// <summary>Opens the cloud on a pool thread. Events are raised in the caller's context.</summary>
    public static Task<Cloud> OpenAsync(CloudOptions options)
    {
        EventPoster events = new();
        return Task.Run(() => new Cloud(options, events));
    }

    /// <summary>Gives a copied device folder a new identity, so that the cloud sees another device. Its user stays
    /// signed in.</summary>
    public static void ResetIdentity(string deviceFolder)
    {
        foreach (var file in Directory.GetFiles(deviceFolder, SecretFile, SearchOption.AllDirectories))
            FileRetry.Delete(file);
    }

    /// <summary>Returns the secret of this installation, which is the same at every start.</summary>
    public string GetInstallationToken() =>
        DeviceFile.ReadOrCreate(Options.DeviceFolder, "installation-token", static () => Secrets.Create());

    /// <summary>Returns the node with a URL like <see cref="DatabaseReference.Url"/>.</summary>
    public DatabaseReference FromUrl(string address)
    {
        var (host, path) = NodeUrl.Parse(address);
        var database = Array.Find([Database, Workflows], d => d.Host == host);
        return database?.Root.Child(path) ?? throw NodeUrl.CreateUnknownHostError(address);
    }

    /// <summary>Whether the application can start without a network: there is none now, but a signed-in user and a copy
    /// of their nodes on this device, or a guest.</summary>
    public Task<bool> CanStartOfflineAsync() => Run(null, async () =>
        (Accounts.CurrentUser is null ? HasGuest : NodeCache is { IsEmpty: false }) && await IsUnreachableAsync());

    /// <summary>Deletes what a user has left in files on this device, besides the account itself: mails, damaged files
    /// that were repaired, and the progress that a server has copied.</summary>
    /// <param name="uid">Null for a guest without an account.</param>
    /// <param name="keepsAccount">Whether the account stays, so that nothing may go that only this device has.</param>
    public Task DeleteTracesAsync(string? uid, bool keepsAccount) => Run(null, async () =>
    {
        Outbox.DeleteMailsOf(uid);
        // The user may have begun as a guest without an account.
        if (!keepsAccount)
            Outbox.DeleteMailsOf(null);
        if (_localImport is not null && uid is not null)
            await _localImport.DeleteAsync(uid, keepsAccount);
        else if (!keepsAccount)
            DamagedFiles.DeleteAll(Options.Location);
        return true;
    });

    /// <summary>Completes when all earlier calls and due tasks are done and their events are posted. Completes at once
    /// without a network.</summary>
    public Task SettleAsync() =>
        Run(null, async () => IsConnected ? await CallAsync(OfflineRule.Wait, "settle") : null);

    public void Dispose()
    {
        // Give the last calls a moment to reach the server.
        if (_journal is not null && IsConnected)
            SettleAsync().Wait(GreetingTimeout);
        if (_thread.Close())
        {
            _link.Dispose();
            _journal?.Dispose();
        }

        Web.Close();
    }

    /// <summary>Deletes this device's copy of the server's nodes.</summary>
    internal void DeleteCachedNodes() => _journal?.DeleteNodes();

    internal void ReportOutdated(string message) => _outdated.TrySetResult(message);

    internal void PostEvent(Action raise) => _events.Post(raise);

    internal long NextId() => ++_lastId;

    /// <summary>Runs a job on the device's thread, including what follows its awaits.</summary>
    /// <param name="call">The name for tests that intercept calls; null if they can't intercept this one.</param>
    internal Task<T> Run<T>(string? call, Func<Task<T>> job)
    {
        TaskCompletionSource<T> answer = new(TaskCreationOptions.RunContinuationsAsynchronously);
        if (!_thread.Enqueue(() => _ = Begin()))
            answer.SetException(new ObjectDisposedException(nameof(Cloud)));
        return answer.Task;

        async Task Begin()
        {
            try
            {
                var interception = call is null ? null : Interceptor?.Invoke(call);
                if (interception is { IsFaulted: true })
                    await interception;
                var work = job();
                if (interception is not null)
                    await Task.WhenAll(work, interception).ConfigureAwait(false);
                answer.SetResult(await work);
            }
            catch (Exception error)
            {
                answer.SetException(error);
            }
        }
    }

    /// <summary>Calls the cloud and returns its answer. Must run on the device's thread.</summary>
    internal async Task<object?> CallAsync(OfflineRule rule, string name, object? data = null)
    {
        // Wait for the first attempt to connect: until then, it isn't known whether there is a network.
        if (rule == OfflineRule.Fail)
            await _firstAttempt.Task;
        return await _calls.SendAsync(new Call(name, data, rule));
    }

    /// <summary>Makes several calls that outlive a restart. They are saved together: all or none.</summary>
    internal Task CallEachAsync(string name, IEnumerable<object?> data) =>
        _calls.SendEachAsync([.. data.Select(item => new Call(name, item, OfflineRule.Persist))]);

    /// <summary>Whether the cloud can't be reached. Right after the start, waits for the first attempt to
    /// connect.</summary>
    internal async Task<bool> IsUnreachableAsync()
    {
        await Task.WhenAny(_firstAttempt.Task, Task.Delay(ConnectTimeout));
        return !IsConnected;
    }

    /// <summary>Called when a connection is open. Identifies the device, then sends the calls that have
    /// waited.</summary>
    internal void OnConnected() => _calls.Connect(() =>
    {
        GreetAsync().LogErrors();
        Database.Listeners.OnConnected();
        Workflows.Listeners.OnConnected();
        Messaging.FetchAsync().LogErrors();
        PostEvent(() => Connected?.Invoke());
    });

    internal void OnDisconnected()
    {
        _firstAttempt.TrySetResult();
        _calls.Disconnect();
        Database.Listeners.OnDisconnected();
        Workflows.Listeners.OnDisconnected();
    }

    /// <summary>Whether progress from the cloud file on this computer is still being copied to the server.</summary>
    internal bool IsImporting => _localImport?.IsRunning == true;

    /// <summary>Copies a user's progress from the cloud file on this computer to the server.</summary>
    internal void ImportLocalData(CloudUser user) => _localImport?.Import(user);

    /// <summary>Reads a user's progress from the cloud file on this computer before they are signed in on the
    /// server.</summary>
    internal Task PrepareImportAsync(CloudUser user) => _localImport?.PrepareAsync(user) ?? Task.CompletedTask;

    /// <summary>Handles a notification of the cloud.</summary>
    internal void OnEvent(string eventName, object? data)
    {
        CallData details = new(data);
        var listenerId = details.GetNumber("id");
        switch (eventName)
        {
            // A listener belongs to one of the two trees.
            case Notifications.Changed:
                _ = Database.Listeners.OnChanged(listenerId, details["writes"])
                    || Workflows.Listeners.OnChanged(listenerId, details["writes"]);
                break;
            case Notifications.Missed:
                _ = Database.Listeners.OnMissed(listenerId) || Workflows.Listeners.OnMissed(listenerId);
                break;
            case Notifications.Refused:
                CloudException refusal = new(CloudError.PermissionDenied, details.GetText("message"));
                _ = Database.Listeners.OnRefused(listenerId, refusal)
                    || Workflows.Listeners.OnRefused(listenerId, refusal);
                break;
            case Notifications.User:
                Accounts.OnUserChanged(data);
                break;
            case Notifications.Mail:
                Accounts.OnMail(details);
                break;
            case Notifications.Messages:
                Messaging.FetchAsync().LogErrors();
                break;
        }
    }

    /// <summary>Repeats the calls that had no answer when the application ended.</summary>
    private void Resume()
    {
        // Copy the progress first, since the waiting calls may change it.
        if (Accounts.CurrentUser is { } user)
            ImportLocalData(user);
        else if (Accounts.LocalFileUser is { } former)
            PrepareImportAsync(former).LogErrors();
        foreach (var call in _journal!.Read())
        {
            var answer = _calls.SendAsync(call);
            if (!Database.Resume(call) && !Workflows.Resume(call))
                answer.LogErrors();
        }
    }

    private async Task GreetAsync()
    {
        var session = Accounts.SessionCode;
        // After a sign-out without a network, earlier writes still wait and need that session. Once another user has
        // signed in, the cloud has been told of the sign-out.
        if (session.Length == 0 &&
            _calls.Unanswered.FirstOrDefault(static c =>
                c.Name is nameof(Accounts.SignOutAsync) or nameof(Accounts.DeleteAndSignOutAsync)) is { } signingOut)
        {
            session = new CallData(signingOut.Data).GetText("session");
        }

        try
        {
            var user = await CallAsync(OfflineRule.Drop, "greet", CallData.CreateMap(
                ("secret", _secret), ("journal", _journal?.SecretId), ("session", session)));
            Accounts.OnGreeted(session, user);
        }
        finally
        {
            _firstAttempt.TrySetResult();
        }
    }
}
