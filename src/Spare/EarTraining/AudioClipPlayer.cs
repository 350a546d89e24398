namespace Tirro.EarTraining;

/// <summary>Plays one sound at a time.</summary>
internal interface IAudioPlayer
{
    /// <summary>Loads the sound of a chord progression, given as text.</summary>
    void Load(string label);

    void Play();

    void Pause();

    void Stop();

    bool IsPlaying { get; }

    /// <summary>The duration in seconds.</summary>
    float Duration { get; }

    /// <summary>The position in seconds.</summary>
    float CurrentTime { get; }

    /// <summary>Returns the average level between two times in seconds.</summary>
    float GetAverageLevel(float start, float end);
}

/// <summary>Plays a clip. Only one player of each group plays at a time.</summary>
internal sealed class AudioClipPlayer : Behaviour, IAudioPlayer
{
    private readonly SoundSource _audioSource = new();

    public SoundClip? AudioClip { get; set => _audioSource.Clip = field = value; }

    public IAudioSequenceSynth? AudioSequenceSynth { get; set; }

    /// <summary>The group, or null to play independently of others.</summary>
    public string? Group { get; init; }

    public bool IsPlaying => _audioSource.IsPlaying;

    public float Duration => (float)(AudioClip?.Duration ?? 0);

    public float CurrentTime => (float)_audioSource.Time;

    private static Dictionary<string, AudioClipPlayer> ActivePlayers =>
        Stage.GetState<Dictionary<string, AudioClipPlayer>>();

    public void Load(string label) => AudioClip = AudioSequenceSynth?.AudioClip(label)
        ?? throw new InvalidOperationException($"\"{label}\" can't be loaded without an {nameof(AudioSequenceSynth)}.");

    public void Play()
    {
        SetActivePlayer();
        _audioSource.Time = 0;
        _audioSource.Play();
    }

    public void Pause() => _audioSource.Pause();

    public void Stop()
    {
        RemoveActivePlayer();
        _audioSource.Stop();
    }

    public float GetAverageLevel(float start, float end)
    {
        if (AudioClip is not { } clip)
            return 0;
        var first = (int)(clip.Rate * start);
        var last = (int)(clip.Rate * end);
        var samples = new float[clip.Frames * clip.Channels];
        clip.Read(samples, 0);
        return samples.Take(last).Skip(first).Sum(Math.Abs) / (last - first);
    }

    protected override void WakeStep() => Object.Add(_audioSource);

    protected override void DestroyStep() => RemoveActivePlayer();

    private void SetActivePlayer()
    {
        if (Group is null)
            return;
        ActivePlayers.GetValueOrDefault(Group)?.Stop();
        ActivePlayers[Group] = this;
    }

    private void RemoveActivePlayer()
    {
        if (Group is not null && ActivePlayers.GetValueOrDefault(Group) == this)
            ActivePlayers.Remove(Group);
    }
}

/// <summary>Plays a chord progression when its scene starts.</summary>
internal sealed class SynthPlayer : Behaviour
{
    public required SoundSource AudioSource { get; init; }

    public required IAudioSequenceSynth AudioSequenceSynth { get; init; }

    public string Progression { get; init; } = "";

    protected override void StartStep()
    {
        AudioSource.Clip = AudioSequenceSynth.AudioClip(Progression);
        AudioSource.Play();
    }
}
