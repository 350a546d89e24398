using Orvo.Core.Utility;
using Orvo.Remoting.Analytics;

namespace Tirro.Shell;

/// <summary>Asks for the microphone on a page that needs it, and shows a prompt while it is denied.</summary>
public sealed class MicrophonePermissionChecker : BasicBehaviour
{
    public SceneEvent OnMicPermissionGranted { get; } = new();

    public SceneEvent OnMicPermissionDenied { get; } = new();

    /// <summary>Visible while the permission is denied.</summary>
    public SceneObject? Prompt { get; set; }

    /// <summary>Whether the learner is asked as soon as the page opens.</summary>
    public bool CheckPermissionOnStart { get; set; } = true;

    /// <summary>Whether to check again when the learner comes back from another program.</summary>
    public bool CheckPermissionOnForeground { get; set; } = true;

    /// <summary>Asks for the permission if that never happened, and else only raises the event for its state.</summary>
    public void DoMicrophoneCheck()
    {
        CheckPermissionOnForeground = true;
        if (MicPermission.MicrophonePermission == PermissionState.NotRequested)
            RequestMicrophone();
        else
            ShowState();
    }

    /// <summary>Like <see cref="DoMicrophoneCheck"/>, but also asks again after a refusal.</summary>
    public void DoMicrophoneCheckWithSettings()
    {
        var isDenied = MicPermission.MicrophonePermission == PermissionState.Denied;
        DoMicrophoneCheck();
        if (isDenied)
            OnOpenPlatformPressed();
    }

    public void RequestMicrophone() => MicPermission.RequestMicrophonePermission().WhenSettled(ReportPermission);

    /// <summary>Asks again after a refusal.</summary>
    public void OnOpenPlatformPressed() => MicPermission.OpenPlatformSettings().WhenSettled(ReportPermission);

    public void ShowPrompt() => Prompt?.Active = true;

    public void HidePrompt() => Prompt?.Active = false;

    protected override void StartStep()
    {
        if (CheckPermissionOnStart)
            DoMicrophoneCheck();
    }

    protected override void OnEnterForeground()
    {
        base.OnEnterForeground();
        if (CheckPermissionOnForeground)
            DoMicrophoneCheck();
    }

    private void ReportPermission()
    {
        // The screen may be gone before the answer is there.
        if (!Exists)
            return;
        var isGranted = MicPermission.MicrophonePermission == PermissionState.Granted;
        Analytics.SetProperty("mic_allowed", isGranted ? "true" : "false");
        ShowState();
    }

    private void ShowState()
    {
        if (MicPermission.MicrophonePermission == PermissionState.Granted)
        {
            OnMicPermissionGranted.Raise();
            HidePrompt();
        }
        else
        {
            OnMicPermissionDenied.Raise();
            ShowPrompt();
        }
    }
}
