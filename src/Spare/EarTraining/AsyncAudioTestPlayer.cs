namespace Tirro.EarTraining;

/// <summary>Plays the sound of a flashcard with fixed instruments. The card names the slices, which are parts of an
/// instrument's recording. They don't overlap, and all instruments together are as loud as one. Unlike in the app,
/// missing sounds are an error.</summary>
internal sealed class AsyncAudioTestPlayer(params AsyncAudioProcessor.Track[] tracks) : Behaviour, ISynthAudioPlayer
{
    private readonly SoundSource _audioSource = new();

    private readonly AsyncAudioProcessor _processor =
        new(tracks, overlap: 0, gain: 1 / tracks.Sum(static track => track.Volume));

    private Task<SoundClip?>? _latestRendering;

    public void Play() => PlayWhenReady().LogErrors();

    public Task<SoundClip?> GetAudioClip() => _processor.RenderTracks();

    public void SetSequence(int trackIndex, string[] sequence) => _processor.SetSequence(trackIndex, sequence);

    public void SetTracks(IReadOnlyList<SamplerSequence> samplerSequences) => _processor.SetTracks(samplerSequences);

    protected override void WakeStep() => Object.Add(_audioSource);

    private async Task PlayWhenReady()
    {
        var rendering = _latestRendering = GetAudioClip();
        if (await rendering is not { } clip || !Exists || rendering != _latestRendering)
            return;
        _audioSource.Clip = clip;
        _audioSource.Play();
    }
}

/// <summary>Plays one slice of an instrument's recording when its button is pressed.</summary>
internal sealed class SynthSlicePlayer(ISliceSampler sampler, string sliceName) : Behaviour
{
    private readonly SoundSource _audioSource = new();
    private SoundClip? _clip;

    public void Play()
    {
        if (_clip is not null)
            _audioSource.PlayOnce(_clip);
    }

    protected override void WakeStep()
    {
        _clip = sampler.GetSliceAsAudioClip(sliceName);
        Object.Add(_audioSource);
        Object.Get<Button>()?.Clicked.AddListener(Play);
    }
}
