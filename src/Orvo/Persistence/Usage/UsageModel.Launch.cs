using System.Globalization;

namespace Orvo.Core.User;

public partial class UsageModel
{
    /// <summary>Waits for the profile's values, then counts this launch, and records an installation or
    /// upgrade.</summary>
    public IEnumerator<Wait> Initialize(string? uid, IFirstLaunchAnalytics analytics)
    {
        while (string.IsNullOrEmpty(FirstLaunch))
            yield return Wait.NextFrame;
        Log.Attention(
            $"UsageModel, First launch time: {FirstLaunchTimeKey} : '{FirstLaunch}', " +
            $"version: usage/first_version : '{FirstVersion}'");
        if (IsFirstInstall)
            Install(analytics);
        if (FirstLaunch == FirstLaunchInitialValue)
            FirstLaunch = FormatDay(InstallDate);
        if (FirstVersion == FirstVersionInitialValue)
            FirstVersion = InstalledVersion;
        if (IsUpgradeInstall)
        {
            InstalledVersion = AppVersion;
            UpgradeDate = UtcNow;
            OnUpgrade?.Invoke();
        }

        UpdateSessionStatus();
        Log.Message(Summary);
        IsInitialized = true;
        ReadyPromise.Resolve(this);
    }

    /// <summary>Counts a new session if the last one ended over an hour ago, or in the future because the clock was
    /// changed.</summary>
    public void UpdateSessionStatus()
    {
        Log.Message("UsageModel: Updating session status");
        var now = Now;
        if ((now - SessionEndDate.ToLocalTime()).TotalMinutes is >= 0 and <= MinimumOffSessionMinutes)
            return;
        SessionCountSinceInstall++;
        SessionCountSinceUpgrade++;
        IncrementSessionCount();
        SessionBeginDate = now;
        SessionEndDate = SessionBeginDate;
        OnBeginSession?.Invoke();
    }

    public virtual void IncrementSessionCount() => SessionCount++;

    public void OnEnterForeground()
    {
        if (IsInitialized)
            UpdateSessionStatus();
    }

    public void OnEnterBackground()
    {
        if (IsInitialized)
            SessionEndDate = Now;
    }

    private string Summary =>
        $"UsageModel:\nSessionCount: {SessionCount}\nSessionCountSinceInstall: {SessionCountSinceInstall}" +
        $"\nSessionCountSinceUpgrade: {SessionCountSinceUpgrade}\nFirstLaunch: {FirstLaunch}" +
        $"\nFirstVersion: {FirstVersion}\nInstallDate: {InstallDate}\nUpgradeDate: {UpgradeDate}" +
        $"\nSessionBeginDate: {SessionBeginDate} ({SessionBeginDate.Kind})" +
        $"\nSessionEndDate: {SessionEndDate} ({SessionBeginDate.Kind})\nAppVersion: {InstalledVersion}\n";

    private static string FormatDay(DateTime date) => date.ToString(DayFormat, CultureInfo.InvariantCulture);

    /// <summary>Records the first launch, unless the learner's profile has one from another device.</summary>
    private void Install(IFirstLaunchAnalytics analytics)
    {
        if (FirstLaunch == FirstLaunchInitialValue)
        {
            RecordInstallation(AppVersion);
            var day = FormatDay(InstallDate);
            Log.Message("Reporting first launch time: " + day);
            FirstLaunch = day;
            FirstVersion = InstalledVersion;
        }
        else
        {
            Log.Message("UsageModel, First launch already reported: " + FirstLaunch);
        }

        analytics.SetFirstLaunch(FirstLaunchTimeKey, FirstLaunch);
        analytics.SetFirstLaunch(FirstLaunchVersionKey, FirstVersion);
        // If the learner began with an older version on another device, this launch also counts as an upgrade.
        RecordInstallation(FirstVersion);
    }

    private void RecordInstallation(string version)
    {
        InstalledVersion = version;
        InstallDate = UtcNow;
        UpgradeDate = InstallDate;
        OnInstall?.Invoke();
    }
}
