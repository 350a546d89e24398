using Modules.Audio;
using Orvo.Core.Utility;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.PlayAlong;

using Promise = Orvo.Core.Promise;

/// Explains whether chords are judged, and offers what is missing for it.
internal static class ChordTrackingInfo
{
    private const string NotNow = "Not now";

    /// Resolves when the learner has decided.
    public static Promise Show(PermissionState permission, Routing routing)
    {
        var config = TirrookeConfiguration.Load();
        if (permission != PermissionState.Granted)
            return Offer(
                routing == Routing.Speaker
                    ? "Tirro needs the microphone to hear you, and headphones, or the song would drown your ukulele."
                    : "Tirro needs the microphone to hear your chords.",
                "Allow the microphone",
                static () => MicPermission.OpenPlatformSettings().Then(static _ => { }));
        if (routing == Routing.Speaker)
            return Offer(
                "Put on headphones. From the speakers, the song would drown your ukulele.", "I'm wearing headphones",
                static () =>
                {
                    AudioRouting.IsWearingHeadphones = true;
                    return Promise.Resolved();
                });
        return MessagePopup.Show(
            config.TrackingActiveMessage, "Strum along. Every chord that is heard gets a check.", "Play on")
            .Then(static _ => { });

        Promise Offer(string missing, string remedy, Func<Promise> act) =>
            MessagePopup.Show(config.TrackingDisabledMessage, missing, remedy, NotNow)
                .Then(answer => answer.index == 0 ? act() : Promise.Resolved());
    }
}
