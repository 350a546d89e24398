using Orvo.Remoting;

namespace Tirro.Shell;

/// <summary>Blocks versions that we have switched off, until we switch them on again.</summary>
public sealed class KillSwitch : BasicBehaviour
{
    /// <summary>The key of the preference that stores the blocked version, so that it stays blocked without a
    /// network.</summary>
    private const string LocalKillKey = "StrindelKillSwitch";

    /// <summary>The list of blocked versions. Each line has the application's id, the platform and the
    /// version.</summary>
    public required string FileUrl { get; init; }

    /// <summary>The page that offers a newer version.</summary>
    public required string StorePageLink { get; init; }

    public required SceneObject KillSwitchView { get; init; }

    public SceneEvent OnKilled { get; init; } = new();

    /// <summary>Raised when the list no longer has a version that was blocked.</summary>
    public SceneEvent OnRevived { get; init; } = new();

    private static ProgramInfo Program => Stage.Running.Host.Program;

    private static bool WasBlocked => Stage.Running.Preferences.GetText(LocalKillKey) == Program.Version;

    /// <summary>Shows the view if this version is blocked, and hides it if it no longer is. Resolves with whether it
    /// is.</summary>
    public Promise<bool> CheckStatus()
    {
        // The list may never arrive, and a blocked version must not start meanwhile.
        if (WasBlocked)
            EnableKillSwitchView();
        return NetworkResource.DownloadText(FileUrl).Then(list =>
        {
            var isBlocked = ContainsThisVersion(list);
            if (isBlocked)
            {
                Stage.Running.Preferences.Set(LocalKillKey, Program.Version);
                EnableKillSwitchView();
            }
            else if (WasBlocked)
            {
                Stage.Running.Preferences.Delete(LocalKillKey);
                KillSwitchView.Active = false;
                OnRevived.Raise();
            }

            return isBlocked;
        });
    }

    public void OpenStore() => Stage.Running.Host.OpenUrl(StorePageLink);

    /// <summary>Shows the view that blocks this version.</summary>
    public void EnableKillSwitchView()
    {
        OnKilled.Raise();
        KillSwitchView.Active = true;
    }

    protected override void WakeStep()
    {
        base.WakeStep();
        CheckInBackground();
    }

    /// <summary>Keeps the object when scenes change, since the view covers all of them, even the splash.</summary>
    protected override void StartStep() => Object.MakePersistent();

    protected override void OnEnterForeground()
    {
        base.OnEnterForeground();
        CheckInBackground();
    }

    private static bool ContainsThisVersion(string list)
    {
        foreach (var line in list.Split('\n'))
        {
            if (string.IsNullOrWhiteSpace(line))
                continue;
            if (line.Split(' ') is not [var id, var platform, var version])
                throw new InvalidDataException("Incorrect file information.");
            if (id == Program.Id && platform == Stage.Running.Host.Device.Platform && version == Program.Version)
                return true;
        }

        return false;
    }

    /// <summary>Checks the list. If it can't be loaded, the application runs, and checks again when the learner comes
    /// back to it.</summary>
    private void CheckInBackground() => CheckStatus().Catch(static error =>
    {
        if (!Outage.IsCauseOf(error))
            Log.Warning($"[KillSwitch] {error.Message}");
        return false;
    });
}
