namespace Tirro.EarTraining;

/// A layer of a sound: the slices that one sampler plays, one after the other. Layers are equal if they share the list.
internal sealed record SamplerSequence(ISliceSampler? Sampler, IReadOnlyList<string> Sequence);
