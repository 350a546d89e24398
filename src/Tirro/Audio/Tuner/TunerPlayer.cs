namespace Modules.Audio.Tuner;

/// <summary>Plays how an open string has to sound, again and again if wanted.</summary>
public sealed class TunerPlayer : Behaviour
{
    private Dictionary<int, Lazy<SoundClip>>? _pitchToClip;
    private bool _loopActive;
    private double? _scheduledRepeat;

    /// <summary>Unpacked when it is first played.</summary>
    public sealed record Note(int Pitch, Lazy<SoundClip> Audio);

    public IReadOnlyList<Note> Notes { get; init; } = [];

    public required SoundSource AudioSource { get; init; }

    /// <summary>In seconds.</summary>
    public float RepeatInterval { get; init; } = 1;

    /// <summary>Lets the source itself repeat the clip.</summary>
    public bool SimpleLoop { get; init; }

    public IReadOnlyDictionary<int, Lazy<SoundClip>> PitchToClip => _pitchToClip ??= MapNotes();

    /// <summary>Strings are counted as the tuner does; below 0 is silence.</summary>
    public void PlayAudio(int index, bool loop)
    {
        if (index < 0)
        {
            StopAudio();
            return;
        }

        _loopActive = loop;
        var pitch = ChordService.PitchForTunerString(index);
        AudioSource.Clip = PitchToClip.GetValueOrDefault(pitch)?.Value;
        if (AudioSource.Clip is null)
            Log.Warning($"[TunerPlayer] Missing clip for key: {pitch}");
        if (SimpleLoop)
        {
            AudioSource.Loop = true;
            AudioSource.Play();
        }
        else
        {
            _scheduledRepeat = Stage.Running.Clock.Time;
        }
    }

    /// <summary>What sounds at the moment may end by itself.</summary>
    public void StopAudio()
    {
        _scheduledRepeat = null;
        if (!SimpleLoop)
            return;
        AudioSource.Loop = false;
        AudioSource.Stop();
    }

    protected override void UpdateStep()
    {
        var now = Stage.Running.Clock.Time;
        if (SimpleLoop || !(_scheduledRepeat <= now))
            return;
        AudioSource.Play();
        _scheduledRepeat = _loopActive ? now + RepeatInterval : null;
    }

    private Dictionary<int, Lazy<SoundClip>> MapNotes()
    {
        Dictionary<int, Lazy<SoundClip>> clips = [];
        foreach (var note in Notes)
            clips[note.Pitch] = note.Audio;
        return clips;
    }
}
