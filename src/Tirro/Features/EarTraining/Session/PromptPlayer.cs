using Orvo.UI.Visual;

namespace Tirro.EarTraining;

/// <summary>Plays the sound of a question: automatically when the question appears, and when the learner wants. It is
/// rendered once, and stops when the question is left.</summary>
internal sealed class PromptPlayer : Behaviour
{
    /// <summary>The rendered sounds of this session, by their keys.</summary>
    private readonly Dictionary<string, Task<SoundClip?>> _clips = [];
    private readonly SoundSource _source = new();

    /// <summary>The id of the question whose sound was played automatically.</summary>
    private string? _challengeId;

    /// <summary>The key of the sound that was requested last. One that was requested earlier, and is only ready now,
    /// isn't played.</summary>
    private string? _requestedKey;

    /// <summary>The bar that shows how much of the sound is left.</summary>
    public ProgressBar? PlaybackProgressIndicator { get; set; }

    /// <summary>Forgets the last question, so that it is played again if the next session begins with it.</summary>
    public void OnSessionStart()
    {
        Stop();
        _challengeId = null;
        _clips.Clear();
    }

    public void Stop()
    {
        _requestedKey = null;
        _source.Stop();
    }

    /// <summary>Renders the sound of the next question in advance.</summary>
    public void Prepare(EarTrainingChallenge challenge)
    {
        if (challenge.Prompt.Count > 0)
            GetOrRender(challenge.GeneratePromptKey(), challenge.GeneratePromptAudioClip);
    }

    /// <summary>Called whenever the question is updated. Only a new question is played.</summary>
    public void SetupPromptAudioClip(EarTrainingChallenge challenge)
    {
        if (challenge.Id == _challengeId)
            return;
        _challengeId = challenge.Id;
        PlayPrompt(challenge);
    }

    public void PlayPrompt(EarTrainingChallenge challenge) =>
        Play(challenge.GeneratePromptKey(), challenge.GeneratePromptAudioClip);

    /// <summary>Plays a sound. It is rendered only the first time that its key is used in a session.</summary>
    public void Play(string key, Func<Task<SoundClip?>> render)
    {
        Stop();
        _requestedKey = key;
        PlayWhenReady(key, GetOrRender(key, render)).LogErrors();
    }

    protected override void WakeStep() => Object.Add(_source);

    protected override void DisableStep() => Stop();

    protected override void UpdateStep()
    {
        var remaining = _source is { IsPlaying: true, Clip: { } clip }
            ? 100 * (1 - (float)(_source.Time / clip.Duration))
            : 0;
        if (PlaybackProgressIndicator is { } bar && bar.Progress != remaining)
            bar.Progress = remaining;
    }

    private Task<SoundClip?> GetOrRender(string key, Func<Task<SoundClip?>> render) =>
        _clips.TryGetValue(key, out var clip) ? clip : _clips[key] = render();

    private async Task PlayWhenReady(string key, Task<SoundClip?> clip)
    {
        if (!clip.IsCompleted)
            Log.Message($"Audio clip not ready yet: status={clip.Status}");
        var sound = await clip;
        if (_requestedKey != key || !Exists || !ActiveAndEnabled)
            return;
        Log.Message($"Playing audio clip samples={sound?.Frames}");
        _source.Clip = sound;
        _source.Play();
    }
}
