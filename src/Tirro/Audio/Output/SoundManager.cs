/*
 * Plays named sound effects on a pool of sources, so that several can overlap. OnAwake indexes the
 * sounds by name and fills the pool, and must run before PlaySound can find anything. PlaySound
 * rents a source, sets it up from the sound and starts it; for a sound that doesn't loop, a
 * routine hands the source back once the clip's duration has passed. A rented source is in the
 * active list, a returned one in the idle queue.
 */
namespace Modules.Audio;

/// <summary>A sound effect with its settings. The clip is decoded when it is first played.</summary>
public sealed record Sound(string Name, Lazy<SoundClip> LazyClip)
{
    public Sound(string name, SoundClip clip) : this(name, new Lazy<SoundClip>(clip)) { }

    public SoundClip Clip => LazyClip.Value;

    public float Volume { get; init; } = 1;

    public float Pitch { get; init; } = 1;

    public bool Loop { get; init; }

    public MixerGroup? OutputGroup { get; init; }
}

/// <summary>Plays sound effects by name, several at once.</summary>
public sealed class SoundManager : SingletonBehaviour<SoundManager>
{
    private readonly Queue<SoundSource> _idleSources = [];
    private readonly List<SoundSource> _activeSources = [];
    private readonly Dictionary<string, Sound> _sounds = [];

    public MixerGroup? MainMixerGroup { get; init; }

    public int InitialPoolSize { get; init; } = 5;

    /// <summary>The maximum number of sources in use.</summary>
    public int MaxPoolSize { get; init; } = 20;

    public IReadOnlyList<Sound> Sounds { get; init; } = [];

    /// <summary>Plays a sound effect. If the name is unknown or all sources are busy, it only logs a warning.</summary>
    public void PlaySound(string? name)
    {
        if (string.IsNullOrEmpty(name))
        {
            Log.Warning("SoundManager: Sound name is null or empty.");
            return;
        }

        if (!_sounds.TryGetValue(name, out var sound))
        {
            Log.Warning($"SoundManager: Sound '{name}' not found in the sound library.");
            return;
        }

        if (Rent() is not { } source)
            return;
        source.Stop();
        source.Clip = sound.Clip;
        source.Volume = sound.Volume;
        source.Pitch = sound.Pitch;
        source.IsLooping = sound.Loop;
        if (sound.OutputGroup is not null)
            source.Group = sound.OutputGroup;
        source.Play();
        // A looping sound has no end to wait for, so its source stays active until it stops
        // playing and Rent picks it up again.
        if (!sound.Loop)
            StartRoutine(ReturnAfter(source, sound.Clip.Duration));
    }

    protected override void OnAwake()
    {
        foreach (var sound in Sounds)
        {
            if (!_sounds.TryAdd(sound.Name, sound))
            {
                Log.Warning(
                    $"SoundManager: Duplicate sound name '{sound.Name}' found. Only the first one will be used.");
            }
        }

        for (var i = 0; i < InitialPoolSize; i++)
            _idleSources.Enqueue(MakeSource());
    }

    private SoundSource MakeSource()
    {
        SoundSource source = new() { Group = MainMixerGroup };
        Object.Add(new SceneObject("Pooled Audio Source") { source });
        return source;
    }

    private SoundSource? Rent()
    {
        // Idle sources go first. With 5 pooled and a maximum of 20, a sixth simultaneous sound
        // makes a new source, and a twenty-first has to rely on the search below.
        if (!_idleSources.TryDequeue(out var source) && _activeSources.Count < MaxPoolSize)
            source = MakeSource();
        if (source is null)
        {
            source = _activeSources.Find(static s => !s.IsPlaying);
            // It is added again below, and must be listed only once, since ReturnAfter removes a
            // single entry.
            if (source is not null)
                _activeSources.Remove(source);
        }

        if (source is null)
            Log.Warning("SoundManager: All audio sources are in use. Some sounds won't play.");
        else
            _activeSources.Add(source);
        return source;
    }

    private IEnumerator<Wait> ReturnAfter(SoundSource source, double seconds)
    {
        // Kept to tell after the wait whether the source has moved on to another clip. Removal
        // from the active list is the last test there, so a source that has moved on stays listed.
        var clip = source.Clip;
        yield return Wait.Seconds((float)seconds);
        // The source may be in use again.
        if (!source.Exists || source.IsLooping || source.Clip != clip || !_activeSources.Remove(source))
            yield break;
        source.Stop();
        source.Clip = null;
        // PlaySound sets a group only for sounds that have one, so the others depend on this
        // reset.
        source.Group = MainMixerGroup;
        source.Volume = 1;
        source.Pitch = 1;
        _idleSources.Enqueue(source);
    }
}
