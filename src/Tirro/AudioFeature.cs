using Tirro.Shell;

namespace Modules.Audio;

/// <summary>Ears, loudspeakers and the sounds that come with the application.</summary>
internal static class AudioFeature
{
    public static Feature Entry { get; } = new() { AddServices = Cairnel.Begin, Lasting = [Sounds] };

    private static SceneObject Sounds()
    {
        PackagedSounds.RegisterStrums(Stage.Running.Assets);
        return new("Sounds") { new AudioRouting(), new SoundManager { Sounds = PackagedSounds.Library } };
    }
}
