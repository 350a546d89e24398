using Orvo.UI.Visual;

namespace Tirro.EarTraining;

using Orvo.Core;

/// <summary>Plays the sound of a question: by itself when the question appears, and as often as the learner wants. It
/// is rendered once, and no sound comes after its question has gone.</summary>
internal sealed class PromptPlayer : Behaviour
{
    private readonly Dictionary<string, Task<SoundClip?>> _clips = [];
    private readonly SoundSource _source = new();
    private string? _challengeId;
    private string? _wanted;

    /// <summary>Shows how much is still to come.</summary>
    public ProgressBar? PlaybackProgressIndicator { get; set; }

    /// <summary>The same question has its sound again in the next session.</summary>
    public void OnSessionStart()
    {
        Stop();
        _challengeId = null;
        _clips.Clear();
    }

    public void Stop()
    {
        _wanted = null;
        _source.Stop();
    }

    /// <summary>While the learner thinks about one question, the next one gets ready.</summary>
    public void Prepare(EarTrainingChallenge challenge)
    {
        if (challenge.Prompt.Count > 0)
            Find(challenge.GeneratePromptKey(), challenge.GeneratePromptAudioClip);
    }

    /// <summary>Whenever the question is drawn; only a new one sounds.</summary>
    public void SetupPromptAudioClip(EarTrainingChallenge challenge)
    {
        if (challenge.Id == _challengeId)
            return;
        _challengeId = challenge.Id;
        PlayPrompt(challenge);
    }

    public void PlayPrompt(EarTrainingChallenge challenge) =>
        Play(challenge.GeneratePromptKey(), challenge.GeneratePromptAudioClip);

    public void Play(string key, Func<Task<SoundClip?>> render)
    {
        Stop();
        _wanted = key;
        PlayWhenReady(key, Find(key, render)).LogErrors();
    }

    protected override void WakeStep() => Object.Add(_source);

    protected override void DisableStep() => Stop();

    protected override void UpdateStep()
    {
        var left = _source is { IsPlaying: true, Clip: { } clip } ? 100 * (1 - (float)(_source.Time / clip.Length)) : 0;
        if (PlaybackProgressIndicator is { } bar && bar.Progress != left)
            bar.Progress = left;
    }

    private Task<SoundClip?> Find(string key, Func<Task<SoundClip?>> render) =>
        _clips.TryGetValue(key, out var clip) ? clip : _clips[key] = render();

    private async Task PlayWhenReady(string key, Task<SoundClip?> clip)
    {
        if (!clip.IsCompleted)
            Log.Message($"Audio clip not ready yet: status={clip.Status}");
        var sound = await clip;
        if (_wanted != key || !Exists || !ActiveAndEnabled)
            return;
        Log.Message($"Playing audio clip samples={sound?.Frames}");
        _source.Clip = sound;
        _source.Play();
    }
}
