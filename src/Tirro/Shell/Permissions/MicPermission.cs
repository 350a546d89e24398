using Orvo.Core.Persistence;
using Orvo.Core.Utility;
using Tirro.UI;

namespace Tirro.Shell;

/// Whether the application may hear the learner play. The one place that everybody asks.
public static class MicPermission
{
    private const string MicrophonePermissionKey = "tuner/mic_permission_requested";

    private static ApplicationPersistentValue<bool> DidRequest => new(MicrophonePermissionKey, false);

    public static bool DidRequestMicrophonePermission
    {
        get => DidRequest.Value;
        set => DidRequest.Value = value;
    }

    /// Refused is not the same as never asked.
    public static PermissionState MicrophonePermission =>
        Stage.Running.MicrophoneConsent.IsGiven ? PermissionState.Granted
        : DidRequestMicrophonePermission ? PermissionState.Denied
        : PermissionState.NotRequested;

    public static Promise<PermissionState> RequestMicrophonePermission()
    {
        var consent = Stage.Running.MicrophoneConsent;
        if (consent.IsGiven)
            return Promise<PermissionState>.Resolved(PermissionState.Granted);
        consent.Question ??= Question;
        var answer = consent.Ask();
        DidRequestMicrophonePermission = true;
        return answer.Then(static isGiven => isGiven ? PermissionState.Granted : PermissionState.Denied);
    }

    /// A desktop keeps no page for it, so the question comes again.
    public static Promise<PermissionState> OpenPlatformSettings() => RequestMicrophonePermission();

    private static Promise<bool> Question()
    {
        var words = PopupContentConfiguration.Load();
        ModalResult left = new(-1, "left");
        var asked = MessagePopup.Show(
            words.MicrophoneTitle, words.MicrophoneBody, [.. words.MicrophoneButtonTexts.Take(1), "Not now"]);
        return PopupManager.EndWithPage(asked, left).Then(answer =>
        {
            // The next page that needs it asks anew.
            if (answer == left)
                DidRequestMicrophonePermission = false;
            return answer.index == 0;
        });
    }
}
