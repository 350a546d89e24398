using Modules.Audio;
using Orvo.Core.Utility;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.PlayAlong;

using Promise = Orvo.Core.Promise;

/// Explains whether chords are judged, and offers what is missing for it.
internal static class ChordTrackingInfo
{
    /// Resolves when the learner has decided.
    public static Promise Show(PermissionState permission, Routing routing)
    {
        if (permission != PermissionState.Granted)
            return Allow(routing);
        return routing == Routing.Speaker ? OfferHeadphones() : MessagePopup.ShowOnPage(
            TirrookeConfiguration.Load().TrackingActiveMessage,
            "Strum along. Every chord that is heard gets a check.", "Play on").Then(static _ => { });
    }

    /// Whoever lets the microphone listen has one more thing to do where the song comes out of a speaker.
    public static Promise Allow(Routing routing) => MicPermission.RequestMicrophonePermission().Then(
        permission => permission == PermissionState.Granted && routing == Routing.Speaker
            ? OfferHeadphones() : Promise.Resolved());

    private static Promise OfferHeadphones() => MessagePopup.ShowOnPage(
        TirrookeConfiguration.Load().TrackingDisabledMessage,
        "Put on headphones. From the speakers, the song would drown your ukulele.",
        "I'm wearing headphones", "Not now").Then(static answer =>
        {
            if (answer.index == 0)
                AudioRouting.IsWearingHeadphones = true;
        });
}
