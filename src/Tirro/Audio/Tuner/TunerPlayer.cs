namespace Modules.Audio.Tuner;

/// <summary>Plays the reference tone of an open string, once or repeatedly.</summary>
public sealed class TunerPlayer : Behaviour
{
    private Dictionary<int, Lazy<SoundClip>>? _pitchToClip;
    private bool _isLooping;

    /// <summary>The time at which the tone is played next, or null.</summary>
    private double? _nextPlayTime;

    /// <summary>A reference tone, which is decoded when it is first played.</summary>
    public sealed record Note(int Pitch, Lazy<SoundClip> Audio);

    public IReadOnlyList<Note> Notes { get; init; } = [];

    public required SoundSource AudioSource { get; init; }

    /// <summary>The seconds between two repetitions.</summary>
    public float RepeatInterval { get; init; } = 1;

    /// <summary>Whether the source itself repeats the clip.</summary>
    public bool SimpleLoop { get; init; }

    public IReadOnlyDictionary<int, Lazy<SoundClip>> PitchToClip => _pitchToClip ??= MapNotes();

    /// <summary>Plays the tone of a string, by the tuner's index. A negative index stops it.</summary>
    public void PlayAudio(int index, bool loop)
    {
        if (index < 0)
        {
            StopAudio();
            return;
        }

        _isLooping = loop;
        var pitch = ChordService.PitchForTunerString(index);
        AudioSource.Clip = PitchToClip.GetValueOrDefault(pitch)?.Value;
        if (AudioSource.Clip is null)
            Log.Warning($"[TunerPlayer] Missing clip for key: {pitch}");
        if (SimpleLoop)
        {
            AudioSource.IsLooping = true;
            AudioSource.Play();
        }
        else
        {
            _nextPlayTime = Stage.Running.Clock.Time;
        }
    }

    /// <summary>Stops the repetition. The current tone may ring out.</summary>
    public void StopAudio()
    {
        _nextPlayTime = null;
        if (!SimpleLoop)
            return;
        AudioSource.IsLooping = false;
        AudioSource.Stop();
    }

    protected override void UpdateStep()
    {
        var now = Stage.Running.Clock.Time;
        // Also returns if nothing is scheduled: null isn't less than any time.
        if (SimpleLoop || !(_nextPlayTime <= now))
            return;
        AudioSource.Play();
        _nextPlayTime = _isLooping ? now + RepeatInterval : null;
    }

    private Dictionary<int, Lazy<SoundClip>> MapNotes()
    {
        Dictionary<int, Lazy<SoundClip>> clips = [];
        foreach (var note in Notes)
            clips[note.Pitch] = note.Audio;
        return clips;
    }
}
