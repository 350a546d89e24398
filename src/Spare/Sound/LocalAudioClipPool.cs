namespace Modules.Audio;

/// <summary>Whether a clip accompanies a song or is a single sound.</summary>
public enum AudioType
{
    Undefined,
    BackingTrack,
    OneShot,
}

/// <summary>An audio clip with its id.</summary>
/// <param name="Bpm">The tempo in beats per minute.</param>
public sealed record AudioClipDefinition(string Id, AudioType Type, SoundClip? AudioClip, int Bpm);

/// <summary>The audio clips of a scene.</summary>
public sealed class LocalAudioClipPool : BasicBehaviour
{
    private const string SilentClipId = "strum-none";

    public IReadOnlyList<AudioClipDefinition> ClipPool { get; init; } = [];

    /// <summary>Returns the clip with this id, or the silent one if there is none.</summary>
    public AudioClipDefinition? ClipForID(string id) =>
        ClipPool.FirstOrDefault(clip => clip.Id == id) ?? ClipPool.FirstOrDefault(
            static clip => clip.Id == SilentClipId);
}
