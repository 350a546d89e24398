using Modules.Audio;
using Orvo.Core.Persistence;
using Orvo.Core.Utility;
using Tirro.UI;

namespace Tirro.Shell;

/// <summary>The permission to use the microphone.</summary>
public static class MicPermission
{
    private const string MicrophonePermissionKey = "tuner/mic_permission_requested";

    /// <summary>The reason to wear headphones while a song is played along.</summary>
    public const string HeadphonesReason =
        "Put on headphones. From the speakers, the song would drown out your ukulele.";

    private static ApplicationPersistentValue<bool> DidRequest => new(MicrophonePermissionKey, false);

    /// <summary>Whether the learner was asked before, in this or an earlier session.</summary>
    public static bool DidRequestMicrophonePermission
    {
        get => DidRequest.Value;
        set => DidRequest.Value = value;
    }

    /// <summary>The learner's answer, which distinguishes "denied" from "never asked".</summary>
    public static PermissionState MicrophonePermission =>
        Stage.Running.MicrophoneConsent.IsGiven ? PermissionState.Granted
        : DidRequestMicrophonePermission ? PermissionState.Denied
        : PermissionState.NotRequested;

    /// <summary>Asks for the permission, unless it was given.</summary>
    /// <param name="withHeadphones">Whether the popup also asks if the learner wears headphones.</param>
    public static Promise<PermissionState> RequestMicrophonePermission(bool withHeadphones = false)
    {
        var consent = Stage.Running.MicrophoneConsent;
        if (consent.IsGiven)
            return Promise<PermissionState>.Resolved(PermissionState.Granted);
        var answer = Ask(withHeadphones);
        DidRequestMicrophonePermission = true;
        return answer.Then(isGiven =>
        {
            consent.IsGiven = isGiven;
            return isGiven ? PermissionState.Granted : PermissionState.Denied;
        });
    }

    /// <summary>Asks again, since desktops have no settings page for it.</summary>
    public static Promise<PermissionState> OpenPlatformSettings() => RequestMicrophonePermission();

    private static Promise<bool> Ask(bool withHeadphones)
    {
        var texts = PopupContentConfiguration.Load();
        var continueTitle = texts.MicrophoneButtonTexts[0];
        IReadOnlyList<string> acceptTitles = withHeadphones
            ? [$"{continueTitle} with headphones", $"{continueTitle} without headphones"] : [continueTitle];
        ModalResult pageLeft = new(-1, "left");
        var result = ModalPopup.Show(
            PopupFrame.Medal("microphone"), texts.MicrophoneTitle,
            withHeadphones ? $"{texts.MicrophoneBody} {HeadphonesReason}" : texts.MicrophoneBody,
            [.. acceptTitles, "Not now"]);
        return PopupManager.ResolveOnPageLeft(result, pageLeft).Then(answer =>
        {
            // The page was left without an answer, so the next one that needs the microphone asks again.
            if (answer == pageLeft)
                DidRequestMicrophonePermission = false;
            if (withHeadphones && answer.index == 0)
                AudioRouting.IsWearingHeadphones = true;
            return answer.index >= 0 && answer.index < acceptTitles.Count;
        });
    }
}
