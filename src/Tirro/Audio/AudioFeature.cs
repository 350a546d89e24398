using Tirro.Shell;

namespace Modules.Audio;

/// Ears, loudspeakers and the sounds that come with the application.
internal static class AudioFeature
{
    private const float QuietSeconds = 2;

    public static Feature Entry { get; } = new() { AddServices = Cairnel.Begin, Lasting = [Sounds] };

    private static SceneObject Sounds()
    {
        // Not while the first page is on its way.
        CoroutineHost.InvokeDelayed(QuietSeconds, static () => PackagedSounds.PrepareAsync().LogErrors());
        PackagedSounds.OfferStrums(Stage.Running.Assets);
        return new("Sounds") { new AudioRouting(), new SoundManager { Sounds = PackagedSounds.Library } };
    }
}
