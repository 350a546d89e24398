using Orvo.Remoting;

namespace Tirro.Shell;

/// <summary>Keeps a version from running that the operators have switched off.</summary>
public sealed class KillSwitch : BasicBehaviour
{
    private const string LocalKillKey = "StrindelKillSwitch";

    /// <summary>One line for each version: application, platform, version.</summary>
    public required string FileUrl { get; init; }

    /// <summary>Where a newer version is to be had.</summary>
    public required string StorePageLink { get; init; }

    public required SceneObject KillSwitchView { get; init; }

    public SceneEvent OnKilled { get; init; } = new();

    private static ProgramFacts Program => Stage.Running.Host.Program;

    public Promise<bool> CheckStatus()
    {
        if (Stage.Running.Preferences.GetText(LocalKillKey) == Program.Version)
        {
            EnableKillSwitchView();
            return Promise<bool>.Resolved(true);
        }

        return NetworkResource.DownloadText(FileUrl).Then(list =>
        {
            if (!Names(list))
                return false;
            Stage.Running.Preferences.Set(LocalKillKey, Program.Version);
            EnableKillSwitchView();
            return true;
        });
    }

    public void OpenStore() => Stage.Running.Host.OpenAddress(StorePageLink);

    public void EnableKillSwitchView()
    {
        OnKilled.Raise();
        KillSwitchView.Active = true;
    }

    protected override void WakeStep()
    {
        base.WakeStep();
        Check();
    }

    /// <summary>The view lies above every scene, the splash among them.</summary>
    protected override void StartStep() => Object.MakePersistent();

    protected override void OnEnterForeground()
    {
        base.OnEnterForeground();
        Check();
    }

    private static bool Names(string list)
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

    /// <summary>What can't be read blocks nobody, and is read again when the learner is back.</summary>
    private void Check() => CheckStatus().Catch(static error =>
    {
        if (!Outage.IsCauseOf(error))
            Log.Warning($"[KillSwitch] {error.Message}");
        return false;
    });
}
