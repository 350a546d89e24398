using Modules.Audio;
using Orvo.Core.Utility;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.PlayAlong;

using Promise = Orvo.Core.Promise;

/// <summary>Explains whether chords are judged, and offers what is missing for it.</summary>
internal static class ChordTrackingInfo
{
    /// <summary>What the learner can do to be heard; nothing while they are.</summary>
    public static string? GetAdvice(PermissionState permission, Routing routing)
    {
        if (permission != PermissionState.Granted)
            return "Let Tirro use the microphone";
        if (!HasMicrophone)
            return "Plug in a microphone";
        if (routing == Routing.Speaker)
            return "Put on headphones";
        if (Stage.Running.Microphone.State == MicrophoneState.Busy)
            return "Close other programs that use the microphone";
        if (Stage.Running.Microphone.State == MicrophoneState.Muted)
            return "Switch on your microphone";
        return null;
    }

    /// <summary>Without one, headphones don't help.</summary>
    private static bool HasMicrophone =>
        Stage.Running.Microphone.State != MicrophoneState.Missing && Stage.Running.Host.MicrophoneNames.Count > 0;

    /// <summary>Resolves when the learner has decided.</summary>
    public static Promise ShowInfo(PermissionState permission, Routing routing)
    {
        if (permission != PermissionState.Granted)
            return Allow(routing);
        if (routing == Routing.Speaker && HasMicrophone)
            return OfferHeadphones();
        var (words, wish) = (TirrookeConfiguration.Load(), GetAdvice(permission, routing));
        return ModalPopup.ShowOnPage(
            PopupFrame.Medal("microphone"), wish is null ? words.TrackingActiveMessage : words.TrackingDisabledMessage,
            $"{wish ?? "Strum along"}. Every chord that is heard gets a tick.", "Play on").Then(static _ => { });
    }

    /// <summary>One question for the microphone and, where the song comes out of a speaker, for headphones.</summary>
    private static Promise Allow(Routing routing) =>
        MicPermission.RequestMicrophonePermission(withHeadphones: routing == Routing.Speaker).Then(static _ => { });

    private static Promise OfferHeadphones() => ModalPopup.ShowOnPage(
        PopupFrame.Medal("headphones"), TirrookeConfiguration.Load().TrackingDisabledMessage,
        MicPermission.HeadphonesReason,
        "I'm wearing headphones", "Not now").Then(static answer =>
        {
            if (answer.index == 0)
                AudioRouting.IsWearingHeadphones = true;
        });
}
