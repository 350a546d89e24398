using Modules.Audio;
using Orvo.Core.Utility;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.PlayAlong;

/// <summary>Explains whether chords are judged, and asks for the microphone or headphones if these are
/// missing.</summary>
internal static class ChordTrackingInfo
{
    /// <summary>Finds the first reason why the learner can't be heard.</summary>
    public static HearingObstacle FindObstacle(PermissionState permission, Routing routing)
    {
        if (permission != PermissionState.Granted)
            return HearingObstacle.NoPermission;
        if (!HasMicrophone)
            return HearingObstacle.NoMicrophone;
        if (routing == Routing.Speaker)
            return HearingObstacle.Loudspeaker;
        return Stage.Running.Microphone.State switch
        {
            MicrophoneState.Busy => HearingObstacle.BusyMicrophone,
            MicrophoneState.Muted => HearingObstacle.MutedMicrophone,
            _ => HearingObstacle.None,
        };
    }

    /// <summary>Tells the learner what to do about an obstacle.</summary>
    public static string GetAdvice(HearingObstacle obstacle) => obstacle switch
    {
        HearingObstacle.NoPermission => "Let Tirro use the microphone",
        HearingObstacle.NoMicrophone => "Plug in a microphone",
        HearingObstacle.Loudspeaker => "Put on headphones",
        HearingObstacle.BusyMicrophone => MicrophoneProblem.GetBusyAdvice("the microphone"),
        HearingObstacle.MutedMicrophone => MicrophoneProblem.GetMutedAdvice("the microphone"),
        _ => "Strum along",
    };

    /// <summary>Whether there is a microphone. Headphones don't help without one.</summary>
    private static bool HasMicrophone =>
        Stage.Running.Microphone.State != MicrophoneState.Missing && Stage.Running.Host.MicrophoneNames.Count > 0;

    /// <summary>Explains the state of the microphone, or asks for what is missing. It resolves when the learner has
    /// closed the popup.</summary>
    public static Promise ShowInfo(PermissionState permission, Routing routing)
    {
        if (permission != PermissionState.Granted)
            return RequestMicrophone(routing);
        if (routing == Routing.Speaker && HasMicrophone)
            return OfferHeadphones();
        var texts = TirrookeConfiguration.Load();
        var obstacle = FindObstacle(permission, routing);
        return ModalPopup.ShowOnPage(
            PopupFrame.Medal("microphone"),
            obstacle == HearingObstacle.None ? texts.TrackingActiveMessage : texts.TrackingDisabledMessage,
            $"{GetAdvice(obstacle)}. Every chord that is heard gets a tick.", "Play on").Then(static _ => { });
    }

    /// <summary>Asks for the microphone, and in the same popup for headphones if the song plays from a
    /// speaker.</summary>
    private static Promise RequestMicrophone(Routing routing) =>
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
