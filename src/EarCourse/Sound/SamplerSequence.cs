namespace Tirro.EarTraining;

/// <summary>A layer of a sound: the slices that one sampler plays, one after the other. Layers are equal if they share
/// the list.</summary>
internal sealed record SamplerSequence(ISliceSampler? Sampler, IReadOnlyList<string> Sequence);
