namespace Modules.Audio;

public enum AudioType
{
    Undefined,
    BackingTrack,
    OneShot,
}

public sealed record AudioClipDefinition(string Id, AudioType Type, SoundClip? AudioClip, int Bpm);

/// Clips that come with a scene.
public sealed class LocalAudioClipPool : BasicBehaviour
{
    private const string Otherwise = "strum-none";

    public IReadOnlyList<AudioClipDefinition> ClipPool { get; init; } = [];

    /// What stands for silence where there is none of this name.
    public AudioClipDefinition? ClipForID(string id) =>
        ClipPool.FirstOrDefault(clip => clip.Id == id) ?? ClipPool.FirstOrDefault(static clip => clip.Id == Otherwise);
}
