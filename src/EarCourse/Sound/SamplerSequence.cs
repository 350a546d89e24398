namespace Tirro.EarTraining;

/// <summary>A layer of a sound: the slices that a sampler plays one after another. Layers are equal only if they share
/// the list.</summary>
internal sealed record SamplerSequence(ISliceSampler? Sampler, IReadOnlyList<string> Sequence);
