namespace Tirro.EarTraining;

/// <summary>Plays slices of a recording at any positions. Where several overlap, the result is their mean.</summary>
internal sealed class AsyncSampleSequencer(ISliceSampler sampler) : IAsyncAudioNode
{
    private readonly Dictionary<string, float[]> _sampleCache = [];
    private ISliceSampler? _cachedSampler;

    public ISliceSampler Sampler { get; set; } = sampler;

    /// <summary>The length of the crossfade in samples.</summary>
    public int CrossfadeOverlap { get; set; } = 11025;

    /// <summary>The length of the fade-out in samples, which has no effect.</summary>
    public int EndFadeout { get; set; } = 22050;

    public float Gain { get; set; } = 1;

    public IReadOnlyList<Note> Notes { get; set; } = [];

    public Task<float[]> Process(float[]? input) => Task.Run(() =>
    {
        if (_cachedSampler != Sampler)
            _sampleCache.Clear();
        _cachedSampler = Sampler;
        Sampler.InitAudioData();
        return Render(Notes, CrossfadeOverlap);
    });

    private float[] Render(IReadOnlyList<Note> notes, int overlap)
    {
        var output = new float[notes.Max(note => note.Offset + Sampler.GetSliceLength(note.Sample))];
        var volumes = new float[output.Length];
        for (var noteIndex = 0; noteIndex < notes.Count; noteIndex++)
        {
            var samples = GetSamples(notes[noteIndex].Sample, overlap);
            // Each slice is read with some sound around it, which overlaps its neighbours. The first has none before
            // it, and the last none after it.
            var start = notes[noteIndex].Offset - overlap;
            var first = Math.Max(0, noteIndex > 0 ? start : notes[noteIndex].Offset);
            var last = Math.Min(output.Length, start + samples.Length - (noteIndex < notes.Count - 1 ? 0 : overlap));
            for (var i = first; i < last; i++)
            {
                output[i] += notes[noteIndex].Volume * samples[i - start];
                volumes[i] += notes[noteIndex].Volume;
            }
        }

        for (var i = 0; i < output.Length; i++)
            output[i] = volumes[i] > 0 ? Gain * output[i] / volumes[i] : 0;
        return output;
    }

    private float[] GetSamples(string sample, int overlap)
    {
        if (!_sampleCache.TryGetValue(sample, out var samples)
            || samples.Length != Sampler.GetSliceLength(sample) + 2 * overlap)
        {
            _sampleCache[sample] = samples = Sampler.GetSliceAudioData(sample, overlap, overlap)
                ?? throw new InvalidOperationException($"{Sampler.Name} has no slice {sample}.");
        }

        return samples;
    }

    /// <summary>A slice that is played at a certain time.</summary>
    /// <param name="Sample">The name of the slice.</param>
    /// <param name="Offset">The distance from the start, in samples.</param>
    internal sealed record Note(string Sample, int Offset, float Volume);
}
