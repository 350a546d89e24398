namespace Tirro.EarTraining;

/// <summary>A step in the computation of a sound, which runs on worker threads.</summary>
internal interface IAsyncAudioNode
{
    /// <summary>Computes the samples.</summary>
    /// <param name="input">The samples of an earlier step, or null. Tracks ignore them, and a mixer only gives its
    /// result the same length.</param>
    Task<float[]> Process(float[]? input);
}

/// <summary>A track that plays slices one after another.</summary>
internal sealed class AsyncSliceConcatenator(ISliceSampler sampler) : IAsyncAudioNode
{
    public ISliceSampler Sampler { get; } = sampler;

    /// <summary>The length of the crossfade in samples.</summary>
    public int CrossfadeOverlap { get; set; } = 11025;

    /// <summary>The length of the fade at the end in samples.</summary>
    public int EndFadeout { get; set; } = 22050;

    public string[] Sequence { get; set; } = [];

    public Task<float[]> Process(float[]? input)
    {
        var sequence = Sequence;
        return Task.Run(() =>
        {
            Sampler.InitAudioData();
            return ProgressionSynth.ConcatSlices(Sampler, sequence, CrossfadeOverlap, EndFadeout);
        });
    }
}

/// <summary>Mixes several tracks.</summary>
internal sealed class AsyncSignalMixer(IAsyncAudioNode[] nodes) : IAsyncAudioNode
{
    public IAsyncAudioNode[] Nodes { get; } = nodes;

    /// <summary>The volume of each node. If null, only the gain applies.</summary>
    public float[]? Volumes { get; set; } = [.. nodes.Select(static _ => 1f)];

    public float Gain { get; set; } = 1;

    public async Task<float[]> Process(float[]? input)
    {
        var sounds = await Task.WhenAll(Nodes.Select(node => node.Process(input))).ConfigureAwait(false);
        var output = new float[input?.Length ?? sounds.Max(static sound => sound.Length)];
        for (var i = 0; i < sounds.Length; i++)
        {
            var gain = Gain * (i < Volumes?.Length ? Volumes[i] : 1);
            for (var sampleIndex = 0; sampleIndex < Math.Min(output.Length, sounds[i].Length); sampleIndex++)
                output[sampleIndex] += gain * sounds[i][sampleIndex];
        }

        return output;
    }
}
