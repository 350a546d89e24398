/*
 * Registers with the service manager how the cloud services are created, and connects them to one
 * another. Initialize adds the recipes; the Init methods run later and wait for the services they
 * need, and through the profile some of them wait until a user has signed in. The profile,
 * session, scheduler and workflows then follow the user through observables that yield a database
 * node, or null while there is none, so a change of user needs no new service. PrefetchProfile
 * works apart from this, without an instance, and ErrorReporter passes logged errors on to the
 * recorder.
 */
using Backend;
using Modules.Init;
using Modules.Scheduler;
using Orvo.Core.Persistence;
using Orvo.Core.User;
using Orvo.Remoting;
using Orvo.Remoting.Analytics;
using Orvo.Workflow;
using Ostra.Cloud.Attribution;

namespace Ostra.Cloud.Firebase;

using Orvo.Core;

/// <summary>Which service runs the published workflows.</summary>
public enum WorkflowServiceMode
{
    /// <summary>
    /// No recipe for a WorkflowVirtualMachine is added here, so a service that depends on one must
    /// get it from elsewhere.
    /// </summary>
    None,
    FirebaseWorkflows,

    /// <summary>A service that accepts all calls, but runs no workflow.</summary>
    DummyWorkflows,
}

/// <summary>Tells the service manager how to create each service that uses the cloud. They are created when another
/// service first asks for them.</summary>
public sealed class FirebaseService(global::Backend.Cloud cloud) : ServicePluginObject, IFirebaseConfiguration
{
    /// <summary>
    /// PrefetchProfile is static and builds its path from these constants, while
    /// InitFirebaseUserProfile uses SchemaVersion. Reading ahead helps only while both give the
    /// same path, such as v1/users/{uid}/{storage path}.
    /// </summary>
    private const string Schema = "v1";
    private const string Users = "users";

    public string Url => cloud.Database.Root.Url;

    public string SchemaVersion { get; init; } = Schema;

    public string WorkflowUrl => cloud.Workflows.Root.Url;

    public string SchedulerPath { get; init; } = "queue-v1";

    public WorkflowServiceMode WorkflowMode { get; init; } = WorkflowServiceMode.FirebaseWorkflows;

    public bool AutomaticAnonymousLogin { get; init; } = true;

    public bool AutomaticAnonymousSignup { get; init; } = true;

    public bool EnablePersistence => cloud.Options.EnablePersistence;

    /// <summary>Starts to read the profile of the learner who is signed in, while the window opens.</summary>
    public static void PrefetchProfile(
        global::Backend.Cloud cloud, string storagePath, IReadOnlyList<HistoryCollection> historyCollections)
    {
        if (cloud.Accounts.CurrentUser is not { } user)
            return;
        var profile = cloud.Database.Root.Child(Schema).Child(Users).Child(user.Uid).Child(storagePath);
        // One call covers all the paths; collections that can create a reader are also read ahead
        // with it below.
        profile.ReadAhead([.. historyCollections.Select(static collection => collection.Path)]);
        foreach (var collection in historyCollections)
        {
            if (collection.CreateReader is { } createReader)
                profile.Child(collection.Path).ReadAhead(createReader);
        }
    }

    public override void Initialize()
    {
        // Comes first, so that errors logged while the recipes are added and used are already
        // reported.
        Stage.GetState<ErrorReporter>().Begin(cloud.Recorder);
        // The delegate type is spelled out because a bare lambda would return a FirebaseService,
        // and the recipe should stand for the interface.
        ServiceManager.AddRecipe(new Func<IFirebaseConfiguration>(() => this));
        ServiceManager.AddRecipe(() => cloud);
        ServiceManager.AddRecipe(InitFirebaseInstance);
        AuthenticatedDevice.Initialize();
        ServiceManager.AddRecipe(InitFirebaseAuthenticationService);
        ServiceManager.AddRecipe(InitFirebaseUserProfile);
        ServiceManager.AddRecipe(InitFirebaseAnalytics);
        ServiceManager.AddRecipe(InitFirstLaunchAnalytics);
        ServiceManager.AddRecipe(new StartupSignIn(cloud).InitFirebaseAuthenticatedUser);
        ServiceManager.AddRecipe(InitFirebaseProfileValueFactory);
        ServiceManager.AddRecipe(InitRemoteConfig);
        ServiceManager.AddRecipe(InitExclusiveSession);
        ServiceManager.AddRecipe(InitFirebaseNotifications);
        ServiceManager.AddRecipe(InitScheduler);
        ServiceManager.AddRecipe(InitServiceIdProvider);
        // In both modes the recipe is for WorkflowVirtualMachine; the cast keeps the private type
        // DummyWorkflows out of it. With None, neither branch applies.
        if (WorkflowMode == WorkflowServiceMode.DummyWorkflows)
            ServiceManager.AddRecipe(static () => (WorkflowVirtualMachine)new DummyWorkflows());
        else if (WorkflowMode == WorkflowServiceMode.FirebaseWorkflows)
            ServiceManager.AddRecipe(InitWorkflows);
    }

    /// <summary>
    /// The id is read once and stays fixed, while the token is the notification service's own
    /// observable and can change later.
    /// </summary>
    private async Task<FirebaseInstance> InitFirebaseInstance()
    {
        var messages = await ServiceManager.DependOn<FirebaseNotificationService>(typeof(FirebaseInstance));
        return new(new Observable<string?>(cloud.Recorder.InstanceId), messages.FcmToken);
    }

    private async Task<IAuthenticationService> InitFirebaseAuthenticationService() => new FirebaseAuthenticationService(
        new FirebaseAuthenticationProvider(cloud.Accounts),
        new FirebaseAuthTokenSource(
            cloud, await ServiceManager.DependOn<AuthenticatedDevice>(typeof(IAuthenticationService))));

    /// <summary>
    /// Returns without waiting: the permission and the attribution id are settled in tasks that
    /// aren't awaited here, with LogErrors attached for their failures.
    /// </summary>
    private Task<FirebaseAnalytics> InitFirebaseAnalytics()
    {
        FirebaseAnalytics analytics = new(cloud.Recorder);
        // A recorder that is already enabled is left so; only for a disabled one is the permission
        // looked up, from the country.
        if (!cloud.Recorder.IsEnabled)
            UpdateRecordsPermission().LogErrors();
        if (ServiceManager.HasRecipeFor(typeof(IAttributionServiceIdProvider)))
            SetAttributionId(analytics).LogErrors();
        return Task.FromResult(analytics);
    }

    private static async Task<IFirstLaunchAnalytics> InitFirstLaunchAnalytics() =>
        await ServiceManager.DependOn<FirebaseAnalytics>(typeof(IFirstLaunchAnalytics));

    private async Task UpdateRecordsPermission() =>
        cloud.Recorder.IsEnabled = AttributionConnector.IsReportingAllowed(await AttributionService.FindCountry());

    /// <summary>Adds the attribution id once it is known. Events don't wait for it.</summary>
    private static async Task SetAttributionId(FirebaseAnalytics analytics)
    {
        var attribution = await ServiceManager.DependOn<IAttributionServiceIdProvider>(typeof(FirebaseAnalytics));
        Log.Message($"[Firebase] Setting AppsFlyer ID: {attribution.ServiceId}");
        analytics.AppsFlyerId = attribution.ServiceId;
    }

    /// <summary>
    /// Finishes only once a user is signed in, so whatever depends on the profile waits too. Later
    /// the cursor derives the node from the current user: with uid "u7" it is v1/users/u7/{storage
    /// path}, and without a uid it is null. Users of the profile must therefore expect null even
    /// after this wait.
    /// </summary>
    private async Task<FirebaseUserProfile> InitFirebaseUserProfile()
    {
        var services = ServiceManager.ResolveFor<FirebaseUserProfile>();
        var identity = await services.Service<IAppIdentityConfiguration>();
        var user = await services.Service<IAuthenticatedUser>();
        await user.WaitFor(static learner => learner is not null);
        var users = cloud.FromUrl(Url).Child(SchemaVersion).Child(Users);
        return new FirebaseUserProfile(user.Cursor(learner =>
            string.IsNullOrEmpty(learner?.Uid) ? null : users.Child(learner.Uid).Child(identity.AppStoragePath)));
    }

    /// <summary>Creates a factory for values in the profile of the learner who signs in first. Learners who sign in
    /// later don't change it.</summary>
    private static async Task<IUserProfilePersistentValueFactory> InitFirebaseProfileValueFactory()
    {
        var profile = await ServiceManager.DependOn<FirebaseUserProfile>(typeof(IUserProfilePersistentValueFactory));
        return new FirebaseProfilePersistentValueFactory((await profile.WaitFor(static node => node is not null))!);
    }

    private Task<IRemoteConfig> InitRemoteConfig() => new FirebaseRemoteConfig(cloud).Begin();

    private FirebaseNotificationService InitFirebaseNotifications() => new(cloud.Messaging);

    /// <summary>
    /// The session object stays the same while its owner node follows the profile: another user's
    /// profile brings another owner node, and no profile brings null.
    /// </summary>
    private static async Task<IExclusiveSession> InitExclusiveSession()
    {
        var profile = await ServiceManager.DependOn<FirebaseUserProfile>(typeof(IExclusiveSession));
        FirebaseExclusiveSession session = new();
        profile.Cursor(static node => node?.Child("owner"))
            .Subscribe(node => session.OwnerNode = node, ObservableSubscription.Hot);
        return session;
    }

    /// <summary>
    /// Creates one scheduler whose queue is fixed and has no uid in its path, while the profile,
    /// user id and workflow node are replaced as the user changes. The workflow node lies below
    /// WorkflowUrl, the queue below Url.
    /// </summary>
    private async Task<IScheduler> InitScheduler()
    {
        var services = ServiceManager.ResolveFor<IScheduler>();
        var profile = await services.Service<FirebaseUserProfile>();
        var user = await services.Service<IAuthenticatedUser>();
        var identity = await services.Service<IAppIdentityConfiguration>();
        FirebaseScheduler scheduler = new() { Queue = cloud.FromUrl(Url).Child(SchedulerPath) };
        profile.Subscribe(node => scheduler.UserProfile = node, ObservableSubscription.Hot);
        user.Subscribe(learner => scheduler.UserId = learner?.Uid, ObservableSubscription.Hot);
        GetWorkflowVmNode(identity, user).Subscribe(node => scheduler.WorkflowVm = node, ObservableSubscription.Hot);
        return scheduler;
    }

    /// <summary>
    /// Feeds the virtual machine a node that is null both when nobody is signed in and when this
    /// device doesn't own the session. For uid "u7" it is users/u7 below the workflow root while
    /// the device is owner, null once it isn't, and the node again if ownership returns.
    /// </summary>
    private async Task<WorkflowVirtualMachine> InitWorkflows()
    {
        var services = ServiceManager.ResolveFor<WorkflowVirtualMachine>();
        var (identity, user, configuration) =
            await services.Async<IAppIdentityConfiguration, IAuthenticatedUser, IRemoteConfig>();
        var session = await services.Service<IExclusiveSession>();
        // If the learner has gone on with another device, workflows run there.
        var node = GetWorkflowVmNode(identity, user).ZipWith(
            session, static (stateNode, owner) => owner.IsOwner ? stateNode : null);
        return await new FirebaseVirtualMachine(cloud, GetWorkflowRoot(identity))
            .Begin(node, configuration, workflowOptionPrefix: "tov_", identity.WorkflowDelegate);
    }

    /// <summary>
    /// Used for the virtual machine and for the nodes of the users, so that both lie below the same
    /// root.
    /// </summary>
    private DatabaseReference GetWorkflowRoot(IAppIdentityConfiguration identity) =>
        cloud.FromUrl(WorkflowUrl).Child(identity.WorkflowStoragePath);

    /// <summary>The node with the workflows of the learner who is signed in.</summary>
    private IObservable<DatabaseReference?> GetWorkflowVmNode(
        IAppIdentityConfiguration identity, IAuthenticatedUser user)
    {
        var users = GetWorkflowRoot(identity).Child("users");
        return user.Cursor(learner => string.IsNullOrEmpty(learner?.Uid) ? null : users.Child(learner.Uid));
    }

    private Task<IFirebaseServiceIdProvider> InitServiceIdProvider() =>
        Task.FromResult<IFirebaseServiceIdProvider>(
            new FirebaseServiceIdProvider { ServiceId = cloud.Recorder.InstanceId });

    /// <summary>The installation's id, and the token by which the cloud sends it messages.</summary>
    public sealed record FirebaseInstance(IObservable<string?> Id, IObservable<string?> Token);

    private sealed class FirebaseServiceIdProvider : ServiceIdProvider, IFirebaseServiceIdProvider;

    /// <summary>Runs no workflows.</summary>
    private sealed class DummyWorkflows : WorkflowVirtualMachine
    {
        public override string UserId => "";

        /// <summary>
        /// The empty bodies here and below let callers use the service without asking which mode is
        /// set.
        /// </summary>
        public override void SchedulePushMessage(
            DateTime timeToSend, string fiberId, string waitAddress, object? notification)
        {
        }

        public override void ResetFiber(
            string id, Dictionary<string, object?> fiberData, bool immediately = false,
            bool enableLocalExecution = false)
        {
        }

        public override void SetSuperParameter(string name, object? value, DateTime timestamp) { }

        public override void SetProperty(string name, object? value, DateTime timestamp) { }

        protected override void Wake() { }
    }

    /// <summary>Sends the errors in the log to the cloud's records.</summary>
    private sealed class ErrorReporter : IDisposable
    {
        private EventRecorder? _records;

        public void Begin(EventRecorder records)
        {
            _records = records;
            // Removing the handler first, which does nothing if it isn't there, leaves a single
            // subscription even after a second Begin. Otherwise each error would be reported
            // twice.
            LogOutput.LineWrittenOnMainThread -= OnEngineLog;
            LogOutput.LineWrittenOnMainThread += OnEngineLog;
        }

        public void Dispose() => LogOutput.LineWrittenOnMainThread -= OnEngineLog;

        private void OnEngineLog(LogLine line)
        {
            if (line.Level != LogLevel.Error)
                return;
            try
            {
                _records?.LogError(PrivacyFilter.Redact(line.Text), PrivacyFilter.Redact(line.StackTrace));
            }
            catch (Exception error)
            {
                // Logged as a message, not as an error: an error would come back to this handler,
                // could fail again and go on without end.
                Log.Message(error.ToString());
            }
        }
    }
}
