namespace Tirro.EarTraining;

/// <summary>Mixes several tracks into a sound clip, on worker threads. A track plays slices of a recording one after
/// another.</summary>
internal sealed class AsyncAudioProcessor : ISynthAudioPlayer
{
    public const int DefaultRate = 44100;

    /// <summary>The number of samples by which neighbouring slices overlap.</summary>
    public const int Overlap = 2048;

    private readonly Track[] _tracks;
    private readonly int _sampleRate;
    private readonly float _gain;
    private readonly AsyncSliceConcatenator[] _concatenators;
    private readonly AsyncSignalMixer _mixer;

    public AsyncAudioProcessor(
        IEnumerable<Track> tracks, int sampleRate = DefaultRate, int overlap = Overlap, float gain = 1)
    {
        _tracks = [.. tracks];
        _sampleRate = sampleRate;
        _gain = gain;
        _concatenators = [.. _tracks.Select(
            track => new AsyncSliceConcatenator(track.Sampler) { CrossfadeOverlap = overlap })];
        _mixer = new(_concatenators);
        UpdateSequences();
    }

    /// <summary>Mixes the layers. Returns null if a layer has no sampler, or a slice is missing.</summary>
    public static Task<SoundClip?> Render(IEnumerable<SamplerSequence> layers)
    {
        try
        {
            return new AsyncAudioProcessor(layers.Select(static layer => new Track(
                layer.Sampler ?? throw new InvalidOperationException("A layer has no sampler."), [.. layer.Sequence])))
                .GetAudioClip();
        }
        catch (InvalidOperationException error)
        {
            LogFailure(error);
            return Task.FromResult<SoundClip?>(null);
        }
    }

    /// <summary>Does nothing. Callers play the clip themselves.</summary>
    public void Play() { }

    /// <summary>Returns the clip, or null if that fails.</summary>
    public async Task<SoundClip?> GetAudioClip()
    {
        try
        {
            return await RenderTracks();
        }
        catch (Exception error)
        {
            LogFailure(error);
            return null;
        }
    }

    /// <summary>Returns the clip. Unlike <see cref="GetAudioClip"/>, throws if that fails.</summary>
    public async Task<SoundClip?> RenderTracks()
    {
        UpdateSequences();
        return ProgressionSynth.DataToAudioClip(await _mixer.Process(null), _sampleRate);
    }

    /// <summary>Passes the slices and volumes of the tracks to the nodes that compute the sound.</summary>
    public void UpdateSequences()
    {
        for (var i = 0; i < _tracks.Length; i++)
            _concatenators[i].Sequence = _tracks[i].Sequence;
        _mixer.Gain = _gain;
        _mixer.Volumes = [.. _tracks.Select(static track => track.Volume)];
        Log.Message($"AsyncAudioProcessor: UpdateSequences tracks={_tracks.Length}");
    }

    /// <summary>Replaces the slices of each track. The samplers stay the same.</summary>
    public void SetTracks(IReadOnlyList<SamplerSequence> samplerSequences)
    {
        for (var i = 0; i < samplerSequences.Count; i++)
            _tracks[i] = _tracks[i] with { Sequence = [.. samplerSequences[i].Sequence] };
    }

    public void SetSequence(int trackIndex, string[] sequence) => _concatenators[trackIndex].Sequence = sequence;

    private static void LogFailure(Exception error) => Log.Error($"Error generating audio clip: {error}");

    /// <summary>A sampler, and the names of the slices that it plays.</summary>
    internal readonly record struct Track(ISliceSampler Sampler, string[] Sequence, float Volume = 1);
}

/// <summary>Plays a sound of several tracks, each of which is a sequence of slices.</summary>
internal interface ISynthAudioPlayer
{
    void Play();

    Task<SoundClip?> GetAudioClip();

    /// <summary>Replaces the slices of one track.</summary>
    void SetSequence(int trackIndex, string[] sequence);

    void SetTracks(IReadOnlyList<SamplerSequence> samplerSequences);
}
