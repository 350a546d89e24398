using Tirro.Shell;

namespace Modules.Audio;

/// <summary>Registers the analysis of the microphone, the routing of sound, and the packaged sounds.</summary>
internal static class AudioFeature
{
    public static Feature Entry { get; } = new()
    {
        RegisterServices = Cairnel.Begin, PersistentObjects = [BuildSounds],
    };

    private static SceneObject BuildSounds()
    {
        PackagedSounds.RegisterStrokes(Stage.Running.Assets);
        return new("Sounds") { new AudioRouting(), new SoundManager { Sounds = PackagedSounds.SoundEffects } };
    }
}
