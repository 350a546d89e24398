/*
 * Holds the learner's usage values and connects them to their two stores. The values about the
 * installation can be used from construction on, while those of the profile are null until
 * BeginAsync has loaded them. Recipe creates the model and calls Begin, which loads the profile's
 * values, waits for a sign-in and then starts the coroutine Initialize, which counts the launch.
 * BeginPromise and ReadyPromise mark these two stages, and code that needs finished counts has to
 * wait for the second.
 */
using Modules.Init;
using Orvo.Core.Extensions.Promise;
using Orvo.Core.Persistence;

namespace Orvo.Core.User;

/// <summary>The base of some models. It has no members.</summary>
public abstract class BasicModel;

/// <summary>Reports the learner's first launch as user properties.</summary>
public interface IFirstLaunchAnalytics
{
    /// <summary>
    /// Initialize calls this only on the first launch of an installation, once for the day and once
    /// for the version, with the names from FirstLaunchTimeKey and FirstLaunchVersionKey.
    /// </summary>
    void SetFirstLaunch(string name, string value);
}

/// <summary>How often and since when the learner uses the app. Values about the installation are stored on the device,
/// the others in the learner's profile.</summary>
public partial class UsageModel : BasicModel
{
    /// <summary>The time since the last session after which a new one is counted.</summary>
    public const int MinimumOffSessionMinutes = 60;

    // These values mean that the profile has none yet.
    public const string FirstLaunchInitialValue = "00000000";
    public const string InitialFirstLaunchTime = FirstLaunchInitialValue;
    public const string FirstVersionInitialValue = "0";

    /// <summary>
    /// Differs from the prefix that UsageManager uses, so the two keep separate versions, dates and
    /// counts on the same device.
    /// </summary>
    private const string DeviceKey = "Orvo.Core.User.UsageModel.";
    /// <summary>
    /// Has eight digits like FirstLaunchInitialValue, which therefore sorts before every real day
    /// when compared as text.
    /// </summary>
    private const string DayFormat = "yyyyMMdd";

    private readonly ApplicationPersistentValue<string> _installedVersion = new(DeviceKey + "InstalledVersion");
    private readonly ApplicationPersistentValue<DateTime> _installDate = new(DeviceKey + "InstallDate");
    private readonly ApplicationPersistentValue<DateTime> _upgradeDate = new(DeviceKey + "UpgradeDate");
    private readonly ApplicationPersistentValue<int> _sinceInstall = new(DeviceKey + "SessionCountSinceInstall");
    private readonly ApplicationPersistentValue<int> _sinceUpgrade = new(DeviceKey + "SessionCountSinceUpgrade");
    /// <summary>
    /// This field and the four below stay null until BeginAsync sets them. Read them through
    /// Loaded, which turns an early access into a clear exception.
    /// </summary>
    private IObservablePersistentValue<string>? _firstLaunch;
    private IObservablePersistentValue<string>? _firstVersion;
    private IObservablePersistentValue<int>? _sessionCount;
    private IObservablePersistentValue<DateTime>? _sessionBegin;
    private IObservablePersistentValue<DateTime>? _sessionEnd;

    public UsageModel()
    {
        // The lambdas look up the callback at each change, so one that is assigned after
        // construction is still called.
        _installedVersion.OnValueChanged += value => OnInstalledVersionChanged?.Invoke(value);
        _installDate.OnValueChanged += value => OnInstallDateChanged?.Invoke(value);
        _upgradeDate.OnValueChanged += value => OnUpgradeDateChanged?.Invoke(value);
        _sinceInstall.OnValueChanged += value => OnSessionCountSinceInstallChanged?.Invoke(value);
        _sinceUpgrade.OnValueChanged += value => OnSessionCountSinceUpgradeChanged?.Invoke(value);
    }

    public Action? OnInstall { get; set; }
    public Action? OnUpgrade { get; set; }
    public Action? OnBeginSession { get; set; }
    public Action<string>? OnFirstLaunchChanged { get; set; }
    public Action<int>? OnSessionCountChanged { get; set; }
    public Action<DateTime>? OnSessionBeginDateChanged { get; set; }
    public Action<DateTime>? OnSessionEndDateChanged { get; set; }
    public Action<string>? OnInstalledVersionChanged { get; set; }
    public Action<DateTime>? OnInstallDateChanged { get; set; }
    public Action<DateTime>? OnUpgradeDateChanged { get; set; }
    public Action<int>? OnSessionCountSinceInstallChanged { get; set; }
    public Action<int>? OnSessionCountSinceUpgradeChanged { get; set; }

    /// <summary>
    /// Set at the end of Initialize. Until then OnEnterForeground and OnEnterBackground do nothing,
    /// so they can't reach profile values that aren't loaded or count a session too early.
    /// </summary>
    public bool IsInitialized { get; private set; }

    /// <summary>Resolves when the values of the profile have been loaded.</summary>
    public Promise<UsageModel> BeginPromise { get; } = new();

    /// <summary>Resolves when this launch has been counted.</summary>
    public Promise<UsageModel> ReadyPromise { get; } = new();

    public string InstalledVersion { get => _installedVersion.Value; set => _installedVersion.Value = value; }
    /// <summary>
    /// Written in UTC, as is UpgradeDate, whereas the session dates are written in local time.
    /// </summary>
    public DateTime InstallDate { get => _installDate.Value; set => _installDate.Value = value; }
    public DateTime UpgradeDate { get => _upgradeDate.Value; set => _upgradeDate.Value = value; }
    public int SessionCountSinceInstall { get => _sinceInstall.Value; set => _sinceInstall.Value = value; }
    public int SessionCountSinceUpgrade { get => _sinceUpgrade.Value; set => _sinceUpgrade.Value = value; }

    /// <summary>The day of the learner's first launch on any device, as "yyyyMMdd".</summary>
    public virtual string FirstLaunch { get => Loaded(_firstLaunch).Value; set => Loaded(_firstLaunch).Value = value; }

    /// <summary>
    /// The version with which the learner began on any device. On a new device, Install copies it
    /// to InstalledVersion.
    /// </summary>
    public virtual string FirstVersion
    {
        get => Loaded(_firstVersion).Value;
        set => Loaded(_firstVersion).Value = value;
    }

    public virtual int SessionCount { get => Loaded(_sessionCount).Value; set => Loaded(_sessionCount).Value = value; }
    public virtual DateTime SessionBeginDate
    {
        get => Loaded(_sessionBegin).Value;
        set => Loaded(_sessionBegin).Value = value;
    }

    /// <summary>
    /// While a session runs, this equals its beginning. It moves on when the app enters the
    /// background, and the next session is judged by the time since then.
    /// </summary>
    public virtual DateTime SessionEndDate
    {
        get => Loaded(_sessionEnd).Value;
        set => Loaded(_sessionEnd).Value = value;
    }

    /// <summary>
    /// Turns false once RecordInstallation has stored a version.
    /// </summary>
    public bool IsFirstInstall => !_installedVersion.Exists;

    /// <summary>
    /// Doesn't check whether a version is stored, so Initialize evaluates it only after Install has
    /// had its turn.
    /// </summary>
    public bool IsUpgradeInstall => InstalledVersion != AppVersion;

    // The names of the user properties in analytics.
    public string FirstLaunchTimeKey => AppName + "_1st";

    public string FirstLaunchVersionKey => AppName + "_1st_ver";

    private static string AppVersion => Stage.Running.Host.Program.Version;

    /// <summary>
    /// The last part of the program's id in lower case: "com.sample.Reader" gives "reader", and so
    /// the property names "reader_1st" and "reader_1st_ver".
    /// </summary>
    private static string AppName => Stage.Running.Host.Program.Id.Split('.')[^1].ToLowerInvariant();

    private static DateTime Now => Stage.Running.Clock.LocalNow.LocalDateTime;

    private static DateTime UtcNow => Stage.Running.Clock.UtcNow.UtcDateTime;

    private static IObservablePersistentValue<T> Loaded<T>(IObservablePersistentValue<T>? value) =>
        value ?? throw new InvalidOperationException("The profile's values are not there yet.");

    /// <summary>
    /// Only registers the recipe. No model is created until it runs.
    /// </summary>
    public static void InitializeInternal() => ServiceManager.AddRecipe(Recipe);

    public static async Task<UsageModel> Recipe()
    {
        var services = ServiceManager.ResolveFor<UsageModel>();
        // Both services are requested before either is awaited, so their waiting times overlap.
        var (user, factory) =
            (services.Async<IAuthenticatedUser>(), services.Async<IUserProfilePersistentValueFactory>());
        UsageModel model = new();
        // Begin's promise resolves only after a sign-in, so whoever awaits the recipe waits for
        // the learner too.
        return await model.Begin(await user, await factory, await services.Async<IFirstLaunchAnalytics>());
    }

    /// <summary>Loads the values of the profile, and counts this launch as soon as a learner has signed in.</summary>
    public virtual Promise<UsageModel> Begin(
        IObservable<IUserIdentity?> user, IUserProfilePersistentValueFactory propFactory,
        IFirstLaunchAnalytics analytics)
    {
        Log.Message("UsageModel.Begin");
        Contract.Precondition(!IsInitialized, "The usage model runs already.");
        // The outcome is passed to a promise that exists since construction, so others can wait on
        // BeginPromise before Begin is called.
        BeginAsync(user, propFactory, analytics).PromiseOnMainThread().Forward(BeginPromise);
        return BeginPromise;
    }

    private async Task<UsageModel> BeginAsync(
        IObservable<IUserIdentity?> user, IUserProfilePersistentValueFactory factory, IFirstLaunchAnalytics analytics)
    {
        // All five values are requested first and awaited afterwards, so that they load side by
        // side. The second argument is the value for a profile that has none.
        var firstLaunch = factory.CreateForKey("usage/first_launch", FirstLaunchInitialValue);
        var firstVersion = factory.CreateForKey("usage/first_version", FirstVersionInitialValue);
        var count = factory.CreateForKey("usage/session_count", 0);
        var begin = factory.CreateForKey("usage/session_begin", Now);
        // With this default, the last session of a new profile lies far more than 60 minutes back,
        // so UpdateSessionStatus counts the first launch as a session.
        var end = factory.CreateForKey("usage/session_end", DateTime.MinValue);
        (_firstLaunch, _firstVersion, _sessionCount) = (await firstLaunch, await firstVersion, await count);
        (_sessionBegin, _sessionEnd) = (await begin, await end);
        _firstLaunch.OnValueChanged += OnFirstLaunchChanged;
        _sessionCount.OnValueChanged += OnSessionCountChanged;
        _sessionBegin.OnValueChanged += OnSessionBeginDateChanged;
        _sessionEnd.OnValueChanged += OnSessionEndDateChanged;
        var identity = await user.WaitFor(known => known is not null);
        // Has to come after the fields are set, since Initialize reads FirstLaunch at once. It
        // isn't awaited: BeginPromise can resolve while Initialize still waits for a first launch
        // that isn't empty.
        CoroutineHost.StartCoroutine(Initialize(identity?.Uid, analytics));
        return this;
    }
}
