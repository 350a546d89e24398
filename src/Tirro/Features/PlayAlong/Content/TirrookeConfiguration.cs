using Tirro.Shell;

namespace Tirro.PlayAlong;

/// <summary>The texts and colours of the play-along page. "Tirrooke" is short for Tirro's karaoke.</summary>
public sealed record TirrookeConfiguration
{
    public string ContentLoadFailedErrorMessage { get; init; } = "Song could not be loaded.";

    /// <summary>The colour of the microphone button while chords are tracked.</summary>
    public Colour RecEnabledColor { get; init; }

    public string LoadingScreenButtonText { get; init; } = "Cancel";

    public string TrackingActiveMessage { get; init; } = "Chord tracking is ON";

    public string TrackingDisabledMessage { get; init; } = "Chord tracking is OFF";

    public string TrackingActiveButtonText { get; init; } = "Chord tracking on";

    public string TrackingDisabledButtonText { get; init; } = "Chord tracking off";

    public static TirrookeConfiguration Load() => TextAsset.Load<TirrookeConfiguration>("player");
}
