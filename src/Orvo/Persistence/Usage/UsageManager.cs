/*
 * Decides at start, by comparing the version stored on the device with the running one, whether
 * this is an installation, an upgrade or an ordinary launch. OnStart then updates the stored
 * version, dates and session counts and raises the matching events. A return to the foreground
 * counts as a further session if the app was in the background for long enough. SessionStarted is
 * raised separately, by a task that first waits for a learner to sign in. The stored values and
 * the observers live in the state of the stage and are reached through static members, while the
 * events belong to the instance.
 */
using Modules.Init;
using Orvo.Core.Persistence;
using Orvo.Remoting.Analytics;

namespace Orvo.Usage;

/// <summary>How the application was started. An installation is passed on as DebugAlwaysOnboarding, which always
/// shows the onboarding.</summary>
[Flags]
public enum LaunchType
{
    Default = 0,
    Install = 1,
    Upgrade = 2,
    FromBackground = 4,
    MajorUpgrade = 8,
    DebugAlwaysWelcomeBack = 1024,
    DebugAlwaysOnboarding = 2048,
}

public class EngineEventWithLaunchType : SceneEvent<LaunchType>;

/// <summary>Distinguishes an installation, an upgrade, an ordinary launch and a return after a long time, and counts
/// sessions. Only covers this device; the usage model also covers the learner's other devices.</summary>
public class UsageManager : SingletonBehaviour<UsageManager>
{
    /// <summary>The time in the background after which a return counts as a new session.</summary>
    public const int MinimumOffSessionMinutes = 60;

    /// <summary>
    /// Prefix of the stored keys. Changing it would make existing installations look like first
    /// ones, since their version would no longer be found.
    /// </summary>
    private const string DeviceKey = "Orvo.Usage.UsageManager.";

    public enum Property
    {
        UpgradeDate,
        SessionCountSinceInstall,
        SessionCountSinceUpgrade,
    }

    public SceneEvent SessionStarted { get; } = new();
    public SceneEvent Installed { get; } = new();
    public SceneEvent Upgraded { get; } = new();
    public EngineEventWithLaunchType Launched { get; } = new();

    public static string InstalledVersion { get => Values.Version.Value; set => Values.Version.Value = value; }

    /// <summary>The date of the installation, or now if none is stored.</summary>
    public static DateTime InstallDate
    {
        // DateTime.MinValue stands for a missing date. The fallback to now makes Day return 1 in
        // that case.
        get => Values.InstallDate.Value is var date && date > DateTime.MinValue ? date.ToLocalTime() : Now;
        set => Values.InstallDate.Value = value;
    }

    public static DateTime UpgradeDate { get => Values.UpgradeDate.Value; set => Values.UpgradeDate.Value = value; }
    public static int SessionCountTotal { get => Values.Total.Value; set => Values.Total.Value = value; }
    public static int SessionCountSinceUpgrade
    {
        get => Values.SinceUpgrade.Value;
        set => Values.SinceUpgrade.Value = value;
    }

    /// <summary>
    /// True only until Install stores a version, so OnStart has to test it before anything writes
    /// InstalledVersion.
    /// </summary>
    public bool IsFirstInstall => !Values.Version.Exists;

    /// <summary>
    /// Tests for any difference, not for a higher version, so going back to an older version also
    /// counts as an upgrade.
    /// </summary>
    public bool IsUpgradeInstall => Values.Version.Exists && InstalledVersion != AppVersion;

    /// <summary>The number of days since the installation, which itself is day 1.</summary>
    public int Day => (Now - InstallDate.Date).Days + 1;

    private static State Values => Stage.GetState<State>();

    private static Dictionary<Property, Action<Property>> ObserversByProperty =>
        Stage.GetState<Dictionary<Property, Action<Property>>>();

    private static string AppVersion => Stage.Running.Host.Program.Version;

    private static DateTime Now => Stage.Running.Clock.LocalNow.LocalDateTime;

    /// <summary>Calls a handler whenever the property changes, until it is removed.</summary>
    public static void AddObserver(Property property, Action<Property> action) =>
        ObserversByProperty[property] = ObserversByProperty.GetValueOrDefault(property) + action;

    /// <summary>
    /// Removing a handler that was never added changes nothing.
    /// </summary>
    public static void RemoveObserver(Property property, Action<Property> action)
    {
        if (!ObserversByProperty.TryGetValue(property, out var actions))
            return;
        // Subtracting the last handler yields null. The entry is then dropped, so the dictionary
        // holds no null delegates.
        if (actions - action is { } remaining)
            ObserversByProperty[property] = remaining;
        else
            ObserversByProperty.Remove(property);
    }

    public static void OnPropertyChanged(Property property) =>
        ObserversByProperty.GetValueOrDefault(property)?.Invoke(property);

    /// <summary>Raises <see cref="Installed"/> and <see cref="Launched"/>. What is reported is up to their
    /// listeners.</summary>
    public static void TrackAppInstall()
    {
        // Without an instance, the events are dropped silently.
        Instance?.Installed.Raise();
        Instance?.TrackLaunch(LaunchType.Install);
    }

    public static void TrackAppUpgrade() => Instance?.Upgraded.Raise();

    /// <summary>Raises <see cref="SessionStarted"/> as soon as a learner has signed in.</summary>
    public static void TrackBeginSession() => TrackBeginSessionAsync().LogErrors();

    public void TrackLaunch(LaunchType launchType) => Launched.Raise(launchType);

    /// <summary>
    /// Both counts are written before the first observer is called, so each observer reads the new
    /// values of both.
    /// </summary>
    public void IncreaseSessionCount()
    {
        SessionCountTotal++;
        SessionCountSinceUpgrade++;
        OnPropertyChanged(Property.SessionCountSinceInstall);
        OnPropertyChanged(Property.SessionCountSinceUpgrade);
    }

    protected override void OnStart()
    {
        // The order matters: Install and Upgrade both overwrite the stored version on which these
        // tests depend.
        if (IsFirstInstall)
        {
            Install();
        }
        else if (IsUpgradeInstall)
        {
            Upgrade();
        }
        else
        {
            // Launched is raised before the counting here, so its listeners still read the counts
            // without this launch.
            TrackLaunch(LaunchType.Default);
            IncreaseSessionCount();
        }

        Log.Message(
            $"SessionCountTotal: {SessionCountTotal}\nSessionCountSinceUpgrade: {SessionCountSinceUpgrade}" +
            $"\nInstallDate: {InstallDate}\nUpgradeDate: {UpgradeDate}\nAppVersion: {InstalledVersion}\n");
        // Runs for all three kinds of launch and doesn't hold up the start, since the wait for the
        // sign-in happens in a task of its own.
        TrackBeginSession();
    }

    protected override void OnEnterForeground()
    {
        // Exactly 60 minutes still belong to the old session: after leaving at 10:00, a return at
        // 11:00 is ignored, and one at 11:01 counts.
        if (Values.LastBackgroundTime.AddMinutes(MinimumOffSessionMinutes) >= Now)
            return;
        IncreaseSessionCount();
        TrackBeginSession();
        TrackLaunch(LaunchType.FromBackground);
    }

    protected override void OnEnterBackground() => Values.LastBackgroundTime = Now;

    private static async Task TrackBeginSessionAsync()
    {
        var user = await ServiceManager.DependOn<IAuthenticatedUser>(typeof(UsageManager));
        // Without a sign-in this never goes on, and SessionStarted isn't raised.
        var identity = await user.WaitFor(known => known is not null);
        if (identity is { IsNew: true })
            Analytics.Track("profile_created");
        // The instance is looked up only now, because it may have changed or gone during the waits
        // above.
        Instance?.SessionStarted.Raise();
    }

    /// <summary>
    /// The text before the first dot, or the whole text if there is none: "3.1.4" gives "3".
    /// </summary>
    private static string GetMajorVersion(string version) => version.Split('.')[0];

    private void Install()
    {
        InstalledVersion = AppVersion;
        InstallDate = Now;
        UpgradeDate = Now;
        // The counts are set rather than increased, so this launch is session 1 whatever was
        // stored before.
        SessionCountTotal = 1;
        SessionCountSinceUpgrade = 1;
        TrackAppInstall();
    }

    private void Upgrade()
    {
        // Has to be computed before the next line replaces the old version. From "2.9" to "3.0" is
        // a major upgrade, from "2.8" to "2.9" is not.
        var isMajor = GetMajorVersion(InstalledVersion) != GetMajorVersion(AppVersion);
        InstalledVersion = AppVersion;
        UpgradeDate = Now;
        SessionCountSinceUpgrade = 1;
        TrackAppUpgrade();
        TrackLaunch(isMajor ? LaunchType.MajorUpgrade : LaunchType.Upgrade);
        OnPropertyChanged(Property.SessionCountSinceUpgrade);
    }

    private sealed class State
    {
        public ApplicationPersistentValue<string> Version { get; } = new(DeviceKey + "InstalledVersion");
        public ApplicationPersistentValue<DateTime> InstallDate { get; } = new(DeviceKey + "InstallDate");
        public ApplicationPersistentValue<DateTime> UpgradeDate { get; } = new(DeviceKey + "UpgradeDate");
        public ApplicationPersistentValue<int> Total { get; } = new(DeviceKey + "UsageSessionCountSinceInstall");
        public ApplicationPersistentValue<int> SinceUpgrade { get; } = new(DeviceKey + "UsageSessionCountSinceUpgrade");
        /// <summary>
        /// Kept in memory only. It starts as the current time, so that a foreground event soon
        /// after the start doesn't count the launch a second time.
        /// </summary>
        public DateTime LastBackgroundTime { get; set; } = Now;
    }
}
